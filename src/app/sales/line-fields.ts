/*
 * Holds one line in a reactive form and hands out a new line object when a value in it changes. A
 * line comes in through show, which turns its taxes into text keys for the choice field; tell goes
 * the other way, finds the taxes behind the keys and lays the form's values over the line input.
 * The result isn't kept here: the parent has to pass it back through that input, or the next
 * change is laid over the old line.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ControlContainer, FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { TextKey } from '../core/texts';
import { ChoiceField } from '../records/fields/choice-field';
import type { Choice } from '../records/fields/choice';
import { tieTo } from '../records/fields/controls';
import { TextField } from '../records/fields/text-field';
import { type Line, type LineTax, taxKey } from './line';

export type QuantityKind = '1' | '2' | '3';

const QUANTITY_LABELS: Record<QuantityKind, TextKey> = {
  '1': 'quantity_as_qty',
  '2': 'quantity_as_hours',
  '3': 'quantity_as_qty_or_hours',
};

/** The six fields of a line, for one that is being put together and for one that stands in the document. */
@Component({
  selector: 'app-line-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, ReactiveFormsModule, TextField],
  template: `
    <ng-container [formGroup]="form">
      <app-text-field name="description" label="invoice_table_item_heading" />
      <app-text-field
        name="long_description"
        label="invoice_item_add_edit_description"
        type="area"
      />
      <div class="pair">
        <app-text-field name="qty" type="number" [label]="quantityLabel()" />
        @if (hasUnit()) {
          <app-text-field name="unit" label="unit" />
        }
        <app-text-field name="rate" type="number" label="invoice_item_add_edit_rate" />
        <app-choice-field
          name="taxrate"
          label="tax"
          foot="clear_and_select"
          [choices]="taxChoices()"
          [isMultiple]="true"
          [isInLines]="true"
          [canSearch]="false"
        />
      </div>
    </ng-container>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--gap-3);
    }
  `,
})
export class LineFields {
  private readonly document = inject(ControlContainer);

  readonly line = input.required<Line>();
  readonly taxes = input.required<readonly LineTax[]>();
  readonly quantity = input<QuantityKind>('1');
  /** Credit notes have none. */
  readonly hasUnit = input(true);
  readonly changed = output<Line>();

  readonly form = new FormGroup({
    description: new FormControl('', { nonNullable: true }),
    long_description: new FormControl('', { nonNullable: true }),
    qty: new FormControl<Line['qty']>(1),
    unit: new FormControl('', { nonNullable: true }),
    rate: new FormControl<Line['rate']>(0),
    taxrate: new FormControl<string[]>([], { nonNullable: true }),
  });

  protected readonly quantityLabel = computed(() => QUANTITY_LABELS[this.quantity()]);

  /** The CRM's taxes, and those of the line that the CRM no longer has. */
  private readonly known = computed(() => {
    const taxes = [...this.taxes(), ...(this.line().taxrate ?? [])];
    // A later tax with the same key replaces an earlier one but keeps its place. A CRM tax VAT at
    // 19 and the line's own VAT at "19.00" both have the key "VAT|19", so one choice is offered,
    // and it holds the line's object.
    return new Map(taxes.map((tax) => [taxKey(tax), tax]));
  });
  protected readonly taxChoices = computed<Choice[]>(() =>
    Array.from(this.known(), ([value, { name, taxrate }]) => ({
      value,
      text: `${Number(taxrate)}% ${name}`,
    })),
  );

  constructor() {
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.tell());
  }

  ngOnInit(): void {
    // Silent: a document's figures stay as they came until somebody changes a line.
    this.show(this.line(), { emitEvent: false });
    // The surrounding form reaches its directive as an input, so its control is read here and not
    // in the constructor.
    tieTo(this.document.control!, this.form);
  }

  /**
   * Without options the form emits once after the patch, and changed fires while the line input
   * still holds the previous line. A caller that keeps the line must therefore set it after this
   * call, as the lines editor does. Fields without a control, such as id, are passed over.
   */
  show(line: Line, options?: { emitEvent: boolean }): void {
    const taxrate = (line.taxrate ?? []).map(taxKey);
    this.form.patchValue({ ...line, taxrate }, options);
  }

  private tell(): void {
    const { taxrate: keys, ...value } = this.form.getRawValue();
    const own = new Map((this.line().taxrate ?? []).map((tax) => [taxKey(tax), tax]));
    // The line's own tax goes before the CRM's, so its id and the way its rate is written survive
    // an edit. A key that neither map knows gives an empty array and falls out of the line.
    const taxrate = keys.flatMap((key) => own.get(key) ?? this.known().get(key) ?? []);
    // Starting from the line input keeps its id and whatever else the server sent. The form's
    // values then replace theirs, and taxrate goes back from keys to tax objects.
    this.changed.emit({ ...this.line(), ...value, taxrate });
  }
}
