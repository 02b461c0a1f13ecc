/*
 * Edits a new or an existing contract in one reactive form; whether `id` is set tells the two
 * apart. `Editing` gets the form, the service and two callbacks: `valuesOf` turns a contract into
 * form values, and `filled` passes its customer and project to `CustomerChoice`. The contract
 * types on offer are merged from the server's list and the record being edited.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { DateTimePipe } from '../core/formats/pipes';
import { type Id, isOn, sameId } from '../core/values';
import { clientOf, CustomerChoice, projectOf } from '../customers/customer-choice';
import { CustomerFields } from '../customers/customer-fields';
import { offered } from '../records/api/answers';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { amount, customFieldsOf, id, required, text, tick } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { ContractApiService } from './contract-api.service';
import { CONTRACT } from './contract-kind';

/** The fields in the order in which they are sent. */
const contractForm = () =>
  new FormGroup({
    trash: tick(),
    not_visible_to_client: tick(),
    subject: required(''),
    client: required<Id>(''),
    project_id: new FormControl<Id | null>(null),
    datestart: required(''),
    dateend: text(),
    contract_value: amount(''),
    contract_type: id(),
    custom_fields: customFieldsOf('contracts'),
    description: text(),
  });

/** Writes a contract, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomerFields,
    CustomFieldsComponent,
    DateField,
    Editor,
    ReactiveFormsModule,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(ContractApiService);
  private readonly dates = inject(DateTimePipe);

  /**
   * Handed to `Editing` as a signal, because its value is not there yet while the fields of this
   * class are set up.
   */
  readonly id = input<Id>();

  /**
   * Has to stay above `customers` and `editing`: fields are set up from top to bottom, and both
   * take the form.
   */
  protected readonly form = contractForm();
  protected readonly customers = new CustomerChoice(this.form, {
    customer: 'client',
    // Some contracts belong to a project that runs for another customer.
    searchWithin: () => ({}),
  });
  protected readonly editing = new Editing({
    kind: CONTRACT,
    api: this.api,
    form: this.form,
    id: this.id,
    // The project is not among these values; it is set together with the customer in `filled`.
    // Dates pass through the pipe first, so the form holds them formatted and not as the server
    // sent them.
    valuesOf: (contract) => ({
      trash: isOn(contract.trash),
      not_visible_to_client: isOn(contract.not_visible_to_client),
      subject: contract.subject,
      client: clientOf(contract)?.userid ?? '',
      datestart: this.dates.transform(contract.datestart),
      dateend: this.dates.transform(contract.dateend),
      contract_value: contract.contract_value,
      contract_type: (contract.contract_type || undefined)?.id ?? '',
      description: contract.description ?? '',
    }),
    filled: (contract) => {
      // A contract keeps its project's name in `project.name`, so it is copied to `project_name`
      // for `projectOf`.
      const project = projectOf({ ...contract, project_name: contract.project?.name });
      const client = clientOf(contract);
      // Without a customer nothing is preset, not even the project.
      if (client) this.customers.preset(client, project);
    },
  });

  private readonly listed = offered(this.api.getContractTypes());
  /** The contract's own type is there, whatever the list says. */
  protected readonly types = computed(() => {
    // A type becomes a list of one and a missing type an empty list, so the code below needs no
    // special case.
    const own = [this.editing.record()?.contract_type || []].flat();
    // The own type comes first and is not repeated: own type 3 with a list of 2, 3 and 5 gives 3,
    // 2, 5.
    const others = this.listed().filter((type) => !own.some((known) => sameId(known.id, type.id)));
    return choicesFrom([...own, ...others], 'id', 'name');
  });

  constructor() {
    // Only a new contract starts with today's date. `id` is read inside the callback, since in the
    // constructor itself it is still undefined and an existing contract would pass for a new one.
    fillDates(this.form, (today) => (this.id() ? {} : { datestart: today }));
  }
}
