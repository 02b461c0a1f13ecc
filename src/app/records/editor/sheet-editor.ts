import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import type { Observable } from 'rxjs';
import { type AppEvent, sendAppEvent } from '../../core/events';
import { later } from '../../core/first-screen';
import { SettingsHelper } from '../../core/settings-helper';
import type { TextKey } from '../../core/texts';
import { PATIENCE } from './editing';
import type { ApiResult } from '../api/record-api.service';
import { trimAddresses } from '../fields/controls';
import { endField } from '../fields/end-field';
import { tellOpener } from '../overlays';
import { RecordHeader } from '../pieces/record-header';
import { SaveButton } from './save-button';
import { Saving } from './saving';
import { SheetHeader } from '../pieces/sheet-header';

/** What a sheet writes belongs to the record beneath, which reads itself anew when the sheet closes with true. */
export class SheetEditing {
  private readonly frame = inject(IonModalToken);
  private readonly settings = inject(SettingsHelper);
  private readonly place = inject(DestroyRef);
  readonly saving = new Saving();
  private readonly hasAsked = signal(false);

  /** A weak network may lose the answer, and tells nobody when it is well again. */
  async askForDates(): Promise<void> {
    let isKnown = await this.settings.settled(true);
    this.hasAsked.set(true);
    while (!isKnown && !this.place.destroyed) {
      await later(PATIENCE);
      isKnown = await this.settings.settled();
    }
  }

  /** Whether it is known how the CRM writes dates. That may come late. */
  knowsDates(): boolean {
    return this.hasAsked() && this.settings.isKnown();
  }

  close(): void {
    void this.frame.dismiss();
  }

  /** The sheet closes with true, unless its opener wants to know more of the answer. */
  async save(
    request: Observable<ApiResult>,
    event?: AppEvent,
    result: (answer: ApiResult) => unknown = () => true,
  ): Promise<ApiResult | undefined> {
    if (this.saving.isRunning()) return undefined;
    const saved = this.saving.run(request);
    tellOpener(
      this.frame,
      saved.then((answer) => answer && result(answer)),
    );
    const answer = await saved;
    if (!answer) {
      sendAppEvent('admin:refused');
      return undefined;
    }
    if (event) sendAppEvent(event);
    await this.saving.leave(() => this.frame.dismiss(result(answer)));
    return answer;
  }
}

/** A small editor that rises over a record. Like `app-editor`, it stands where its form does. */
@Component({
  selector: 'app-sheet-editor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, RecordHeader, SaveButton, SheetHeader],
  host: { class: 'ion-page' },
  template: `
    @if (isFull()) {
      <app-record-header [title]="title()" (back)="editing().close()" />
    } @else {
      <app-sheet-header [title]="title()" />
    }
    <ion-content>
      <form
        class="editor"
        novalidate
        [inert]="editing().saving.isRunning()"
        (keydown.enter)="endField($event)"
        (submit)="$event.preventDefault(); save.emit()"
      >
        <ng-content />
        <app-save-button
          [form]="formGroup()"
          [saving]="editing().saving"
          [label]="label() ?? (isNew() ? 'save' : 'update')"
          [isReady]="!hasDates() || editing().knowsDates()"
        />
      </form>
    </ion-content>
  `,
})
export class SheetEditor {
  readonly formGroup = input.required<FormGroup>();
  readonly editing = input.required<SheetEditing>();
  readonly title = input('');
  /** Covers the whole screen, with a way back in place of "Close". */
  readonly isFull = input(false);
  readonly isNew = input(true);
  readonly label = input<TextKey>();
  /** Dates are written as the CRM does, so the sheet waits until that is known. */
  readonly hasDates = input(false);
  readonly save = output();
  protected readonly endField = endField;

  ngOnInit(): void {
    if (this.hasDates()) void this.editing().askForDates();
    trimAddresses(this.formGroup());
    // Nobody could tell which of the old values stands in the way of saving.
    if (!this.isNew()) this.formGroup().markAllAsTouched();
  }
}
