import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { FormControl, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { TextPipe } from '../core/texts';
import { answerTo, Overdue } from '../records/api/answers';
import { endField } from '../records/fields/end-field';
import { ReadableNumber } from '../records/fields/readable-number';
import { isRefusal, rowsOf } from '../records/api/record-api.service';
import { RecordHeader } from '../records/pieces/record-header';
import { SaveButton } from '../records/editor/save-button';
import { SheetEditing } from '../records/editor/sheet-editor';
import type { CreditNote } from './credit-note';
import { type CreditableInvoice, CreditNoteApiService } from './credit-note-api.service';

/** Spreads the credit of a credit note over the customer's invoices. It closes with true when the server has taken it. */
@Component({
  selector: 'app-apply-to-invoice',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, ReactiveFormsModule, ReadableNumber, RecordHeader, SaveButton, TextPipe],
  templateUrl: './apply-to-invoice.page.html',
  styleUrls: ['../records/view/wide-table.css', './apply-to-invoice.page.css'],
})
export class ApplyToInvoicePage {
  private readonly api = inject(CreditNoteApiService);
  protected readonly editing = new SheetEditing();
  protected readonly endField = endField;

  readonly credit_note = input.required<CreditNote>();

  /** Nothing while they are on their way, and "none" when there are none. */
  protected readonly available_invoices = signal<CreditableInvoice[] | 'none' | undefined>(
    undefined,
  );
  /** The amounts by the ids of their invoices. */
  protected readonly form = new FormRecord<FormControl<number | null>>({});
  protected readonly total = signal(0);

  private readonly overdue = new Overdue(() => this.read(), true);

  ngOnInit(): void {
    void this.read();
  }

  private async read(): Promise<void> {
    const answer = await answerTo(this.api.available_creditable_invoices(this.credit_note().id));
    void this.overdue.note(answer);
    const invoices = rowsOf(answer ?? null);
    for (const { id } of invoices) this.form.addControl(String(id), new FormControl(0));
    this.available_invoices.set(isRefusal(answer) ? 'none' : invoices);
  }

  /** Follows an amount once its field is left. */
  protected invoiceCalculations(): void {
    this.total.set(Object.values(this.amounts()).reduce((sum, amount) => sum + amount, 0));
  }

  protected async applyCreditsToInvoices(): Promise<void> {
    const request = this.api.apply_credits_to_invoices(this.credit_note().id, this.amounts());
    await this.editing.save(request, 'admin:note_created');
  }

  /** An emptied field credits nothing. */
  private amounts(): Record<string, number> {
    const entries = Object.entries(this.form.getRawValue());
    return Object.fromEntries(entries.map(([id, amount]) => [id, amount ?? 0]));
  }
}
