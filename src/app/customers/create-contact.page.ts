import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { FormControl, FormGroup, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { type Observable, of, switchMap } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { sendAppEvent } from '../core/events';
import { TextPipe } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import type { ApiResult } from '../records/api/record-api.service';
import { DropZone } from '../records/attachments/drop-zone';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { customFieldsOf, email, required, text } from '../records/fields/controls';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { Saving } from '../records/editor/saving';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { type Contact, NOTIFICATIONS, PERMISSIONS } from './contact';
import { ContactApiService } from './contact-api.service';

const toggle = (value: unknown = null) => new FormControl(value);

/** The fields in the order in which they are sent. A new contact starts with every right and every mail. */
const contactForm = () =>
  new FormGroup({
    customer_id: required<Id>(''),
    firstname: required(''),
    lastname: required(''),
    title: text(),
    email: email(),
    phonenumber: text(),
    direction: text('ltr'),
    custom_fields: customFieldsOf('contacts'),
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

/** Adds a contact to a customer, or edits one. */
@Component({
  selector: 'app-create-contact',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomFieldsComponent,
    DropZone,
    IonButton,
    IonIcon,
    ReactiveFormsModule,
    SelectField,
    SheetEditor,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create-contact.page.html',
})
export class CreateContactPage {
  private readonly api = inject(ContactApiService);
  private readonly alerts = inject(TavAlertService);

  readonly userid = input<Id>();
  readonly contact = input<Contact>();
  /** Hears of every change that the server has taken: of a new contact's picture when the editor has closed. */
  readonly changed = input.required<(id: Id | undefined) => void>();

  protected readonly form = contactForm();
  protected readonly editing = new SheetEditing();
  private readonly sendingLate = new Saving();
  protected readonly picture = linkedSignal(() =>
    this.contact()?.profile_image ? this.contact()?.profile_url : undefined,
  );
  /** A file that the server names in place of a picture. */
  protected readonly attachment = linkedSignal(() => {
    const { attachment, filetype } = this.contact() ?? {};
    return attachment && `${attachment} (${filetype})`;
  });
  protected readonly file = signal<File | undefined>(undefined);

  protected readonly permissions = PERMISSIONS;
  protected readonly notifications = NOTIFICATIONS;
  protected readonly directions = [
    { value: 'ltr', text: 'LTR' },
    { value: 'rtl', text: 'RTL' },
  ];

  ngOnInit(): void {
    this.form.patchValue({ customer_id: this.userid() ?? '' });
    const contact = this.contact();
    if (contact) this.form.patchValue(valuesOf(contact));
  }

  protected async save(): Promise<void> {
    const id = this.contact()?.id;
    const value = this.form.getRawValue();
    const { saving } = this.editing;
    const answer = await saving.run(id ? this.api.update(id, value) : this.api.store(value));
    if (!answer) return;
    const saved = id ?? answer.insert_id;
    this.changed()(saved);
    if (!id) sendAppEvent('admin:contact_created');
    const file = this.file();
    if (file) {
      // A new contact's editor doesn't wait: it closes, and the picture follows.
      const isTaken = this.sendPicture(saved, file, id ? saving : this.sendingLate);
      if (id && !(await isTaken)) return;
    }
    await saving.leave(() => this.editing.close());
  }

  private async sendPicture(id: Id | undefined, file: File, sending: Saving): Promise<boolean> {
    // iPhones call each picture "image.jpg", and the one before would be shown in its place.
    const picture = new File([file], `${Date.now()}-${file.name}`, { type: file.type });
    const request = id ? this.api.addProfileImage(id, picture) : this.addToNewcomer(picture);
    const answer = await sending.run(request);
    if (answer) this.changed()(id);
    return !!answer;
  }

  /** Not every server tells the id of a new contact, who is found by their address then. */
  private addToNewcomer(file: File): Observable<ApiResult> {
    const { customer_id: userid, email } = this.form.getRawValue();
    return this.api.search({ search: email, filters: { userid } }).pipe(
      switchMap((found) => {
        const newcomer = found.find((contact) => contact.email === email);
        return newcomer ? this.api.addProfileImage(newcomer.id, file) : of({ status: false });
      }),
    );
  }

  /** Takes the picture away, and nothing of what is written beside it. */
  protected async deletePicture(): Promise<void> {
    const id = this.contact()?.id;
    if (!id || !(await this.alerts.deleteAlertMessage())) return;
    if (!(await this.editing.saving.run(this.api.deleteProfileImage(id)))) return;
    this.picture.set(undefined);
    this.attachment.set(undefined);
    this.changed()(id);
  }
}

/** A stored contact as the form holds it. */
function valuesOf(contact: Contact) {
  const holds = (id: Id) =>
    !!contact.permissions?.some(({ permission_id }) => sameId(permission_id, id));
  const flags = [
    'is_primary',
    'send_set_password_email',
    ...NOTIFICATIONS.map(({ key }) => key),
  ] as const;
  return {
    ...contact,
    ...Object.fromEntries(flags.map((key) => [key, Number(isOn(contact[key]))])),
    permissions: Object.fromEntries(PERMISSIONS.map(({ id }) => [id, holds(id) && id])),
  };
}
