import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { DateTimePipe } from '../../core/formats/pipes';
import { SettingsHelper } from '../../core/settings-helper';
import { Texts } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import { Overlays } from '../overlays';
import type { Picked } from './calendar.dialog';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';

/** A date, or a date with its time, as the CRM writes it. The form holds that text and sends it. */
@Component({
  selector: 'app-date-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldLabel, IonIcon, ReactiveFormsModule],
  hostDirectives: [field],
  viewProviders: formAround,
  host: { '[class.typed]': 'canType()' },
  template: `
    <button
      type="button"
      class="field-button"
      [class.filled]="field.value() || canType()"
      [disabled]="field.isDisabled()"
      [attr.aria-invalid]="field.isWrong()"
      (click)="open()"
    >
      <span class="label"><app-field-label /></span>
      <span class="value" dir="ltr">{{ field.value() }}</span>
      <ion-icon src="/assets/icon/calendar_new.svg" aria-hidden="true" />
    </button>
    @if (canType()) {
      <input
        type="text"
        dir="ltr"
        autocomplete="off"
        [attr.aria-label]="field.title()"
        [attr.aria-invalid]="field.isWrong()"
        [formControlName]="field.name()"
      />
    }
  `,
  styles: `
    /* A time that is cut off would be another one. */
    .value {
      white-space: normal;
    }
    :host(.typed) {
      position: relative;
      display: block;
    }
    /* The text to type in lies over its place. The rest of the field opens the calendar. */
    :host(.typed) .value {
      height: 1.375rem;
      opacity: 0;
    }
    input {
      position: absolute;
      inset-block: auto 0;
      inset-inline-start: 13px;
      box-sizing: border-box;
      width: calc(100% - 13px - 2.75rem);
      height: 2rem;
      padding: 0 0 0.5rem;
      border: 0;
      outline: none;
      background: none;
      color: var(--text);
      font: inherit;
      font-size: 1rem;
    }
    /* It runs from left to right in every language, and so do its own edges. */
    :host-context(.right-to-left) input {
      inset-inline: auto 13px;
      text-align: end;
    }
    button:has(+ input:focus) {
      border-color: var(--c-primary);
      box-shadow: inset 0 0 0 1px var(--c-primary);
    }
  `,
})
export class DateField {
  protected readonly field = inject(Field);
  private readonly overlays = inject(Overlays);
  private readonly dates = inject(DateTimePipe);
  private readonly settings = inject(SettingsHelper);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);

  readonly type = input<'date' | 'datetime'>('date');
  /** The dialog's height, where a kind of record asks for another one. */
  readonly height = input(395);
  /** The text can be typed, too. Whether that is a date is for the form to check. */
  readonly canType = input(false);

  /** An empty field begins with today, whenever it is opened. */
  private picked(): string | undefined {
    const text = (this.field.value() as string | null) || new Date();
    return this.dates.transform(text, this.type(), 'parseDate');
  }

  protected async open(): Promise<void> {
    // Picked before it is known how the CRM writes dates, it would arrive there as another one, or as none.
    if (!(await this.settings.settled())) {
      return this.toasts.show(this.texts.of('request_failed_connection'), 'danger');
    }
    const picked = await this.overlays.dialog<Picked>(
      () => import('./calendar.dialog').then((m) => m.CalendarDialog),
      {
        value: this.picked(),
        type: this.type(),
        height: this.height(),
        canClear: !!this.field.value() && !this.field.isRequired(),
      },
      'calendar',
    );
    if (picked) this.field.choose(this.dates.transform(picked.value, this.type()));
  }
}
