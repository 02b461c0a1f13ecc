import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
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
  imports: [FieldLabel, IonIcon],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <button
      type="button"
      class="field-button"
      [class.filled]="field.value()"
      [disabled]="field.isDisabled()"
      [attr.aria-invalid]="field.isWrong()"
      (click)="open()"
    >
      <span class="label"><app-field-label /></span>
      <span class="value" dir="ltr">{{ field.value() }}</span>
      <ion-icon src="/assets/icon/calendar_new.svg" aria-hidden="true" />
    </button>
  `,
  styles: `
    /* A time that is cut off would be another one. */
    .value {
      white-space: normal;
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

  private readonly picked = computed(() => {
    const text = (this.field.value() as string | null) || new Date();
    return this.dates.transform(text, this.type(), 'parseDate');
  });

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
