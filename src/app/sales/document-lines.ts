import { computed, type Signal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormControl, Validators } from '@angular/forms';
import type { Observable } from 'rxjs';
import { readNumber } from '../core/formats/numbers';
import type { Id } from '../core/values';
import { tieTo, valuesIn } from '../records/fields/controls';
import { editableLine, type Line, taxKey } from './line';
import {
  type DiscountKind,
  type DiscountType,
  type SalesTotals,
  sentTotals,
  totalsOf,
} from './totals';

/** What every sales document stores about its lines and figures. */
export interface StoredDocument {
  items?: Line[];
  subtotal?: number | string;
  total?: number | string;
  discount_type?: DiscountType;
  discount_percent?: number | string;
  discount_total?: number | string;
  adjustment?: number | string;
}

/** What the figures need of an editor's form, whatever else it holds. */
export interface SalesForm extends Pick<
  AbstractControl,
  'addValidators' | 'markAsDirty' | 'updateValueAndValidity'
> {
  controls: {
    discount_type: FormControl<DiscountType>;
    adjustment: FormControl<number | string | null>;
  };
  valueChanges: Observable<unknown>;
  getRawValue(): { discount_type: DiscountType; adjustment: number | string | null };
}

/** The figures that a document came with, and what in the form they were reckoned with. */
interface StoredTotals extends SalesTotals {
  discount_type: string;
  discount: number;
  adjustment: number;
}

const hasSameFigures = (a: Line, b: Line): boolean =>
  Number(a.qty) === Number(b.qty) &&
  Number(a.rate) === Number(b.rate) &&
  (a.taxrate ?? []).map(taxKey).join() === (b.taxrate ?? []).map(taxKey).join();

/** The lines of a sales document in its editor, and the figures that follow from them at every key. */
export class DocumentLines {
  readonly lines = signal<readonly Line[]>([]);
  /** Beside the form, since it is sent with the figures. */
  readonly discountField = new FormControl<unknown>(0);
  readonly kind = signal<DiscountKind>('discount-type-percent');
  removed_items: Id[] = [];

  private readonly discount = toSignal(this.discountField.valueChanges, { initialValue: 0 });
  private readonly written: Signal<{ discount_type: DiscountType; adjustment: unknown }>;
  /** A document shows the figures that it came with until somebody changes one. */
  private readonly stored = signal<StoredTotals | undefined>(undefined);
  readonly totals = computed<SalesTotals>(() => {
    const { adjustment, discount_type } = this.written();
    const stored = this.stored();
    const isUntouched =
      stored?.discount_type === discount_type &&
      stored.adjustment === Number(adjustment) &&
      // Taken from nothing, it changes nothing.
      (!discount_type || stored.discount === Number(this.discount()));
    return isUntouched ? stored : totalsOf(this.lines(), this.given(), adjustment);
  });

  constructor(private readonly form: SalesForm) {
    this.written = valuesIn(form);
    tieTo(form, this.discountField);
  }

  /** A stored document, whose discount and adjustment stand in the form by now. */
  take(document: StoredDocument): void {
    this.begin(document);
    // Without any discount, a stored one opens with an amount, and a new one with a percentage.
    if (!this.discount()) this.kind.set('discount-type-fixed');
    this.replace(document);
    const [subTotal, total] = [readNumber(document.subtotal), readNumber(document.total)];
    if (subTotal === undefined || total === undefined) return;
    this.stored.set({
      subTotal,
      taxes: [],
      total_discount: Number(document.discount_total) || 0,
      total,
      discount_type: document.discount_type ?? '',
      discount: Number(this.discount()),
      adjustment: Number(document.adjustment) || 0,
    });
  }

  /** The lines that are stored go when those of the editor come. */
  replace({ items }: StoredDocument): void {
    this.removed_items = (items ?? []).flatMap(({ id }) => id ?? []);
  }

  /** Another document's lines and discount, for a new one that is reckoned at once. */
  begin(document: StoredDocument): void {
    const percent = Number(document.discount_percent);
    const fixed = percent ? 0 : Number(document.discount_total);
    this.discountField.setValue(percent || fixed || 0);
    this.kind.set(fixed ? 'discount-type-fixed' : 'discount-type-percent');
    this.lines.set((document.items ?? []).map(editableLine));
    this.recalculate();
  }

  add(line: Line): void {
    this.write((lines) => [...lines, line]);
    this.recalculate();
  }

  change(position: number, line: Line): void {
    const before = this.lines()[position];
    this.write((lines) => lines.map((old, index) => (index === position ? line : old)));
    if (!before || !hasSameFigures(before, line)) this.recalculate();
  }

  remove(position: number): void {
    this.write((lines) => lines.filter((_, index) => index !== position));
    this.recalculate();
  }

  changeDiscountType(kind: DiscountKind): void {
    this.kind.set(kind);
    this.form.markAsDirty();
    this.recalculate();
  }

  /** While it is typed the total follows; what is wrong with it shows when the field is left. */
  typeDiscount(value: unknown): void {
    this.discountField.setValue(value);
    this.form.markAsDirty();
  }

  /** False when a discount was entered without saying what it is taken from. */
  setDiscount(value: unknown): boolean {
    this.typeDiscount(value);
    const { discount_type } = this.form.controls;
    const isMissing = !discount_type.value && !!Number(value);
    discount_type.setValidators(isMissing ? Validators.required : null);
    discount_type.updateValueAndValidity();
    if (isMissing) discount_type.markAsTouched();
    return !isMissing;
  }

  /** What goes to the server beside the form and the lines. */
  sent() {
    return sentTotals(this.totals(), this.given());
  }

  /** Neither lines nor the discount are fields of the form, by which others tell that there is something to lose. */
  private write(change: (lines: readonly Line[]) => readonly Line[]): void {
    this.lines.update(change);
    this.form.markAsDirty();
  }

  /** Something changed that the figures depend on. */
  private recalculate(): void {
    this.stored.set(undefined);
  }

  private given() {
    const type = this.form.controls.discount_type.value;
    return { type, kind: this.kind(), value: this.discount() };
  }
}
