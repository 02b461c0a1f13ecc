import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { type TextKey, TextPipe } from '../../core/texts';
import { type Flag, isOn } from '../../core/values';
import { answerTo } from '../api/answers';
import type { ApiResult } from '../api/record-api.service';
import { isAccepted, Requests } from '../api/requests';

/**
 * Switches a record on or off. It is locked until the server answers, and goes back if that refuses. Every
 * row may have one, and the kit's own weighs on a list.
 */
@Component({
  selector: 'app-status-switch',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: {
    '(click)': '$event.stopPropagation()',
    '(keydown.enter)': '$event.stopPropagation()',
  },
  template: `
    <input
      type="checkbox"
      role="switch"
      [attr.aria-label]="label() | text"
      [checked]="isChecked()"
      [disabled]="isChanging()"
      (change)="change($event)"
    />
  `,
  styles: `
    input {
      position: relative;
      display: block;
      width: 51px;
      height: 31px;
      margin: 0;
      padding: 2px;
      border-radius: 15.5px;
      background: rgba(var(--text-rgb), 0.088);
      appearance: none;
      transition: background-color 300ms;
    }
    input:checked {
      background: var(--c-default);
    }
    input:disabled {
      opacity: 0.3;
    }
    input::before {
      display: block;
      width: 27px;
      height: 27px;
      border-radius: 50%;
      background: #fff;
      box-shadow: 0 3px 8px rgba(0, 0, 0, 0.12);
      content: '';
      transition: margin 300ms;
    }
    input:checked::before {
      margin-inline-start: 20px;
    }
    /* More room for a finger than is drawn. */
    input::after {
      position: absolute;
      inset: -7px 0;
      content: '';
    }
  `,
})
export class StatusSwitch {
  private readonly requests = inject(Requests);

  readonly label = input<TextKey>('active');
  readonly active = input.required<Flag>();
  readonly request = input.required<(status: 0 | 1) => Observable<ApiResult>>();
  readonly changed = output<0 | 1>();

  protected readonly isChanging = signal(false);
  /** Where the user has put it, while that is not the record's state yet. */
  private readonly wanted = signal<boolean | undefined>(undefined);

  protected isChecked(): boolean {
    return this.wanted() ?? isOn(this.active());
  }

  protected async change({ target }: Event): Promise<void> {
    const box = target as HTMLInputElement;
    const isChecked = box.checked;
    const status = isChecked ? 1 : 0;
    this.wanted.set(isChecked);
    this.isChanging.set(true);
    const answer = await answerTo(this.request()(status));
    if (answer !== undefined) this.requests.tell(answer);
    if (isAccepted(answer)) this.changed.emit(status);
    // A failure may come before anything was drawn, and then nothing changes for the template.
    else box.checked = !isChecked;
    this.isChanging.set(false);
    this.wanted.set(undefined);
  }
}
