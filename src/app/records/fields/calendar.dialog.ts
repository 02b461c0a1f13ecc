/*
 * Shows a date picker in a modal and closes that modal with what was picked. The opener can tell
 * three endings apart: an object with a value, an object whose value is undefined after clearing,
 * and no object at all after cancelling. The locale is worked out once, as the dialog is created,
 * while the height is applied when the inputs are set.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { ModalController } from '@ionic/angular/modal-controller';
import { LanguageService } from '../../core/language.service';
import { TextPipe } from '../../core/texts';

/** The app's language, as the phone's owner writes it if they share it. Years and digits are those of the CRM. */
function localeFor(lang: string): string {
  const own = navigator.language;
  // With the app in "de", a phone set to "de-AT" gives "de-AT-u-ca-gregory-nu-latn", and one set
  // to "en-US" gives "de-u-ca-gregory-nu-latn". Without the suffix, some locales would bring their
  // own calendar or digits.
  return `${own.split('-')[0] === lang ? own : lang}-u-ca-gregory-nu-latn`;
}

/** What the calendar closes with: the picked moment, or none after "Clear". */
export interface Picked {
  value?: string;
}

/** A small calendar in the middle of the screen. */
@Component({
  selector: 'app-calendar-dialog',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonDatetime, TextPipe],
  template: `
    <ion-datetime
      max="2099-12-31"
      [locale]="locale"
      [value]="value()"
      [presentation]="type() === 'date' ? 'date' : 'date-time'"
      [showDefaultButtons]="true"
      [doneText]="'ok' | text"
      [cancelText]="'cancel' | text"
      [showClearButton]="canClear()"
      [clearText]="'clear' | text"
      (ionChange)="choose($event.detail.value)"
      (ionCancel)="close()"
    />
  `,
  styles: `
    /* It grows with the text, and some screens are lower. */
    :host {
      flex: 1;
      overflow-y: auto;
    }
    ion-datetime {
      --background: var(--item);
      /* The days of the week. */
      --ion-text-color-step-700: var(--muted);
      flex: 1 0 auto;
      max-width: none;
    }
  `,
})
export class CalendarDialog {
  private readonly modals = inject(ModalController);
  private readonly dialog = inject(IonModalToken);

  protected readonly locale = localeFor(inject(LanguageService).lang.value);

  readonly value = input<string>();
  readonly type = input<'date' | 'datetime'>('date');
  readonly height = input.required<number>();
  readonly canClear = input(false);

  ngOnInit(): void {
    // Set on the modal element, whose box reads this property. A height of 420 asks for 420px, but
    // never for more than the room there is. A required input can't be read before ngOnInit.
    this.dialog.style.setProperty('--min-height', `min(${this.height()}px, 100%)`);
  }

  protected choose(value: string | string[] | null | undefined): void {
    // The value is wrapped even when it is undefined, since a bare undefined would look like a
    // cancelled dialog.
    void this.modals.dismiss({ value });
  }

  protected close(): void {
    void this.modals.dismiss();
  }
}
