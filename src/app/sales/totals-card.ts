/*
 * Shows the sums of a sales document and lets its discount and adjustment be edited among them.
 * The figures come from the totals of the DocumentLines that the parent hands in; the card does no
 * sums of its own. A typed discount goes to that object twice: on input through typeDiscount, and
 * once the change is committed through addDiscount, where a refusal is told to the user. The
 * adjustment is a control of the form that comes in beside the document.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import type { CurrencyFormat } from '../core/formats/numbers';
import { CurrencyPipe } from '../core/formats/pipes';
import { TextPipe, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { ReadableNumber } from '../records/fields/readable-number';
import { TextField } from '../records/fields/text-field';
import { Menus } from '../records/menus';
import type { DocumentLines, SalesForm } from './document-lines';
import type { DiscountKind } from './totals';

/** The figures under the lines, with the discount and the adjustment in their places. */
@Component({
  selector: 'app-totals-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, IonInput, ReactiveFormsModule, ReadableNumber, TextField, TextPipe],
  template: `
    @let totals = document().totals();
    <dl class="card">
      <div>
        <dt>{{ 'invoice_subtotal' | text }}</dt>
        <dd>
          <bdi>{{ totals.subTotal | appFormatMoney: currency() }}</bdi>
        </dd>
      </div>
      <div>
        <dt>
          <ion-input
            class="field"
            type="number"
            inputmode="decimal"
            labelPlacement="floating"
            [label]="'invoice_discount' | text"
            [formControl]="document().discountField"
            (ionInput)="document().typeDiscount($event.detail.value)"
            (ionChange)="addDiscount($event.detail.value)"
          >
            <button slot="end" type="button" class="kind" (click)="chooseKind()">
              {{ document().kind() === 'discount-type-percent' ? '%' : '=' }}
            </button>
          </ion-input>
        </dt>
        <dd>
          <bdi>-{{ totals.total_discount | appFormatMoney: currency() }}</bdi>
        </dd>
      </div>
      @for (tax of totals.taxes; track $index) {
        <div>
          <dt>{{ tax.name }} ({{ tax.taxrate }}%)</dt>
          <dd>
            <bdi>{{ tax.subTotal | appFormatMoney: currency() }}</bdi>
          </dd>
        </div>
      }
      <div>
        <dt>
          <app-text-field
            name="adjustment"
            label="invoice_adjustment"
            type="number"
            [isSigned]="true"
          />
        </dt>
        <dd>
          <bdi>{{ form().controls.adjustment.value | appFormatMoney: currency() }}</bdi>
        </dd>
      </div>
      <div class="total">
        <dt>{{ 'invoice_total' | text }}</dt>
        <dd>
          <bdi>{{ totals.total | appFormatMoney: currency() }}</bdi>
        </dd>
      </div>
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      gap: var(--gap-2);
      margin: 0;
      padding: var(--gap-4);
    }
    /* An amount that is too long for its line gets one of its own. */
    dl > div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: var(--gap-3);
      min-height: 44px;
    }
    dt {
      flex: 0 1 160px;
    }
    dd {
      margin: 0;
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
    }
    .kind {
      min-width: 44px;
      min-height: 44px;
      margin-inline-end: -6px;
      border: 0;
      border-radius: 8px;
      background: var(--seg);
      color: inherit;
      font: inherit;
      font-weight: 600;
    }
    dl > .total {
      margin-top: var(--gap-3);
      padding-top: var(--gap-3);
      border-top: 1px solid var(--line);
      font-size: 1.375rem;
      font-weight: 700;
    }
    .total dt {
      flex: 1 1 min-content;
    }
  `,
})
export class TotalsCard {
  private readonly menus = inject(Menus);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);

  /**
   * This and the form have to be bound by the parent: the template reads both as it is drawn, and
   * a required input without a value throws there.
   */
  readonly document = input.required<DocumentLines>();
  readonly form = input.required<SalesForm>();
  /**
   * May be left out; the money pipe then gets undefined or null with each amount.
   */
  readonly currency = input<CurrencyFormat | null>();

  /**
   * Runs when the input commits its value, not at each key, so a missing discount type is reported
   * once and not for every digit of 12.50.
   */
  protected addDiscount(value: string | number | null | undefined): void {
    if (this.document().setDiscount(value)) return;
    this.toasts.show(this.texts.of('discount_type_is_required'), 'danger');
    // The bare name is the browser's page, not the input above, which needs "this". The field lies
    // outside this card's template, so the whole page is searched. Where it isn't found, the
    // notice stands alone.
    const field = document.querySelector('.discount-type');
    field?.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  protected chooseKind(): void {
    // Called at once with a kind, it gives back the function that an entry runs later. The
    // document is read only then, so the choice falls on the one that is bound at that moment.
    const choose = (kind: DiscountKind) => () => this.document().changeDiscountType(kind);
    // The kind changes through the callbacks of the entries, so nothing has to wait for the menu
    // here.
    void this.menus.open([
      { text: '%', choose: choose('discount-type-percent') },
      { text: this.texts.of('discount_fixed_amount'), choose: choose('discount-type-fixed') },
    ]);
  }
}
