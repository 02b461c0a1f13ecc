/*
 * Writes a new proposal or changes an existing one, depending on whether an id comes in. One form
 * is shared by three parts: the template's fields, the recipient, and the editor that is given the
 * service and the catalogue of items. `valuesOf` turns a proposal from the server into values for
 * the form, and the recipient takes the proposal as well. A customer or lead from whose screen the
 * proposal was begun is entered by the effect in the constructor.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { DateTimePipe } from '../core/formats/pipes';
import { SettingsHelper } from '../core/settings-helper';
import { Texts } from '../core/texts';
import { type Id, isOn } from '../core/values';
import type { Customer } from '../customers/customer';
import { CustomerFields } from '../customers/customer-fields';
import type { Lead } from '../leads/lead';
import { offered } from '../records/api/answers';
import { countryChoices } from '../records/api/country-api.service';
import { omit, toLineBreaks } from '../records/api/encoding';
import type { Choice } from '../records/fields/choice';
import { ChoiceField } from '../records/fields/choice-field';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { choicesOf } from '../records/pieces/statuses';
import { asOffered, Catalogue, type ItemToLine } from '../sales/catalogue';
import { DocumentEditor } from '../sales/document-editor';
import { DiscountTypeField } from '../sales/discount-type-field';
import { DocumentFrame } from '../sales/document-frame';
import type { Proposal } from './proposal';
import { ProposalApiService } from './proposal-api.service';
import { proposalForm } from './proposal-form';
import { PROPOSAL } from './proposal-kind';
import { ProposalStatuses } from './proposal-statuses';
import { Recipient } from './recipient';

/** The first version of the CRM whose proposals can belong to a project. */
const KNOWS_PROJECTS = 294;

/** An item's unit is left to whoever writes the proposal. */
const asProposed: ItemToLine = (item) => omit(asOffered(item), 'unit');

/** Writes a proposal, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomerFields,
    DateField,
    DiscountTypeField,
    DocumentFrame,
    ReactiveFormsModule,
    SelectField,
    TagsField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly dates = inject(DateTimePipe);
  private readonly settings = inject(SettingsHelper);
  private readonly texts = inject(Texts);

  readonly id = input<Id>();
  /** On whose screen it was begun. */
  readonly client = input<Customer>();
  readonly lead = input<Lead>();

  /**
   * Has to stand above `recipient` and `editor`, which both get this same form when they are
   * created.
   */
  protected readonly form = proposalForm();
  protected readonly recipient = new Recipient(this.form);
  /**
   * Asked in `more` too: where proposals can't belong to a project, an empty `project_id` goes
   * along instead of what the form holds.
   */
  protected readonly hasProject = () => this.settings.reaches(KNOWS_PROJECTS);
  /**
   * The id is passed as a signal, since its value isn't set while the fields are being
   * initialised. The catalogue is narrowed to active items and leaves out their units.
   */
  protected readonly editor = new DocumentEditor({
    kind: PROPOSAL,
    api: inject(ProposalApiService),
    form: this.form,
    id: this.id,
    catalogue: new Catalogue(asProposed, { active: '1' }),
    missing: 'proposal_item_is_required',
    // The server's ids may come as text. A status '4' becomes the number 4, while '0' or a word
    // makes `Number(…)` falsy and stays as it came. For `assigned` it is the other way round: '0'
    // means nobody and becomes empty, and a real id keeps its type. Missing contact details turn
    // into empty strings, so no field is set to null.
    valuesOf: (proposal: Proposal) => ({
      subject: proposal.subject,
      rel_type: proposal.rel_type,
      rel_id: proposal.rel_id,
      open_till: this.dates.transform(proposal.open_till),
      allow_comments: isOn(proposal.allow_comments),
      status: Number(proposal.status) || proposal.status,
      assigned: Number(proposal.assigned) ? proposal.assigned : '',
      proposal_to: proposal.proposal_to,
      email: proposal.email ?? '',
      phone: proposal.phone ?? '',
      address: toLineBreaks(proposal.address),
      city: proposal.city ?? '',
      state: proposal.state ?? '',
      zip: proposal.zip ?? '',
      country: proposal.country ?? '',
    }),
    // Gets the whole proposal, apart from the values above, so that the recipient can take from it
    // what the form's values alone don't hold.
    filled: (proposal) => this.recipient.take(proposal),
    // Nothing is sent of a project that was never chosen.
    more: () => (this.hasProject() ? {} : { project_id: '' }),
  });

  protected readonly kinds: Choice[] = [
    { value: 'customer', text: this.texts.of('proposal_for_customer') },
    { value: 'lead', text: this.texts.of('proposal_for_lead') },
  ];
  /**
   * These labels are made once, when the page is created, with the texts of that moment.
   */
  protected readonly statuses = choicesOf(ProposalStatuses.get_statuses(), this.texts);
  private readonly staffChoices = inject(StaffChoices);
  protected readonly staff = offered(this.staffChoices.all());
  protected readonly searchStaff = this.staffChoices.searchActive;
  protected readonly countries = countryChoices();

  constructor() {
    effect(() => {
      // Both inputs are read outside `untracked`, so the effect depends on these two alone.
      // Signals that the recipient reads while it fills the form would otherwise start it again
      // and overwrite what was typed.
      const [client, lead] = [this.client(), this.lead()];
      // Once: what somebody writes after that stays.
      untracked(() => {
        if (client) this.recipient.beginWithCustomer(client);
        // Comes second, so if both inputs were given, the lead would have the last word.
        if (lead) this.recipient.beginWithLead(lead);
      });
    });
  }
}
