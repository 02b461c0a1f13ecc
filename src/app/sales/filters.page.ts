/*
 * Lets somebody choose statuses and sales agents in a sheet and hands the choice to whoever opened
 * it. The filters in force fill the form when the sheet starts, and nothing outside changes while
 * it is edited. Applying closes the modal with the merged filters as its data; clearing only
 * resets the form, so it takes effect once it is applied.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { catchError, of } from 'rxjs';
import { Texts } from '../core/texts';
import { ChipsField } from '../records/fields/chips-field';
import { ChoiceField } from '../records/fields/choice-field';
import { FilterSheet } from '../records/filter-sheet';
import { StaffChoices } from '../records/staff-choices.service';
import type { Status } from '../records/statuses';
import { type DocumentFilters, NO_FILTERS } from './document-filters';

/** The filters of any list of documents: their statuses, and who sold them. */
@Component({
  selector: 'app-filters',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChipsField, ChoiceField, FilterSheet, ReactiveFormsModule],
  template: `
    <app-filter-sheet (cleared)="form.reset({ status: [] })" (applied)="apply()">
      <form class="editor" [formGroup]="form">
        <app-chips-field name="status" label="status" [choices]="choices()" />
        <app-choice-field
          name="sale_agent"
          label="sale_agent_string"
          foot="clear_and_apply"
          [choices]="staff()"
          [isMultiple]="true"
        />
      </form>
    </app-filter-sheet>
  `,
})
export class FiltersPage {
  private readonly modals = inject(ModalController);
  private readonly texts = inject(Texts);

  readonly statuses = input.required<Status[]>();
  readonly appliedFilters = input<Partial<DocumentFilters>>();

  protected readonly form = new FormGroup({
    sale_agent: new FormControl<DocumentFilters['sale_agent']>(null),
    status: new FormControl<DocumentFilters['status']>(''),
  });
  protected readonly choices = computed(() =>
    this.statuses().map(({ id, name }) => ({ value: id, text: this.texts.of(name) })),
  );
  /**
   * A signal made from a failed observable throws when it is read. The empty list put in place of
   * the error keeps the sheet working, with the statuses still to choose from.
   */
  protected readonly staff = toSignal(
    inject(StaffChoices)
      .all()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );

  ngOnInit(): void {
    // Inputs can't be read before this hook. The applied filters come last, so they win over the
    // defaults, and patchValue passes over those without a control here.
    this.form.patchValue({ ...NO_FILTERS, ...this.appliedFilters() });
  }

  /** What else narrows the list, such as a project, stays in force. */
  protected apply(): void {
    // The form's values come last and replace the old ones of the same name.
    void this.modals.dismiss({ ...this.appliedFilters(), ...this.form.getRawValue() });
  }
}
