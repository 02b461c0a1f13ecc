import { computed, type Signal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, Validators } from '@angular/forms';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { Line } from './line';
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
export interface SalesForm {
  controls: {
    discount_type: FormControl<DiscountType>;
    adjustment: FormControl<number | string | null>;
  };
  valueChanges: Observable<unknown>;
}

/** The lines of a sales document in its editor, and the figures that follow from them at every key. */
export class DocumentLines {
  readonly lines = signal<readonly Line[]>([]);
  readonly discount = signal<unknown>(0);
  readonly kind = signal<DiscountKind>('discount-type-percent');
  /** The lines that the document had when it was loaded; those that are sent replace them all. */
  removed_items: Id[] = [];

  private readonly figures: Signal<unknown>;
  /** A document shows the figures that it came with until somebody changes one. */
  private readonly stored = signal<SalesTotals | undefined>(undefined);

  readonly totals = computed(() => {
    this.figures();
    const { adjustment } = this.form.controls;
    return this.stored() ?? totalsOf(this.lines(), this.given(), adjustment.value);
  });

  constructor(private readonly form: SalesForm) {
    this.figures = toSignal(form.valueChanges);
  }

  take(document: StoredDocument): void {
    const percent = Number(document.discount_percent);
    this.discount.set(percent || Number(document.discount_total) || 0);
    this.kind.set(percent ? 'discount-type-percent' : 'discount-type-fixed');
    this.lines.set(document.items ?? []);
    this.removed_items = (document.items ?? []).flatMap(({ id }) => id ?? []);
    this.stored.set({
      subTotal: Number(document.subtotal),
      taxes: [],
      total_discount: Number(document.discount_total) || 0,
      total: Number(document.total),
    });
  }

  /** Something changed that the figures depend on. */
  recalculate(): void {
    this.stored.set(undefined);
  }

  add(line: Line): void {
    this.lines.update((lines) => [...lines, line]);
    this.recalculate();
  }

  change(position: number, line: Line): void {
    this.lines.update((lines) => lines.map((old, index) => (index === position ? line : old)));
    this.recalculate();
  }

  remove(position: number): void {
    this.lines.update((lines) => lines.filter((_, index) => index !== position));
    this.recalculate();
  }

  setKind(kind: DiscountKind): void {
    this.kind.set(kind);
    this.recalculate();
  }

  /** False when a discount was entered without saying what it is taken from. */
  setDiscount(value: unknown): boolean {
    this.discount.set(value);
    const { discount_type } = this.form.controls;
    const isMissing = !discount_type.value && !!Number(value);
    discount_type.setValidators(isMissing ? Validators.required : null);
    discount_type.updateValueAndValidity();
    if (isMissing) discount_type.markAsTouched();
    if (discount_type.value) this.recalculate();
    return !isMissing;
  }

  /** What goes to the server beside the form and the lines. */
  sent() {
    return sentTotals(this.totals(), this.given());
  }

  private given() {
    const type = this.form.controls.discount_type.value;
    return { type, kind: this.kind(), value: this.discount() };
  }
}
