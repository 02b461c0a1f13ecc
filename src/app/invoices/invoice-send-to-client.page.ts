/*
 * Lets the user choose contacts, a copy address, attachments and the wording, then mails the
 * invoice. On opening, the form takes the mail template that came with the invoice, and the
 * customer's contacts are fetched as choices. Saving hands the whole form and the invoice's id to
 * the API, and SheetEditing sees that request through.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { ContactApiService } from '../customers/contact-api.service';
import { answerTo, Overdue } from '../records/api/answers';
import type { Choice } from '../records/fields/choice';
import { ChoiceField } from '../records/fields/choice-field';
import { text, tick } from '../records/fields/controls';
import { RichTextField } from '../records/fields/rich-text-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';

/** Mails an invoice to its customer's contacts. It closes with true when the server has sent it. */
@Component({
  selector: 'app-invoice-send-to-client',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    ReactiveFormsModule,
    RichTextField,
    SheetEditor,
    TextField,
    TextPipe,
    TickField,
  ],
  template: `
    <app-sheet-editor
      label="send"
      [isFull]="true"
      [formGroup]="form"
      [editing]="editing"
      [title]="'invoice_send_to_client_modal_heading' | text"
      (save)="sendToEmail()"
    >
      <app-choice-field
        name="sent_to"
        label="invoice_estimate_sent_to_email"
        foot="clear_and_select"
        [choices]="contacts()"
        [isMultiple]="true"
      />
      <app-text-field name="cc" label="cc" />
      <app-tick-field name="attach_pdf" label="invoice_send_to_client_attach_pdf" />
      <app-tick-field name="attach_statement" label="attach_statement" />
      <app-rich-text-field
        name="email_template_custom"
        [record]="invoice().id"
        label="invoice_send_to_client_preview_template"
      />
    </app-sheet-editor>
  `,
})
export class InvoiceSendToClientPage {
  private readonly api = inject(InvoiceApiService);
  private readonly contactApi = inject(ContactApiService);
  protected readonly editing = new SheetEditing();

  readonly invoice = input.required<Invoice>();

  /** Those who are active and get the customer's invoices. */
  protected readonly contacts = signal<Choice[]>([]);
  /**
   * The control template_name has no field in the sheet: it is filled on opening and travels with
   * the rest when the mail is sent. The names of the others must match those of the fields in the
   * template.
   */
  protected readonly form = new FormGroup({
    sent_to: new FormControl<Id[]>([], { nonNullable: true }),
    cc: text(),
    attach_pdf: tick(true),
    attach_statement: tick(),
    email_template_custom: text(),
    template_name: text(),
  });

  /**
   * The customer is looked up when the function runs, not when it is made, because the required
   * input has no value yet at this point.
   */
  private readonly overdue = new Overdue(() => this.loadContacts(this.invoice().clientid), true);

  /**
   * The earliest hook in which the required invoice can be read. It patches just the two template
   * controls, so the ticks keep their initial values, and the sheet doesn't wait for the contacts.
   */
  ngOnInit(): void {
    const { clientid, email_data: mail } = this.invoice();
    this.form.patchValue({
      email_template_custom: mail?.template?.message,
      template_name: mail?.template_name,
    });
    void this.loadContacts(clientid);
  }

  /**
   * Takes the raw value, which would include a control even if it were disabled.
   */
  protected async sendToEmail(): Promise<void> {
    await this.editing.save(this.api.sendToEmail(this.form.getRawValue(), this.invoice().id));
  }

  /**
   * Fetches the customer's active contacts who get invoice mails. It runs on opening and is also
   * what Overdue was given to call, so it must be able to run more than once: it replaces the
   * choices and leaves what is already picked in sent_to alone.
   */
  private async loadContacts(userid: Id): Promise<void> {
    const query = { filters: { userid, active: 1, invoice_emails: 1 } };
    const contacts = await answerTo(this.contactApi.search(query));
    // Every outcome is noted, a missing answer included, before that one is turned into an empty
    // list.
    void this.overdue.note(contacts);
    // The id is what sent_to stores; the address is what the user reads, with the name as a note.
    // A contact without an address still appears, with an empty text.
    this.contacts.set(
      (contacts ?? []).map(({ id, email, firstname, lastname }) => ({
        value: id,
        text: email ?? '',
        note: `${firstname} ${lastname}`,
      })),
    );
  }
}
