import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import {
  FormControl,
  FormGroup,
  FormRecord,
  ReactiveFormsModule,
  Validators,
} from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { firstValueFrom } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { sendAppEvent } from '../core/events';
import { TextPipe } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { DropZone } from '../records/attachments/drop-zone';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { required, text } from '../records/fields/controls';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { type Contact, NOTIFICATIONS, PERMISSIONS } from './contact';
import { ContactApiService } from './contact-api.service';

const toggle = (value: unknown = null) => new FormControl(value);

/** The fields in the order in which they are sent. A new contact starts with every right and every mail. */
const contactForm = () =>
  new FormGroup({
    customer_id: new FormControl<Id>('', { nonNullable: true, validators: Validators.required }),
    firstname: required(''),
    lastname: required(''),
    title: text(),
    email: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.email],
    }),
    phonenumber: text(),
    direction: text('ltr'),
    custom_fields: new FormGroup({ contacts: new FormGroup({}) }),
    password: text(),
    is_primary: toggle(),
    donotsendwelcomeemail: toggle(),
    send_set_password_email: toggle(),
    permissions: new FormRecord(Object.fromEntries(PERMISSIONS.map(({ id }) => [id, toggle(id)]))),
    invoice_emails: toggle('invoice_emails'),
    estimate_emails: toggle('estimate_emails'),
    credit_note_emails: toggle('credit_note_emails'),
    project_emails: toggle('project_emails'),
    ticket_emails: toggle('ticket_emails'),
    task_emails: toggle('task_emails'),
    contract_emails: toggle('contract_emails'),
  });

/** Adds a contact to a customer, or edits one. It closes with true when the server has taken a change. */
@Component({
  selector: 'app-create-contact',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomFieldsComponent,
    DropZone,
    IonButton,
    IonContent,
    IonIcon,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    SelectField,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create-contact.page.html',
})
export class CreateContactPage {
  private readonly api = inject(ContactApiService);
  private readonly alerts = inject(TavAlertService);
  private readonly frame = inject(IonModalToken, { optional: true });

  readonly userid = input<Id>();
  readonly contact = input<Contact>();

  protected readonly form = contactForm();
  protected readonly saving = new Saving();
  /** The contact as it was last read. */
  protected readonly stored = linkedSignal(() => this.contact());
  protected readonly file = signal<File | undefined>(undefined);
  private isChanged = false;

  protected readonly permissions = PERMISSIONS;
  protected readonly notifications = NOTIFICATIONS;
  protected readonly directions = [
    { value: 'ltr', text: 'LTR' },
    { value: 'rtl', text: 'RTL' },
  ];

  ngOnInit(): void {
    this.form.patchValue({ customer_id: this.userid() ?? '' });
    this.fill();
  }

  protected async save(): Promise<void> {
    const contact = this.stored();
    const value = this.form.getRawValue();
    const answer = await this.saving.run(
      contact ? this.api.update(contact.id, value) : this.api.store(value),
    );
    if (!answer) return;
    this.isChanged = true;
    if (contact) {
      if (await this.upload(contact.id)) await this.close();
    } else {
      sendAppEvent('admin:contact_created');
      await this.close();
      await this.upload(answer.insert_id!);
    }
  }

  protected async deletePicture({ id }: Contact): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    if (!(await this.saving.run(this.api.deleteProfileImage(id)))) return;
    this.isChanged = true;
    this.stored.update((contact) => contact && { ...contact, profile_image: null });
    const contact = await firstValueFrom(this.api.get(id)).catch(() => undefined);
    if (!contact) return;
    this.stored.set(contact);
    this.fill();
  }

  protected async close(): Promise<void> {
    await this.frame?.dismiss(this.isChanged);
  }

  /** False when there is a picture that could not be stored. */
  private async upload(id: Id): Promise<boolean> {
    const file = this.file();
    return !file || !!(await this.saving.run(this.api.addProfileImage(id, file)));
  }

  private fill(): void {
    const contact = this.stored();
    if (!contact) return;
    const holds = (id: Id) =>
      !!contact.permissions?.some(({ permission_id }) => sameId(permission_id, id));
    const flags = [
      'is_primary',
      'send_set_password_email',
      ...NOTIFICATIONS.map(({ key }) => key),
    ] as const;
    this.form.patchValue({
      ...contact,
      ...Object.fromEntries(flags.map((key) => [key, Number(isOn(contact[key]))])),
      permissions: Object.fromEntries(PERMISSIONS.map(({ id }) => [id, holds(id) && id])),
    });
  }
}
