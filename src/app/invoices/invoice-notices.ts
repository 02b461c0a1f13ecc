/*
 * Shows up to five kinds of notice above an invoice: overdue, draft, cancelled though recurring,
 * what is to come of its recurrence, and its project. Each is a computed value drawn from the one
 * invoice input, and a falsy result leaves its block out of the template. Before the invoice is
 * there, all of them are falsy and nothing is shown.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe, Texts } from '../core/texts';
import { isOn, sameId } from '../core/values';
import type { Invoice } from './invoice';
import { STATUS_CANCELLED, STATUS_DRAFT } from './invoice-statuses';
import { nextInvoiceDate } from './recurrence';

/** What one should know of an invoice before reading it. */
@Component({
  selector: 'app-invoice-notices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateTimePipe, IonIcon, TextPipe],
  template: `
    @if (overdue(); as total_day) {
      <div class="notice">
        <ion-icon name="warning" aria-hidden="true" />
        {{ 'invoice_is_overdue' | text: { total_day } }}
      </div>
    }
    @if (isDraft()) {
      <div class="notice secondary">
        <ion-icon name="alert-circle-outline" aria-hidden="true" />
        {{ 'invoice_draft_status_info' | text }}
      </div>
    }
    @if (isCancelledButRecurs()) {
      <div class="notice secondary">
        <ion-icon name="alert-circle-outline" aria-hidden="true" />
        <span [innerHTML]="'invoice_status_cancelled_recurring_greater_than_zero' | text"></span>
      </div>
    }
    @if (recurrence(); as recurrence) {
      <div class="boxes">
        @if (recurrence.hasEnded) {
          <div class="notice success">
            {{ 'recurring_has_ended' | text: { module: 'invoice_in_sentence' | text } }}
          </div>
        } @else if (recurrence.remaining !== undefined) {
          <div class="notice success">
            <span class="small">{{ 'cycles_remaining' | text }}</span>
            <strong>{{ recurrence.remaining }}</strong>
          </div>
        }
        @if (recurrence.next !== undefined) {
          <div class="notice success">
            <span class="small">{{ 'next_invoice_date_list' | text }}</span>
            <strong>
              <bdi>{{ recurrence.next | dateTimeFormat }}</bdi>
            </strong>
          </div>
        }
      </div>
    }
    @if (project(); as name) {
      <div class="card project">
        {{ 'invoice_related_project' | text }}: <strong>{{ name }}</strong>
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .boxes {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      gap: var(--gap-2);
    }
    .small {
      display: block;
      color: var(--muted);
    }
    .project {
      padding: var(--gap-3) var(--gap-4);
    }
    .project strong {
      color: var(--c-primary);
    }
  `,
})
export class InvoiceNotices {
  private readonly texts = inject(Texts);

  readonly invoice = input<Invoice>();

  /**
   * The days may come as text, and '0' is truthy in a template, so they are tested as a number:
   * '0' and a missing value hide the notice, while '12' is passed on as it came.
   */
  protected readonly overdue = computed(() => {
    const days = this.invoice()?.get_total_days_overdue;
    return Number(days) ? days : undefined;
  });
  protected readonly isDraft = computed(() => sameId(this.invoice()?.status, STATUS_DRAFT));
  /**
   * A missing interval becomes NaN, which isn't greater than 0, so a cancelled invoice that never
   * recurred gets no notice.
   */
  protected readonly isCancelledButRecurs = computed(() => {
    const invoice = this.invoice();
    return sameId(invoice?.status, STATUS_CANCELLED) && Number(invoice?.recurring) > 0;
  });
  /**
   * The name within project_data wins over project_name. An invoice without a project_id yields a
   * falsy value even if a name came along.
   */
  protected readonly project = computed(() => {
    const invoice = this.invoice();
    return invoice?.project_id && (invoice.project_data?.name ?? invoice.project_name);
  });

  /**
   * Gathers what the boxes need. The template asks for hasEnded first, so the count of remaining
   * cycles appears only while the recurrence goes on.
   */
  protected readonly recurrence = computed(() => {
    const invoice = this.invoice();
    const { cycles, total_cycles } = invoice?.recurring_invoice || {};
    // An invoice that doesn't recur may come with an empty list in place of nothing.
    if (!invoice || cycles === undefined) return undefined;
    // Zero cycles stand for a recurrence without end, not for one that is over.
    const isEndless = Number(cycles) === 0;
    // Either a text or a number: cycles '5' and total_cycles '2' leave 3. The text for an endless
    // recurrence is never equal to 0, so the next date below is still worked out for it.
    const remaining = isEndless
      ? this.texts.of('cycles_infinity')
      : Number(cycles) - Number(total_cycles);
    // Only an invoice that wasn't itself made by a recurring one can have ended; with 5 of 5
    // cycles done it says so and has no next date. With show_recurring_invoice_info off, the count
    // is hidden but the next date stays.
    return {
      hasEnded: invoice.is_recurring_from === null && Number(cycles) > 0 && cycles === total_cycles,
      remaining: isOn(invoice.show_recurring_invoice_info) ? remaining : undefined,
      next: remaining === 0 ? undefined : nextInvoiceDate(invoice),
    };
  });
}
