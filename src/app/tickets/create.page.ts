/*
 * Runs the form in which a ticket is opened or changed. `Editing` gets the form's contents from
 * `valuesOf`, calls back through `filled`, and takes what is to be sent from `values`.
 * `setForContact` enables either the contact's field or those for name and address; Angular leaves
 * disabled fields out of `form.value`, so the same switch also decides what is sent. Each search
 * stores its contacts in `known`, where a chosen id is looked up for the name, address and
 * customer.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  type Signal,
  signal,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map, type Observable, tap } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import type { Contact } from '../customers/contact';
import { ContactApiService } from '../customers/contact-api.service';
import { answerTo, offered } from '../records/api/answers';
import { DropZone } from '../records/attachments/drop-zone';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { type Choice, type LookUp, withOwn } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import {
  customFieldsOf,
  fillUntouched,
  id,
  isAddress,
  required,
  text,
} from '../records/fields/controls';
import { RichTextField } from '../records/fields/rich-text-field';
import { TextField } from '../records/fields/text-field';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { emails } from './addresses';
import { contactOf, type Ticket } from './ticket';
import { TicketApiService } from './ticket-api.service';
import { TICKET } from './ticket-kind';

/** The urgency of a new ticket, where the CRM knows it. */
const USUAL_PRIORITY = '2';

/** The contact that a ticket came with tells less than one from the list: not whose contact it is. */
type KnownContact = Pick<Contact, 'id' | 'full_name' | 'email'> & Partial<Contact>;

/** The fields in the order in which they are sent. Those that are locked stay at home. */
const ticketForm = (assigned: Id | undefined) =>
  new FormGroup({
    subject: required(''),
    name: new FormControl(
      { value: '', disabled: true },
      { nonNullable: true, validators: Validators.required },
    ),
    contactid: required<Id>(''),
    email: new FormControl(
      { value: '', disabled: true },
      { nonNullable: true, validators: [Validators.required, isAddress] },
    ),
    department: required<Id>(''),
    cc: new FormControl('', { nonNullable: true, validators: emails }),
    assigned: new FormControl<Id | null>(assigned ?? null),
    priority: id(),
    service: id(),
    message: text(),
    custom_fields: customFieldsOf('tickets'),
  });

