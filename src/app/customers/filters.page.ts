/*
 * Lets the user choose customer filters in a modal sheet. The form starts from the defaults with
 * the applied filters laid over them, and applying closes the modal with the form's values, so it
 * is the opener that acts on them. Status, groups and the four document pickers write into the
 * same form through their control names.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { catchError, of } from 'rxjs';
import { Texts } from '../core/texts';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { FilterSheet } from '../records/filter-sheet';
import {
  ESTIMATE_STATUSES,
  INVOICE_STATUSES,
  PROJECT_STATUSES,
  PROPOSAL_STATUSES,
  type Status,
} from '../records/statuses';
import { CustomerApiService } from './customer-api.service';
import { type CustomerFilters, NO_FILTERS } from './customer-filters';

/**
 * Clearing sets every control but active to null. Active goes to 'all', which is one of its
 * choices, so the status field does not end up without one.
 */
@Component({
  selector: 'app-filters',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, FilterSheet, ReactiveFormsModule],
  template: `
    <app-filter-sheet (cleared)="form.reset({ active: 'all' })" (applied)="apply()">
      <form class="editor" [formGroup]="form">
        <app-choice-field
          name="active"
          label="status"
          foot="clear_and_apply"
          [choices]="states"
          [canSearch]="false"
        />
        <app-choice-field
          name="groups_in"
          label="item_groups"
          foot="clear_and_apply"
          [choices]="groups()"
          [isMultiple]="true"
        />
        @for (picker of pickers; track picker.name) {
          <app-choice-field
            foot="clear_and_apply"
            [name]="picker.name"
            [label]="picker.label"
            [choices]="picker.choices"
            [isMultiple]="true"
          />
        }
      </form>
    </app-filter-sheet>
  `,
})
export class FiltersPage {
  private readonly modals = inject(ModalController);
  /**
   * Has to stay above states and pickers: fields are initialised in order, and both look up texts
   * straight away.
   */
  private readonly texts = inject(Texts);

  readonly appliedFilters = input<Partial<CustomerFilters>>();

  /**
   * The names must match those given to the choice fields and in pickers. patchValue skips a key
   * that has no control here.
   */
  protected readonly form = new FormGroup({
    active: new FormControl(),
    groups_in: new FormControl(),
    invoice_statuses: new FormControl(),
    estimate_statuses: new FormControl(),
    project_statuses: new FormControl(),
    proposal_statuses: new FormControl(),
  });

  protected readonly states = [
    { value: 'all', text: this.texts.of('all') },
    { value: '1', text: this.texts.of('active') },
    { value: '0', text: this.texts.of('inactive') },
  ];
  /**
   * A failed request counts as no groups. Without the catch, reading the signal would throw, and
   * the whole sheet would suffer for one field.
   */
  private readonly offered = toSignal(
    inject(CustomerApiService)
      .get_groups()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  protected readonly groups = computed(() => choicesFrom(this.offered(), 'id', 'name'));
  protected readonly pickers = [
    { name: 'invoice_statuses', label: 'invoices', choices: this.choicesOf(INVOICE_STATUSES) },
    { name: 'estimate_statuses', label: 'estimates', choices: this.choicesOf(ESTIMATE_STATUSES) },
    { name: 'project_statuses', label: 'projects', choices: this.choicesOf(PROJECT_STATUSES) },
    { name: 'proposal_statuses', label: 'proposals', choices: this.choicesOf(PROPOSAL_STATUSES) },
  ] as const;

  /**
   * The input has no value yet while the fields are initialised, so the form is filled here.
   */
  ngOnInit(): void {
    const applied = this.appliedFilters();
    // Later entries win, so applied filters replace the defaults. A missing, null or empty active
    // becomes 'all', while '0' is text that isn't empty and therefore stays.
    this.form.patchValue({ ...NO_FILTERS, ...applied, active: applied?.active || 'all' });
  }

  protected apply(): void {
    void this.modals.dismiss(this.form.getRawValue());
  }

  private choicesOf(statuses: Status[]) {
    return statuses.map(({ id, name }) => ({ value: id, text: this.texts.of(name) }));
  }
}
