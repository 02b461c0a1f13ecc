import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { firstValueFrom } from 'rxjs';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { ContactApiService } from '../customers/contact-api.service';
import type { Choice } from '../records/fields/choice';
import { ChoiceField } from '../records/fields/choice-field';
import { text } from '../records/fields/controls';
import { RichTextField } from '../records/fields/rich-text-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';

/** Mails an invoice to its customer's contacts. It closes with true when the server has sent it. */
@Component({
  selector: 'app-invoice-send-to-client',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    IonContent,
    ReactiveFormsModule,
    RecordHeader,
    RichTextField,
    SaveButton,
    TextField,
    TextPipe,
    TickField,
  ],
  template: `
    <app-record-header [title]="'invoice_send_to_client_modal_heading' | text" (back)="close()" />
    <ion-content>
      <form class="editor" [formGroup]="form" (ngSubmit)="sendToEmail()">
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
          label="invoice_send_to_client_preview_template"
        />
        <app-save-button [form]="form" [saving]="saving" label="send" />
      </form>
    </ion-content>
  `,
})
export class InvoiceSendToClientPage {
  private readonly api = inject(InvoiceApiService);
  private readonly contactApi = inject(ContactApiService);
  private readonly modals = inject(ModalController);

  readonly invoice = input<Invoice>();

  /** Those who are active and get the customer's invoices. */
  protected readonly contacts = signal<Choice[]>([]);
  protected readonly saving = new Saving();
  protected readonly form = new FormGroup({
    sent_to: new FormControl<Id[]>([], { nonNullable: true }),
    cc: text(),
    attach_pdf: new FormControl(true, { nonNullable: true }),
    attach_statement: new FormControl(false, { nonNullable: true }),
    email_template_custom: text(),
    template_name: text(),
  });

  ngOnInit(): void {
    const { clientid, email_data: mail } = this.invoice() ?? {};
    this.form.patchValue({
      email_template_custom: mail?.template?.message,
      template_name: mail?.template_name,
    });
    if (clientid) void this.loadContacts(clientid);
  }

  protected async sendToEmail(): Promise<void> {
    const request = this.api.sendToEmail(this.form.getRawValue(), this.invoice()!.id);
    if (await this.saving.run(request)) await this.modals.dismiss(true);
  }

  protected close(): void {
    void this.modals.dismiss();
  }

  private async loadContacts(userid: Id): Promise<void> {
    const query = { filters: { userid, active: 1, invoice_emails: 1 } };
    const contacts = await firstValueFrom(this.contactApi.search(query)).catch(() => []);
    this.contacts.set(
      contacts.map(({ id, email, firstname, lastname }) => ({
        value: id,
        text: email ?? '',
        note: `${firstname} ${lastname}`,
      })),
    );
  }
}
