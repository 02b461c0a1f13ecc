/*
 * Opens as a sheet over a lead's screen, filled from that lead, and sends the form to the server,
 * which makes the customer. Data comes in through the two inputs, goes into the form once at the
 * start and leaves it when the editor emits its save. The form also carries values that have no
 * field in the template, the lead's id and its first email address, so these have to be set in
 * code.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { countryChoices } from '../records/api/country-api.service';
import { toLineBreaks } from '../records/api/encoding';
import { ChoiceField } from '../records/fields/choice-field';
import { email, id, required, text } from '../records/fields/controls';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Lead } from './lead';
import { LeadApiService } from './lead-api.service';

/** The fields in the order in which they are sent. */
const customerForm = () =>
  new FormGroup({
    leadid: required<Id>(''),
    firstname: required(''),
    lastname: required(''),
    title: text(),
    email: email(),
    original_lead_email: text(),
    company: required(''),
    phonenumber: text(),
    website: text(),
    address: text(),
    city: text(),
    state: text(),
    country: id(),
    zip: text(),
    password: text(),
    // Sent empty, unless somebody has tapped them.
    donotsendwelcomeemail: new FormControl<boolean | null>(null),
    send_set_password_email: new FormControl<boolean | null>(null),
  });

/** Makes a customer of a lead, with the person behind it as their first contact. */
@Component({
  selector: 'app-convert-to-customer',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, ReactiveFormsModule, SheetEditor, TextField, TextPipe, TickField],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [title]="'lead_convert_to_client' | text"
      [isFull]="true"
      (save)="convertToCustomer()"
    >
      <app-text-field name="firstname" label="lead_convert_to_client_firstname" />
      <app-text-field name="lastname" label="lead_convert_to_client_lastname" />
      <app-text-field name="title" label="lead_title" />
      <app-text-field name="email" label="lead_convert_to_email" type="email" />
      <app-text-field name="company" label="lead_company" />
      <app-text-field name="phonenumber" label="lead_convert_to_client_phone" type="tel" />
      <app-text-field name="website" label="lead_website" type="url" />
      <app-text-field name="address" label="lead_address" type="area" />
      <app-text-field name="city" label="lead_city" />
      <app-text-field name="state" label="lead_state" />
      <app-text-field name="zip" label="lead_zip" />
      <app-choice-field name="country" label="lead_country" [choices]="countries()" />
      <app-text-field name="password" label="client_password" type="password" />
      <hr />
      <app-tick-field name="send_set_password_email" label="client_send_set_password_email" />
      <app-tick-field name="donotsendwelcomeemail" label="client_do_not_send_welcome_email" />
    </app-sheet-editor>
  `,
  styles: `
    hr {
      width: 100%;
      margin: var(--gap-1) 0;
      border: 0;
      border-top: 1px solid var(--line);
    }
  `,
})
export class ConvertToCustomerPage {
  private readonly api = inject(LeadApiService);
  /**
   * Shared between the editor in the template and convertToCustomer(): the template binds it, and
   * the save runs through it.
   */
  protected readonly editing = new SheetEditing();

  /**
   * Handed in beside the lead, since the server wants it under this name and the lead itself calls
   * it id.
   */
  readonly leadid = input.required<Id>();
  readonly lead = input.required<Lead>();

  protected readonly form = customerForm();
  protected readonly countries = countryChoices();

  /**
   * Required inputs can't be read while the fields are initialised, so the form is filled here.
   * This runs once: a lead that changes later doesn't overwrite what somebody has typed meanwhile.
   */
  ngOnInit(): void {
    const lead = this.lead();
    // patchValue passes over keys that have no control, which is why the whole lead can be spread
    // in. The address has to come after the spread, or the lead's raw one would win.
    // original_lead_email keeps the address that the lead came with, even when the email field is
    // changed before saving; a lead without one gives an empty string.
    this.form.patchValue({
      ...(lead as object),
      leadid: this.leadid(),
      original_lead_email: lead.email ?? '',
      address: toLineBreaks(lead.address),
    });
  }

  /**
   * Sends the raw value of the whole form, so leadid and original_lead_email go along though
   * nobody sees them. The second argument is the key of the text for a conversion that went well.
   */
  protected convertToCustomer(): void {
    void this.editing.save(
      this.api.convert_to_customer(this.form.getRawValue()),
      'admin:lead_converted_into_customer',
    );
  }
}
