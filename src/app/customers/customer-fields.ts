/*
 * Draws the field for a record's customer and, below it, one for the project. All state lives in
 * the CustomerChoice passed in: it supplies choices and searches, and hears of each pick. The
 * project's field appears only while hasProject is true and at least one project is on offer, so
 * picking another customer can make it vanish and return.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { TextKey } from '../core/texts';
import { ChoiceField } from '../records/fields/choice-field';
import { formAround } from '../records/fields/field';
import type { CustomerChoice } from './customer-choice';

/** The customer of a record, and a project as soon as there are any to choose from. */
@Component({
  selector: 'app-customer-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField],
  viewProviders: formAround,
  template: `
    @let choice = this.choice();
    <app-choice-field
      [name]="choice.names.customer"
      [label]="label()"
      [choices]="choice.customers()"
      [lookUp]="choice.searchCustomers"
      [foot]="isOptional() ? 'clear_and_select' : undefined"
      (chosen)="choice.choose($event)"
    />
    @if (hasProject() && choice.projects().length) {
      <app-choice-field
        [name]="choice.names.project"
        foot="clear"
        [label]="projectLabel()"
        [choices]="choice.projects()"
        [lookUp]="choice.searchProjects"
        (chosen)="choice.chooseProject($event)"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class CustomerFields {
  /**
   * The fields take their control names from here: 'clientid' and 'project_id' unless its rules
   * name others.
   */
  readonly choice = input.required<CustomerChoice>();
  readonly label = input<TextKey>('client');
  readonly projectLabel = input<TextKey>('projects');
  /**
   * When true, the customer's field gets the 'clear_and_select' foot; otherwise it has none.
   */
  readonly isOptional = input(false);
  /** Some versions of the CRM know no projects of such records. */
  readonly hasProject = input(true);
}
