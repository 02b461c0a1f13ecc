/*
 * Shows the form for writing a new task or changing a stored one, and turns what it holds into
 * what the server is sent. Editing joins the form to the task API: valuesOf brings a loaded task
 * into the fields, filled then locks or unlocks controls, and values is what gets saved. The
 * choices on offer are signals derived from the form's current value, so picking a project leads
 * to its milestones being fetched. The kind of owner, the owner and the milestone form a chain in
 * which a change higher up empties what hangs below it.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { filter, type Observable, of, pairwise, startWith, switchMap } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import { DateTimePipe } from '../core/formats/pipes';
import { type TextKey, Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import type { Milestone } from '../projects/milestone';
import { MilestoneApiService } from '../projects/milestone-api.service';
import { answerTo, offered, untilAnswered } from '../records/api/answers';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { toLineBreaks } from '../records/api/encoding';
import type { Choice, LookUp } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import {
  amount,
  customFieldsOf,
  id,
  required,
  text,
  tick,
  valuesIn,
} from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { RepetitionFields } from '../records/fields/repetition-fields';
import { SelectField } from '../records/fields/select-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { rowsOf } from '../records/api/record-api.service';
import { Requests } from '../records/api/requests';
import { repetitionChoices, storedRepetition } from '../records/editor/repetition';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { choicesOf } from '../records/pieces/statuses';
import type { RelatedRecord } from './task';
import { TaskApiService } from './task-api.service';
import { TASK } from './task-kind';
import { PRIORITY_MEDIUM, TASK_PRIORITIES } from './task-statuses';

/** What a task can belong to. A subscription can't be chosen, but brings itself along. */
const OWNERS: [value: string, label?: TextKey][] = [
  [''],
  ['project', 'project'],
  ['invoice', 'invoice'],
  ['customer', 'client'],
  ['estimate', 'estimate'],
  ['contracts', 'contract'],
  ['ticket', 'ticket'],
  ['expense', 'expense'],
  ['lead', 'lead'],
  ['proposal', 'proposal'],
];

/**
 * Each call makes a fresh control, so the lists don't share state, and a reset brings back an
 * empty array instead of null.
 */
const ids = () => new FormControl<Id[]>([], { nonNullable: true });

/** The fields in the order in which the server reads them. */
const taskForm = () =>
  new FormGroup({
    name: required(''),
    hourly_rate: amount(0),
    startdate: required(''),
    duedate: text(),
    priority: new FormControl<Id>(PRIORITY_MEDIUM, { nonNullable: true }),
    repeat_every: text(),
    repeat_every_custom: amount(''),
    repeat_type_custom: text('day'),
    // Locked while there is no end to the repetition, and then not sent.
    cycles: new FormControl<Id | null>({ value: 0, disabled: true }),
    rel_type: id(),
    rel_id: id(),
    description: text(),
    is_public: tick(),
    billable: tick(true),
    visible_to_client: tick(true),
    custom_fields: customFieldsOf('tasks'),
    milestone: id(),
    checklist_items: ids(),
    assignees: ids(),
    followers: ids(),
    tags: text(),
  });

/** Empties a field as soon as what it belongs to gives way to something else. */
function emptyWith(owner: FormControl<Id>, field: FormControl<Id>): void {
  // Compares each value with the one before it. The starting value is put in front so that the
  // very first change already has a partner. A former value that is empty doesn't count: going
  // from '' to 'project' leaves the field alone, which lets a form be filled from blank, while
  // going from 'project' to 'invoice' resets it.
  owner.valueChanges
    .pipe(
      startWith(owner.value),
      pairwise(),
      filter(([former, now]) => !!former && !sameId(former, now)),
    )
    .subscribe(() => field.reset());
}

