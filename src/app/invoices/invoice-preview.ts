/*
 * Lays out an invoice as a document: number, addresses, dates, tags, custom fields, lines and
 * totals. The template reads most of it straight from the invoice input, while taxes and dues turn
 * figures into rows for the totals component. Every read allows for a missing invoice, so the
 * preview can be drawn before the record arrives.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { DateTimePipe, NumberFormatPipe } from '../core/formats/pipes';
import { SettingsHelper } from '../core/settings-helper';
import { Texts } from '../core/texts';
import { isOn } from '../core/values';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import { Tags } from '../records/view/tags';
import { DocumentTotals, taxLabel, type TotalsRow } from '../sales/document-totals';
import { LinesTable } from '../sales/lines-table';
import type { Invoice } from './invoice';

/** An invoice as its customer would see it on paper. */
@Component({
  selector: 'app-invoice-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomFacts, DateTimePipe, DocumentTotals, Fact, LinesTable, Tags],
  providers: [NumberFormatPipe],
  template: `
    @let record = invoice();
    <div class="card facts">
      @if (record?.invoice_number; as number) {
        <h2 class="number">
          <bdi>{{ number }}</bdi>
        </h2>
      }
      @if (record?.bill_to; as address) {
        <app-fact label="invoice_bill_to" [markup]="address" [class.whole]="!record?.ship_to" />
      }
      @if (record?.ship_to; as address) {
        <app-fact label="invoice_ship_to" [markup]="address" [class.whole]="!record?.bill_to" />
      }
      <app-fact label="invoice_add_edit_date" [value]="record?.date | dateTimeFormat" />
      <app-fact label="invoice_add_edit_duedate" [value]="record?.duedate | dateTimeFormat" />
    </div>
    <app-tags [tags]="record?.tags" />
    <app-custom-facts [fields]="record?.customfields" />
    <app-lines-table [lines]="record?.items ?? []" />
    <app-document-totals [document]="record" [taxes]="taxes()" [more]="dues()" />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class InvoicePreviewComponent {
  private readonly texts = inject(Texts);
  /**
   * A pipe used from code has to be provided as well, hence the component's providers.
   */
  private readonly numbers = inject(NumberFormatPipe);
  private readonly settings = inject(SettingsHelper).current;

  readonly invoice = input<Invoice>();

  /**
   * The rate is formatted before it goes into the label, so a rate of '19' reads 'VAT (19.00%)'.
   * The amount is passed on untouched.
   */
  protected readonly taxes = computed<TotalsRow[]>(() =>
    (this.invoice()?.taxes ?? []).map(({ taxname, taxrate, total_tax }) => ({
      label: taxLabel(taxname, this.numbers.transform(taxrate)),
      amount: total_tax,
    })),
  );

  /**
   * Works out what was paid, since the invoice doesn't carry that figure here, and lists payments,
   * credits and the amount due in that order. Without an invoice the sum is NaN, which isn't
   * greater than 0, so no row for payments appears.
   */
  protected readonly dues = computed<TotalsRow[]>(() => {
    const { total, total_left_to_pay, credits_applied } = this.invoice() ?? {};
    // What is due may be unknown, which isn't 0.
    const due = total_left_to_pay ?? total;
    const showsCredits = isOn(this.settings()?.sales?.invoices?.show_credits_applied_on_invoice);
    // With the setting off this is false and counts as 0 below, so the credit becomes part of what
    // was paid. For a total of 100, 40 due and 10 in credits, the row says 50 with the setting on
    // and 60 with it off.
    const credits = showsCredits && credits_applied;
    // Credit that has a row of its own isn't counted twice.
    const paid = Number((Number(total) - Number(due) - Number(credits || 0)).toFixed(2));
    // The last row gets total_left_to_pay itself and not the fallback, which serves only to work
    // out what was paid.
    return [
      ...(paid > 0
        ? [{ label: `${this.texts.of('invoice_total_paid')}:`, amount: paid, sign: '-' }]
        : []),
      ...(credits
        ? [{ label: `${this.texts.of('applied_credits')}:`, amount: credits, sign: '- ' }]
        : []),
      { label: `${this.texts.of('invoice_amount_due')}:`, amount: total_left_to_pay, isSum: true },
    ];
  });
}
