import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
  type WritableSignal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { tap } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { SettingsHelper } from '../core/settings-helper';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { toLineBreaks } from '../records/api/encoding';
import type { Choice } from '../records/fields/choice';
import { endsWord } from '../records/fields/end-field';
import { pick } from '../records/fields/pick';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { isAccepted, tryAgain } from '../records/api/requests';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { type EndAction, SwipeRow } from '../records/list/swipe-row';
import type { ChecklistItem, Task } from './task';
import { TaskApiService } from './task-api.service';
import { TaskParts } from './task-parts';

/** The CRM's first version that knows who has to do an item. */
const ASSIGNS_ITEMS = 291;

/** Texts that could not be sent, by the ids of their items. */
export type UnsentTexts = WritableSignal<ReadonlyMap<string, string>>;

/** One thing to do for a task: ticked with a tap, and written where it stands. */
@Component({
  selector: 'app-checklist-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, SwipeRow, TextPipe],
  templateUrl: './checklist-item.html',
  styleUrl: './checklist-item.css',
})
export class ChecklistItemRow {
  private readonly api = inject(TaskApiService);
  private readonly overlays = inject(Overlays);
  private readonly parts = inject(TaskParts);
  private readonly session = inject(AuthenticationService);
  private readonly settings = inject(SettingsHelper);
  private readonly staffChoices = inject(StaffChoices);
  private readonly texts = inject(Texts);

  readonly item = input.required<ChecklistItem>();
  readonly task = input.required<OpenedRecord<Task>>();
  readonly staff = input.required<readonly Choice[]>();
  /** They outlive the tab, and go out when somebody leaves them again. */
  readonly unsent = input.required<UnsentTexts>();

  /** Follows the finger at once, and what is stored when the server has spoken. */
  private readonly wanted = signal<boolean | undefined>(undefined);
  protected readonly isTicked = computed(
    () => this.wanted() ?? !!this.item().finished_from_fullname,
  );

  /** What somebody writes: theirs until the server has taken or refused it, whatever arrives meanwhile. */
  protected readonly written = signal<string | undefined>(undefined);
  private readonly lost = computed(() => this.unsent()().get(String(this.item().id)));
  protected readonly shown = computed(
    () => this.written() ?? this.lost() ?? toLineBreaks(this.item().description),
  );
  protected readonly isLost = computed(
    () => this.written() === undefined && this.lost() !== undefined,
  );
  private isWriting = false;
  private reading?: Promise<unknown>;

  protected readonly mayDelete = () => this.session.hasPermission('tasks', 'delete');
  protected readonly actions = computed<readonly EndAction[]>(() => {
    if (!this.mayDelete()) return [];
    const assign: EndAction = {
      label: 'assign',
      more: 'staff',
      icon: 'add-person',
      choose: () => this.addAssignStaff(),
    };
    const keep: EndAction = {
      label: 'add_to',
      more: 'template',
      icon: 'add-lines',
      choose: () => this.addTemplateChecklist(),
    };
    return [
      ...(this.settings.reaches(ASSIGNS_ITEMS) ? [assign] : []),
      ...(isOn(this.item().can_be_template) ? [keep] : []),
    ];
  });

  protected async updateItemCheckbox(): Promise<void> {
    const isTicked = !this.isTicked();
    this.wanted.set(isTicked);
    const request = this.api.updateItemCheckbox(this.item().id, isTicked);
    await this.task().actBeside(request);
    if (this.wanted() === isTicked) this.wanted.set(undefined);
  }

  protected begin(): void {
    this.isWriting = true;
    this.written.update((text) => text ?? this.lost());
    this.reading = tryAgain(() => this.task().read());
  }

  protected write(text: string): void {
    this.isWriting = true;
    this.written.set(text);
  }

  protected finish(event: Event, text: HTMLTextAreaElement): void {
    if (endsWord(event)) return;
    event.preventDefault();
    text.blur();
  }

  protected async updateChecklist(): Promise<void> {
    if (!this.isWriting) return;
    this.isWriting = false;
    const { id } = this.item();
    const text = this.written() ?? (await this.latest(id));
    if (text === undefined) return;
    const request = this.api.updateChecklist(this.task().id(), id, text).pipe(
      tap({
        next: (answer) => {
          if (isAccepted(answer)) this.store(id, text);
          this.keep(id, undefined);
          if (!this.isWriting) this.written.set(undefined);
        },
        error: () => {
          if (this.isWriting) return;
          const isChanged = text !== toLineBreaks(this.item().description);
          this.keep(id, isChanged ? text : undefined);
          this.written.set(undefined);
        },
      }),
    );
    await this.task().actBeside(request);
  }

  protected deleteChecklist(): void {
    const task = this.task();
    void this.parts.delete(task, this.api.deleteChecklist(this.item().id, task.id()));
  }

  /**
   * What was written last isn't sent by leaving the field when the whole screen goes, nor is there another chance then
   * for what could not be sent.
   */
  ngOnDestroy(): void {
    const isThere = (this.task().record()?.checklist_items || []).includes(this.item());
    if (isThere && this.isLost()) this.write(this.shown());
    void this.updateChecklist();
  }

  /**
   * What a colleague may have made of the text meanwhile: whoever has only looked in doesn't put the old one back.
   * Nothing when the item has gone, or is being written again.
   */
  private async latest(id: Id): Promise<string | undefined> {
    await this.reading;
    const items = this.task().record()?.checklist_items || [];
    const item = items.find((other) => sameId(other.id, id));
    return item && !this.isWriting ? toLineBreaks(item.description) : undefined;
  }

  private async addAssignStaff(): Promise<void> {
    const person = await pick(this.overlays, {
      title: this.texts.of('add_assign_staff'),
      choices: this.staff,
      lookUp: this.staffChoices.search,
    });
    if (!person) return;
    const task = this.task();
    await task.act(this.api.assignChecklist(task.id(), this.item().id, person as Id), true);
  }

  private async addTemplateChecklist(): Promise<void> {
    const { description } = this.item();
    await this.task().act(this.api.addChecklistItemTemplate(description ?? ''));
  }

  private keep(id: Id, text: string | undefined): void {
    this.unsent().update((texts) => {
      const others = [...texts].filter(([key]) => !sameId(key, id));
      return new Map(text === undefined ? others : [...others, [String(id), text]]);
    });
  }

  private store(id: Id, description: string): void {
    this.task().record.update(
      (task) =>
        task && {
          ...task,
          checklist_items: (task.checklist_items || []).map((item) =>
            sameId(item.id, id) ? { ...item, description } : item,
          ),
        },
    );
  }
}
