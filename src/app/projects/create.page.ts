/*
 * Holds the form for a new project or for changes to an old one. Editing sits in the middle: it is
 * given the calls to the API, the form, the way from a stored project to form values (valuesOf)
 * and the way back (values). What is sent depends on which controls are enabled, so switching one
 * off is also a decision about the request. A client or an estimate given as input sets the
 * customer beforehand, and the ticked lines of the estimate go along when the project is stored.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonRange } from '@ionic/angular/ion-range';
import { merge } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { SettingsHelper } from '../core/settings-helper';
import { type TextKey, TextPipe, Texts } from '../core/texts';
import { type Flag, type Id, isOn, sameId } from '../core/values';
import type { Customer } from '../customers/customer';
import { CustomerApiService } from '../customers/customer-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import type { Choice } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { amount, customFieldsOf, required, text, tick, valuesIn } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { RichTextField } from '../records/fields/rich-text-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordChoices } from '../records/fields/record-choices';
import { choicesOf } from '../records/pieces/statuses';
import type { Tab } from '../records/pieces/tab-strip';
import { StaffApiService } from '../staffs/staff-api.service';
import { BILLING_TYPES, FIXED_RATE, PROJECT_HOURS } from './billing';
import { customerOf, type Project } from './project';
import { ProjectApiService, type ProjectForm } from './project-api.service';
import { PROJECT } from './project-kind';
import { PORTAL_FLAGS, type PortalFlag, TASK_RIGHTS } from './project-settings';
import { ProjectStatuses, STATUS_IN_PROGRESS } from './project-statuses';
import { PROJECT_TABS } from './project-tabs';

/** An estimate that becomes a project, and its lines tasks of that. */
export interface EstimateStart {
  /**
   * Sent as estimate_id together with the form, so that the server can tie the new project to the
   * estimate.
   */
  id: Id;
  clientid: Id;
  client?: { company?: string } | null;
  /**
   * May be missing, which gives a form without lines. The ids come back in chosenLines; the
   * descriptions are only shown.
   */
  items?: { id: Id; description: string }[];
}

/** A box that keeps the server's number until somebody taps it. */
const flag = (isOn: 0 | 1) => new FormControl<boolean | number>(isOn, { nonNullable: true });

/**
 * One control for each entry of PORTAL_FLAGS, starting with that entry's own default. The cast is
 * needed because Object.fromEntries forgets the names of the keys.
 */
const flagControls = () =>
  Object.fromEntries(PORTAL_FLAGS.map(({ name, isOn }) => [name, flag(isOn)])) as Record<
    PortalFlag,
    ReturnType<typeof flag>
  >;

/** The fields in the order in which they are sent. */
const projectForm = () =>
  new FormGroup({
    name: required(''),
    clientid: required<Id>(''),
    progress_from_tasks: flag(1),
    progress: new FormControl<Id>({ value: 0, disabled: true }, { nonNullable: true }),
    status: new FormControl<Id>(STATUS_IN_PROGRESS, { nonNullable: true }),
    billing_type: required<Id>(''),
    project_cost: amount(''),
    project_rate_per_hour: amount(''),
    estimated_hours: amount(''),
    project_members: new FormControl<Id[]>([], { nonNullable: true }),
    start_date: required(''),
    deadline: text(),
    description: text(),
    custom_fields: customFieldsOf('projects'),
    send_created_email: flag(0),
    settings: new FormGroup({
      available_features: new FormControl<string[]>(
        PROJECT_TABS.map(({ value }) => value),
        { nonNullable: true },
      ),
      ...flagControls(),
    }),
    /** Projects from before there was a choice may have none. */
    contact_notification: new FormControl<Id | null>('1'),
  });

/**
 * Beyond greying out a field, this decides whether it is validated and whether it appears in
 * form.value, which is what gets sent.
 */
const setEnabled = (control: AbstractControl, isEnabled: boolean) => {
  if (isEnabled) control.enable();
  else control.disable();
};

