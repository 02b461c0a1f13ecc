/*
 * Holds the form for a lead and the choices for its fields, for new leads and for those that
 * exist. The optional id decides between the two. Editing connects form, server and screen:
 * valuesOf turns a lead that was read into values for the controls, and values turns the controls
 * back into what is sent. The lists of statuses and sources are joined with those of the lead
 * being edited, so they are worked out again when either the list or the lead arrives.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { type Id, isOn } from '../core/values';
import { offered } from '../records/api/answers';
import { countryChoices } from '../records/api/country-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { omit, toLineBreaks } from '../records/api/encoding';
import { withOwn } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import {
  amount,
  customFieldsOf,
  id,
  isAddress,
  required,
  text,
  tick,
} from '../records/fields/controls';
import { LanguageField } from '../records/fields/language-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { StaffChoices } from '../records/fields/staff-choices.service';
import type { Tab } from '../records/pieces/tab-strip';
import type { LeadStatus } from './lead';
import { LeadApiService } from './lead-api.service';
import { LEAD } from './lead-kind';

/** The fields in the order in which they are sent. */
const leadForm = () =>
  new FormGroup({
    status: required<Id>(''),
    source: required<Id>(''),
    name: required(''),
    assigned: id(),
    title: text(),
    email: new FormControl('', { nonNullable: true, validators: isAddress }),
    website: text(),
    phonenumber: text(),
    lead_value: amount(),
    company: text(),
    default_language: text(),
    description: text(),
    is_public: tick(),
    contacted_today: tick(true),
    address: text(),
    city: text(),
    state: text(),
    zip: text(),
    country: id(),
    // New leads name one, though there is none to choose.
    currency: text(),
    tags: text(),
    custom_fields: customFieldsOf('leads'),
  });

/**
 * Serves the sources too, as both lists have the same shape of id and name.
 */
const named = (rows: readonly LeadStatus[]) => choicesFrom(rows, 'id', 'name');

/** Creates a lead, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    Editor,
    LanguageField,
    ReactiveFormsModule,
    TagsField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(LeadApiService);

  /**
   * Left out for a new lead.
   */
  readonly id = input<string>();

  protected readonly form = leadForm();
  /**
   * Fields are initialised from top to bottom, so api, id and form have to stand above this one.
   * The two functions in it run later, when a lead has been read or is about to be sent.
   */
  protected readonly editing = new Editing({
    kind: LEAD,
    api: this.api,
    form: this.form,
    id: this.id,
    // Whatever follows the spread replaces the lead's own value. A flag may come as '1' or 1 and
    // the tick field wants a boolean; a language or tags that are null become empty strings, as in
    // a new form.
    valuesOf: (lead) => ({
      ...lead,
      is_public: isOn(lead.is_public),
      default_language: lead.default_language ?? '',
      tags: lead.tags ?? '',
      description: toLineBreaks(lead.description),
      address: toLineBreaks(lead.address),
    }),
    // An edited lead goes out without contacted_today and currency, which belong to new leads
    // only. Otherwise the ticked default of contacted_today would be sent with each edit.
    values: () => {
      const value = this.form.getRawValue();
      return this.id() ? omit(value, 'contacted_today', 'currency') : value;
    },
  });

  protected readonly tabs: Tab[] = [
    { value: 'lead_details', label: 'lead_details' },
    { value: 'billing_shipping', label: 'lead_address' },
  ];
  /**
   * Has to be the value of one of the tabs above.
   */
  protected readonly selectedTab = signal('lead_details');

  private readonly knownStatuses = offered(this.api.get_statuses());
  /**
   * Passes the lead's own status and its name along with the offered ones, so that the field can
   * name a status that the list lacks. For a new lead there is no record, and both are undefined.
   */
  protected readonly statuses = computed(() => {
    const lead = this.editing.record();
    return withOwn(named(this.knownStatuses()), lead?.status, lead?.status_name);
  });
  private readonly knownSources = offered(this.api.get_sources());
  /**
   * Works as statuses does, with the lead's source.
   */
  protected readonly sources = computed(() => {
    const lead = this.editing.record();
    return withOwn(named(this.knownSources()), lead?.source, lead?.source_name);
  });
  protected readonly countries = countryChoices();
  private readonly staffChoices = inject(StaffChoices);
  protected readonly staffs = offered(this.staffChoices.all());
  protected readonly searchStaffs = this.staffChoices.search;
}