/** Opens a ticket for a customer's contact or for anybody with an address, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    DropZone,
    Editor,
    IonButton,
    IonIcon,
    ReactiveFormsModule,
    RichTextField,
    TextField,
    TextPipe,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(TicketApiService);
  private readonly contactApi = inject(ContactApiService);
  private readonly staffChoices = inject(StaffChoices);

  readonly id = input<Id>();

  /**
   * Read once, when the page is made: a new ticket starts out assigned to whoever is signed in, or
   * to nobody without `auth`.
   */
  protected readonly form = ticketForm(inject(AuthenticationService).auth?.data.staffid);
  /**
   * `contact` and other members used in these functions are set further down, so they can be read
   * only once the functions are called after the page is built.
   */
  protected readonly editing = new Editing({
    kind: TICKET,
    api: this.api,
    form: this.form,
    id: this.id,
    valuesOf: (ticket) => {
      // With a contact, name and address are the contact's; otherwise they are those that the
      // ticket itself carries.
      const contact = contactFrom(ticket);
      return {
        subject: ticket.subject,
        name: (contact ? contact.full_name : ticket.from_name) ?? '',
        contactid: contact?.id ?? '',
        email: (contact ? contact.email : ticket.ticket_email) ?? '',
        department: ticket.department,
        cc: ticket.cc,
        assigned: ticket.assigned,
        priority: ticket.priority,
        service: ticket.service,
        message: ticket.message,
      };
    },
    filled: (ticket) => {
      const contact = contactFrom(ticket);
      this.contact.set(contact);
      // Opens the fields that fit the ticket: one with the contact id 0 gets name and address open
      // and the contact locked.
      this.setForContact(!!contact);
    },
    values: () => this.values(),
  });

  protected readonly is_contact = signal(true);
  /** Stays chosen while the ticket is written for somebody else. */
  private readonly contact = signal<KnownContact | undefined>(undefined);
  /**
   * Whole contacts by the text of their id. A choice in the list doesn't carry the `userid` that
   * `values` needs, so it is looked up here.
   */
  private readonly known = new Map<string, Contact>();
  private readonly everybody = offered(this.findContacts());
  /**
   * The chosen contact is passed along too, since it may come from a later search and be missing
   * from the first list.
   */
  protected readonly contacts = computed(() => {
    const contact = this.contact();
    return withOwn(this.everybody(), contact?.id, contact?.full_name);
  });
  protected readonly contactSearch: LookUp = (text) =>
    answerTo(this.findContacts(text.toLowerCase()));

  protected readonly departments = this.choicesOf('department', this.api.getDepartments(), (rows) =>
    choicesFrom(rows, 'departmentid', 'name'),
  );
  protected readonly priorities = this.choicesOf('priority', this.api.getPriorities(), (rows) =>
    choicesFrom(rows, 'priorityid', 'name'),
  );
  protected readonly services = this.choicesOf('service', this.api.getServices(), (rows) =>
    choicesFrom(rows, 'serviceid', 'name'),
  );
  /**
   * These rows are choices already, so they pass unchanged.
   */
  protected readonly staffs = this.choicesOf('assigned', this.staffChoices.all(), (rows) => rows);
  protected readonly searchStaffs = this.staffChoices.search;

  protected readonly files = signal<readonly File[]>([]);

  constructor() {
    effect(() => {
      // The priorities arrive after the form is made, so an effect waits for them. A ticket that
      // is being changed has an id and isn't given this priority.
      const isOffered = this.priorities().some(({ value }) => sameId(value, USUAL_PRIORITY));
      if (isOffered && !this.id()) fillUntouched(this.form, { priority: USUAL_PRIORITY });
    });
  }

  protected switchContact(): void {
    this.setForContact(!this.is_contact());
  }

  /** Whether the ticket is written for a contact. What is chosen or typed for the other case waits. */
  private setForContact(isForContact: boolean): void {
    this.is_contact.set(isForContact);
    const { contactid, name, email } = this.form.controls;
    // A disabled control keeps its value but isn't validated. Without the lock, an empty name
    // would block a ticket for a contact, and an empty contact one for anybody else.
    const [open, locked] = isForContact
      ? [[contactid], [name, email]]
      : [[name, email], [contactid]];
    for (const control of open) control.enable();
    for (const control of locked) control.disable();
  }

  protected contactSelected(id: unknown): void {
    // Looked up by text, so 7 and '7' find the same contact.
    const contact = this.known.get(String(id));
    // The one that the ticket came with.
    if (!contact) return;
    this.contact.set(contact);
    // `patchValue` reaches disabled controls as well, so name and address are filled in already if
    // the ticket is then switched to somebody without a contact.
    this.form.patchValue({ name: contact.full_name ?? '', email: contact.email ?? '' });
  }

  private values(): object {
    // For a contact, `name` is undefined here and `contactid` is set; for anybody else it is the
    // other way round. Taking them out by name lets `userid` follow straight after `contactid`,
    // before the rest of the form.
    const { subject, name, contactid, ...rest } = this.form.value;
    // `contact` stays set after a switch, so `is_contact` has to be asked first. A contact that
    // came with the ticket has no `userid`, and none is given until another is chosen.
    const userid = this.is_contact() ? this.contact()?.userid : undefined;
    // Files go along only with a new ticket; for one with an id the key is missing altogether.
    const files = this.id() ? {} : { attachments: this.files() };
    return { subject, name, contactid, userid, ...rest, ...files };
  }

  private findContacts(search?: string): Observable<Choice[]> {
    // `tap` has to come before `map`, which reduces the contacts to choices.
    return this.contactApi.search({ search }).pipe(
      tap((found) => found.forEach((contact) => this.known.set(String(contact.id), contact))),
      map((found) => choicesFrom(found, 'id', 'full_name', 'email')),
    );
  }

  /** What the CRM offers, and the ticket's own choice by the name that came with it. */
  private choicesOf<R>(
    field: 'department' | 'priority' | 'service' | 'assigned',
    request: Observable<readonly R[]>,
    toChoices: (rows: readonly R[]) => readonly Choice[],
  ): Signal<readonly Choice[]> {
    // Set up once and outside `computed`, so that another record doesn't ask for the list again.
    const known = offered(request.pipe(map(toChoices)));
    return computed(() => {
      // Until a ticket is there, both its id and its name are undefined. For 'priority', the name
      // is read from `priority_name`.
      const ticket = this.editing.record();
      return withOwn(known(), ticket?.[field], ticket?.[`${field}_name`]);
    });
  }
}

function contactFrom(ticket: Ticket): KnownContact | undefined {
  const { contactid, email } = ticket;
  // 0, '0', an empty text, null and undefined all count as no contact, since `Number` makes 0 or
  // NaN of them.
  if (!Number(contactid)) return undefined;
  return { id: contactid!, full_name: contactOf(ticket), email: email ?? '' };
}
