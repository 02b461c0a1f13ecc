import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';
import type { Observable } from 'rxjs';
import { type TextKey, TextPipe } from '../core/texts';
import { type Flag, isOn } from '../core/values';
import { answerTo } from './answers';
import type { ApiResult } from './record-api.service';
import { Requests } from './requests';

/** Switches a record on or off. It is locked until the server answers, and goes back if that refuses. */
@Component({
  selector: 'app-status-switch',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonToggle, TextPipe],
  host: {
    '(click)': '$event.stopPropagation()',
    '(keydown.enter)': '$event.stopPropagation()',
  },
  template: `
    <ion-toggle
      mode="ios"
      [attr.aria-label]="label() | text"
      [checked]="isChecked()"
      [disabled]="isChanging()"
      (ionChange)="change($event.target, $event.detail.checked)"
    />
  `,
  styles: `
    /* More room for a finger than is drawn. */
    ion-toggle {
      position: relative;
    }
    ion-toggle::before {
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

  protected async change(toggle: { checked: boolean }, isChecked: boolean): Promise<void> {
    if (isChecked === this.isChecked()) return;
    const status = isChecked ? 1 : 0;
    this.wanted.set(isChecked);
    this.isChanging.set(true);
    const answer = await answerTo(this.request()(status));
    if (answer !== undefined) this.requests.tell(answer);
    if (answer?.status === true) this.changed.emit(status);
    // A failure may come before anything was drawn, and then nothing changes for the template.
    else toggle.checked = !isChecked;
    this.isChanging.set(false);
    this.wanted.set(undefined);
  }
}
