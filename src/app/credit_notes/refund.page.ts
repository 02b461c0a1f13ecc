/*
 * Edits one refund in a sheet. Whether the refund input is set decides everything: the title state
 * of the sheet, the first values, the highest amount and the call that saves. The form is built
 * with the fields, its dates are hooked up in the constructor, and the rest waits for ngOnInit,
 * when the inputs have their values.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { paymentModes } from '../payments/payment-modes';
import { toLineBreaks } from '../records/api/encoding';
import { ChoiceField } from '../records/fields/choice-field';
import { amount, required, text } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { TextField } from '../records/fields/text-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { type CreditNote, type Refund, refundable } from './credit-note';
import { CreditNoteApiService } from './credit-note-api.service';

/** Pays credit back to the customer, or corrects that. It closes with true when the server has taken it. */
@Component({
  selector: 'app-refund',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, DateField, ReactiveFormsModule, SheetEditor, TextField, TextPipe],
  template: `
    <app-sheet-editor
      [isFull]="true"
      [isNew]="!refund()"
      [formGroup]="form"
      [editing]="editing"
      [title]="'refund_number' | text: { number: credit_note().credit_note_number }"
      [hasDates]="true"
      (save)="save()"
    >
      <app-text-field name="amount" label="refund_amount" type="number" />
      <app-date-field name="refunded_on" label="date" />
      <app-choice-field
        name="payment_mode"
        label="payment_modes"
        foot="clear_and_select"
        [choices]="modes()"
      />
    </app-sheet-editor>
  `,
})
export class RefundPage {
  private readonly api = inject(CreditNoteApiService);
  protected readonly editing = new SheetEditing();

  readonly credit_note = input.required<CreditNote>();
  /**
   * Left out for a new refund.
   */
  readonly refund = input<Refund>();

  /**
   * Hands over the refund's own payment mode with its name, read in a function so that it follows
   * the input.
   */
  protected readonly modes = paymentModes(() => {
    const refund = this.refund();
    return { value: refund?.payment_mode_id, text: refund?.payment_mode_name };
  });

  /** The fields in the order in which the server reads them. */
  protected readonly form = new FormGroup({
    amount: amount(),
    refunded_on: required(''),
    payment_mode: required<Id>(''),
    note: text(),
  });

  constructor() {
    // The inputs aren't set yet in the constructor, so the refund is read within the callback. A
    // refund keeps its date, and a new one gets today's.
    fillDates(this.form, (today) => ({ refunded_on: this.refund()?.refunded_on || today }));
  }

  /**
   * A new refund starts with all the credit that is left. The date isn't patched, as fillDates
   * sees to it. The note is, because save() sends the whole form and a corrected refund would lose
   * its note.
   */
  ngOnInit(): void {
    const refund = this.refund();
    this.form.patchValue({
      amount: refund?.amount ?? this.credit_note().remaining_credits,
      payment_mode: refund?.payment_mode_id ?? '',
      note: toLineBreaks(refund?.note),
    });
    // The limit depends on the inputs, so it can't be given where the control is made. When a
    // refund of 40.00 is corrected and 10.00 is left, up to 50 is allowed, as the old 40.00 is
    // free again.
    this.form.controls.amount.addValidators([
      Validators.required,
      Validators.min(0),
      Validators.max(refundable(this.credit_note(), refund)),
    ]);
    // Added validators don't run by themselves: without this, the control keeps the validity it
    // had from patchValue.
    this.form.controls.amount.updateValueAndValidity();
  }

  protected async save(): Promise<void> {
    const value = this.form.getRawValue();
    const refund = this.refund();
    // A refund is changed by its own id, while a new one is stored under the id of the credit
    // note.
    await (refund
      ? this.editing.save(this.api.updateRefund(refund.id, value), 'admin:refund_updated')
      : this.editing.save(
          this.api.storeRefund(this.credit_note().id, value),
          'admin:refund_created',
        ));
  }
}