/** Writes a project, or changes one. An estimate may give it its customer and its tasks. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    DateField,
    Editor,
    IonRange,
    ReactiveFormsModule,
    RichTextField,
    SelectField,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create.page.html',
  styles: `
    .slider {
      padding-inline-end: 12px;
    }
    ion-range {
      --height: 1.75rem;
      --bar-height: 8px;
      --bar-border-radius: 4px;
      --bar-background: var(--line);
      --knob-background: var(--c-primary);
      --knob-size: 1.25rem;
      min-height: 0;
      padding: 0 10px;
    }
    .line {
      padding: var(--gap-1) var(--gap-3) var(--gap-3);
    }
  `,
})
export class CreatePage {
  private readonly api = inject(ProjectApiService);
  private readonly dates = inject(DateTimePipe);
  private readonly settings = inject(SettingsHelper);
  private readonly texts = inject(Texts);
  /**
   * Read once, when the page is made. It may be missing, so later uses need the question mark.
   */
  private readonly me = inject(AuthenticationService).auth?.data;

  /**
   * Without an id the page writes a new project; with one it changes that project.
   */
  readonly id = input<Id>();
  /** The customer of a new project, where it is known beforehand. */
  readonly client = input<Pick<Customer, 'userid' | 'company'>>();
  readonly estimate = input<EstimateStart>();

  /**
   * Has to stand before value and editing, which are handed this.form while the fields are set up
   * from top to bottom.
   */
  protected readonly form = projectForm();
  protected readonly value = valuesIn(this.form);

  protected readonly editing = new Editing<Project, ProjectForm>({
    kind: PROJECT,
    api: {
      get: (id) => this.api.get(id),
      // The lines are read at the moment of storing, so the latest ticks and assignees count. An
      // update sends no lines.
      store: (value) => this.api.store(value, this.chosenLines()),
      update: (id, value) => this.api.update(id, value),
    },
    form: this.form,
    id: this.id,
    valuesOf: (project) => this.valuesOf(project),
    // What is switched off in the form isn't sent.
    values: () => ({
      ...this.form.value,
      ...(this.estimate() && { estimate_id: this.estimate()!.id }),
    }),
  });

  protected readonly customers = new RecordChoices(inject(CustomerApiService), {
    value: 'userid',
    text: 'company',
    filters: { active: '1' },
    // Names the customer already set in the form. The order matches ngOnInit: a given client wins
    // over the estimate, and the loaded project counts when neither is there. With another order
    // the field could show a different name from the id it holds.
    stored: () => {
      const [client, estimate] = [this.client(), this.estimate()];
      if (client) return [{ value: client.userid, text: client.company }];
      if (estimate) return [{ value: estimate.clientid, text: estimate.client?.company ?? '' }];
      return customerOf(this.editing.record());
    },
  });
  protected readonly staff = new RecordChoices(inject(StaffApiService), {
    value: 'staffid',
    text: 'full_name',
    // The members of the loaded project, so that their ids in the form have names to show. Before
    // a record is there the list is empty.
    stored: () => choicesFrom(this.editing.record()?.project_members ?? [], 'staffid', 'full_name'),
  });

  /** The lines of the estimate, each with a box and somebody to do it. */
  protected readonly lines = computed(() =>
    (this.estimate()?.items ?? []).map(({ id, description }) => ({
      id,
      description,
      form: new FormGroup({
        checked: tick(true),
        assign: new FormControl<Id>(this.me?.staffid ?? '', { nonNullable: true }),
      }),
    })),
  );

  protected readonly tabs: Tab[] = [
    { value: 'details', label: 'project_details' },
    { value: 'settings', label: 'project_settings' },
  ];
  protected readonly selectedTab = signal('details');
  protected readonly statuses = choicesOf(ProjectStatuses.get_statuses(), this.texts);
  /**
   * The empty choice comes first and matches the control's starting value, so a new project has no
   * billing type until somebody picks one.
   */
  protected readonly billingTypes: Choice[] = [
    { value: '', text: '' },
    ...choicesOf(BILLING_TYPES, this.texts),
  ];
  /**
   * Follows the form through the value signal, so it changes as soon as another billing type is
   * picked.
   */
  protected readonly isFixed = computed(() => sameId(this.value().billing_type, FIXED_RATE));
  protected readonly isByHours = computed(() => sameId(this.value().billing_type, PROJECT_HOURS));
  protected readonly flags = PORTAL_FLAGS;
  /**
   * The server counts from 1, so the first name gets "1" and the third "3". The control's default
   * "1" is therefore the first choice. Reordering NOTIFICATIONS would change what the numbers
   * mean. That list stands below the class, which works because it is read only when a page is
   * made.
   */
  protected readonly notifications: Choice[] = NOTIFICATIONS.map((name, index) => ({
    value: String(index + 1),
    text: this.texts.of(name),
  }));
  /** The CRM sends mails of projects to chosen contacts since this version. */
  protected readonly hasNotification = () => this.settings.reaches(291);
  /** A customer without the overview would find no project. */
  protected readonly visibleTabs = computed(() =>
    PROJECT_TABS.filter(
      ({ value }) => value !== 'project_proposals' || !this.settings.isBelow(294),
    ).map(({ value, label }) => ({
      value,
      text: this.texts.of(label),
      isFixed: value === 'project_overview',
    })),
  );

  constructor() {
    const { progress_from_tasks, settings, contact_notification } = this.form.controls;
    // Says nothing until one of the two boxes changes. Up to then progress fits its box anyway:
    // projectForm makes it disabled while progress_from_tasks starts at 1.
    merge(progress_from_tasks.valueChanges, settings.controls.view_tasks.valueChanges)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.followBoxes());
    // An effect, because the CRM's version may become known only after the page is made. Below the
    // needed version the field is disabled and isn't sent.
    effect(() => setEnabled(contact_notification, this.hasNotification()));
    // A project with an id gets no date here, since its own comes from valuesOf and must not be
    // replaced by today.
    fillDates(this.form, (today) => (this.id() ? {} : { start_date: today }));
  }

  ngOnInit(): void {
    // A given client comes before the customer of the estimate. An empty or zero id is passed
    // over, which leaves the field empty for somebody to choose.
    const clientid = this.client()?.userid ?? this.estimate()?.clientid;
    if (clientid) this.form.patchValue({ clientid });
  }

  /**
   * Brings the dependent fields in line with the two boxes. While progress is counted from the
   * tasks it can't be set by hand, and rights on tasks mean nothing to a customer who doesn't see
   * them.
   */
  private followBoxes(): void {
    const { progress_from_tasks, progress, settings } = this.form.controls;
    // Works for both kinds of value a box may hold, 0 or 1 from the server and true or false after
    // a tap. A text "0" would count as ticked, which is why valuesOf turns flags into numbers.
    setEnabled(progress, !progress_from_tasks.value);
    const seesTasks = !!settings.controls.view_tasks.value;
    // TASK_RIGHTS must not contain view_tasks: enabling a control reports a change, and a change
    // of view_tasks calls this method again.
    for (const right of TASK_RIGHTS) setEnabled(settings.controls[right], seesTasks);
  }

  /**
   * Of three lines with the second unticked, the first and third remain, each as its id and the
   * assignee's. Without an estimate the result is an empty list.
   */
  private chosenLines() {
    return this.lines()
      .filter(({ form }) => form.getRawValue().checked)
      .map(({ id, form }) => ({ id, assign: form.getRawValue().assign }));
  }

  /**
   * Turns a stored project into what the controls expect. The project is spread first, so the
   * fields named after it replace the stored ones, while others such as billing_type or name pass
   * through unchanged.
   */
  private valuesOf(project: Project) {
    const settings = project.settings ?? {};
    // The date fields get the text that DateTimePipe makes of a stored date, not the stored date
    // itself.
    const dateOf = (stored?: string | null) => this.dates.transform(stored);
    // The server keeps the features as an object of slugs and flags, the form as a list of slugs.
    // With { project_overview: 1, project_tasks: 0 } the list is ['project_overview']. Missing
    // features give an empty list.
    const features = Object.entries(settings.available_features ?? {});
    // Zero and missing values need care here: a clientid of "0" means no customer and becomes an
    // empty text, a missing progress becomes 0 and missing members an empty list. A status "2"
    // becomes the number 2, like the form's default.
    return {
      ...project,
      clientid: Number(project.clientid) ? project.clientid : '',
      progress: Number(project.progress) || 0,
      progress_from_tasks: Number(isOn(project.progress_from_tasks)),
      status: Number(project.status),
      project_members: (project.project_members ?? []).map(({ staffid }) => staffid),
      start_date: dateOf(project.start_date),
      deadline: dateOf(project.deadline),
      description: project.description ?? '',
      send_created_email: Number(isOn(project.send_created_email)),
      contact_notification: project.contact_notification,
      settings: {
        available_features: features.filter(([, flag]) => isOn(flag)).map(([slug]) => slug),
        ...Object.fromEntries(
          PORTAL_FLAGS.map(({ name }) => [name, Number(isOn(settings[name] as Flag))]),
        ),
      },
    };
  }
}

/** Who hears of a project, in the order of the server's numbers. */
const NOTIFICATIONS = [
  'project_send_all_contacts_with_notifications_enabled',
  'project_send_specific_contacts_with_notification',
  'project_do_not_send_contacts_notifications',
] as const satisfies TextKey[];