/** Writes a task, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    DateField,
    Editor,
    ReactiveFormsModule,
    RepetitionFields,
    SelectField,
    TagsField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(TaskApiService);
  private readonly lookups = inject(CommonApiService);
  private readonly requests = inject(Requests);
  private readonly milestoneApi = inject(MilestoneApiService);
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);
  private readonly staffChoices = inject(StaffChoices);

  readonly id = input<Id>();
  /** The record that a new task is written on. */
  readonly about = input<RelatedRecord>();

  protected readonly form = taskForm();
  protected readonly editing = new Editing({
    kind: TASK,
    api: this.api,
    form: this.form,
    id: this.id,
    // Brings a stored task into the shapes that the controls hold: dates as they are displayed,
    // flags as booleans, null as an empty value. A milestone of 0 or '0' becomes '', so that it
    // counts as no milestone in the checks further down.
    valuesOf: (task) => ({
      name: task.name,
      hourly_rate: task.hourly_rate ?? 0,
      startdate: this.dates.transform(task.startdate),
      duedate: this.dates.transform(task.duedate),
      priority: Number(task.priority),
      ...storedRepetition(task),
      rel_type: task.rel_type ?? '',
      rel_id: task.rel_id ?? '',
      description: toLineBreaks(task.description),
      is_public: isOn(task.is_public),
      billable: isOn(task.billable),
      visible_to_client: isOn(task.visible_to_client),
      milestone: Number(task.milestone) ? task.milestone : '',
      tags: task.tags ?? '',
    }),
    // A stored number of cycles other than zero unlocks its field: '3' enables it, while '0'
    // leaves it locked as the form was built.
    filled: (task) => {
      const { cycles, checklist_items, assignees, followers } = this.form.controls;
      if (Number(task.cycles)) cycles.enable();
      // A stored task has them on its screen, and a save leaves alone what colleagues do there.
      for (const list of [checklist_items, assignees, followers]) list.disable();
    },
    // The value of a form group leaves out its disabled controls. That is how locked cycles, and
    // the three lists of a stored task, stay out of what is saved; getRawValue would bring them
    // back in.
    values: () => this.form.value,
  });

  /**
   * The form's values as a signal, which the computed choices below depend on.
   */
  protected readonly value = valuesIn(this.form);

  protected readonly priorities = choicesOf(TASK_PRIORITIES, this.texts);
  /**
   * Worked out again from the chosen repeat_every, so the choices follow what the form holds.
   */
  protected readonly repetitions = computed(() =>
    repetitionChoices(this.texts, this.value().repeat_every),
  );
  protected readonly units: Choice[] = [
    { value: 'day', text: this.texts.of('task_recurring_days') },
    { value: 'week', text: this.texts.of('task_recurring_weeks') },
    { value: 'month', text: this.texts.of('task_recurring_months') },
    { value: 'year', text: this.texts.of('task_recurring_years') },
  ];

  /**
   * The first entry has no label and gets a blank text, which is the choice of belonging to
   * nothing.
   */
  protected readonly owners = OWNERS.map(([value, label]) => ({
    value,
    text: label ? this.texts.of(label) : '',
  }));
  /** The record that the task came with. Another kind may have one of the same number. */
  protected readonly related = computed(() => {
    // The record handed in through about wins over the one stored with the task. For a stored task
    // the name within relational_values is preferred, and rel_name steps in where that is missing.
    const task = this.editing.record();
    const { rel_type, rel_id, rel_name } = this.about() ?? {
      ...task,
      rel_name: task?.relational_values?.name ?? task?.rel_name,
    };
    // Offers the record only while its own kind is selected. If the task came with invoice 12 and
    // the kind is switched to project, the list turns empty; otherwise the invoice's name would
    // stand for project 12.
    const isMeant = !!rel_type && rel_type === this.value().rel_type;
    return isMeant ? [{ value: rel_id, text: rel_name ?? '' }] : [];
  });

  /**
   * Narrows the whole form down to the project's id. A computed signal passes on only a changed
   * result, so typing in the description doesn't ask for the milestones again. Any other kind of
   * owner gives undefined.
   */
  private readonly project = computed(() => {
    const { rel_type, rel_id } = this.value();
    return rel_type === 'project' ? rel_id : undefined;
  });
  private readonly answered = untilAnswered<readonly Milestone[]>([]);
  /** Nothing while they are on their way. */
  private readonly ofProject = toSignal(
    toObservable(this.project).pipe(switchMap((project_id) => this.getMilestones(project_id))),
  );
  /**
   * Adds the chosen milestone where the answer lacks it: with milestone 7 and an answer holding 3
   * and 5, the choices are 3, 5 and '#7'. While the answer is awaited, ofProject is undefined and
   * no such entry is made, so the bare number doesn't flash up before the name arrives. An empty
   * array counts as an answer.
   */
  protected readonly milestones = computed(() => {
    const known = choicesFrom(this.ofProject() ?? [], 'id', 'name');
    const { milestone } = this.value();
    const isMissing = this.ofProject() && !known.some(({ value }) => sameId(value, milestone));
    // The stored one stays the task's own, though its name may not be had.
    return milestone && isMissing ? [...known, { value: milestone, text: `#${milestone}` }] : known;
  });

  /** People and templates are chosen for a new task; a stored one has them on its screen. */
  private readonly isNew = toObservable(this.id).pipe(filter((id) => !id));
  /**
   * The source emits only when there is no id, so opening a stored task doesn't ask for the staff
   * here. The templates below wait in the same way.
   */
  protected readonly staff = offered(this.isNew.pipe(switchMap(() => this.staffChoices.all())));
  protected readonly searchStaff = this.staffChoices.search;
  private readonly templates = offered(
    this.isNew.pipe(switchMap(() => this.api.getChecklistItemTemplate())),
  );
  protected readonly checklists = computed(() =>
    choicesFrom(this.templates(), 'id', 'description'),
  );

  /**
   * The two listeners are in place before the effect writes about into the form. They pass a
   * change down the chain: switching from a project to an invoice resets rel_id, and that reset is
   * itself a change which then resets the milestone.
   */
  constructor() {
    const { rel_type, rel_id, milestone } = this.form.controls;
    emptyWith(rel_type, rel_id);
    emptyWith(rel_id, milestone);
    // rel_type has to come before rel_id in this patch. Controls are patched in the order of the
    // keys, and a changed kind resets rel_id on the spot, so the reverse order could wipe out the
    // id just written.
    effect(() => {
      const about = this.about();
      if (about) this.form.patchValue({ rel_type: about.rel_type, rel_id: about.rel_id });
    });
    // Only a new task gets today as its start. For a stored one the empty object leaves the start
    // date as it was saved.
    fillDates(this.form, (today) => (this.id() ? {} : { startdate: today }));
  }

  /**
   * An arrow function, so that it keeps its this when handed over as a value. The kind is read at
   * each search and so follows the form. A missing answer is returned as it is, which keeps it
   * apart from an answer without matches, an empty list.
   */
  protected readonly getRelationData: LookUp = async (text) => {
    const request = this.lookups.get_relation_data(String(this.value().rel_type), '', text);
    const found = await answerTo(this.requests.ask(request));
    return found && choicesFrom(rowsOf(found), 'id', 'name');
  };

  /** The kinds are named as their texts are, but for one. */
  protected kindOf(rel_type: Id): TextKey {
    return rel_type === 'customer' ? 'client' : (rel_type as TextKey);
  }

  /**
   * Without a project the result is an empty list at once, with no request. With one, undefined
   * comes first and then the answer, so the milestones of the former project vanish as soon as
   * another is chosen. A single request asks for at most 1000 from the start of the list; no
   * further page is fetched.
   */
  private getMilestones(project_id: Id | undefined): Observable<readonly Milestone[] | undefined> {
    if (!project_id) return of([]);
    const query = { offset: 0, limit: 1000, filters: { project_id } };
    return this.milestoneApi.search(query).pipe(this.answered, startWith(undefined));
  }
}
