/*
 * Shows either the assignees or the followers of a task, and lets the user add or remove people.
 * The part input selects everything that differs: the texts, the list read from the record, who is
 * offered and which call is sent. Nothing is kept here; the people come from the opened record,
 * and changes are sent through it or through TaskParts. The staff to choose from is handed in by
 * the parent.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { type TextKey, TextPipe, Texts } from '../core/texts';
import { type Id, sameId } from '../core/values';
import type { Choice } from '../records/fields/choice';
import { pick } from '../records/fields/pick';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { SwipeRow } from '../records/list/swipe-row';
import type { Task, TaskPerson } from './task';
import { TaskApiService } from './task-api.service';
import { TaskParts } from './task-parts';

/**
 * These words are also the names of the fields on the task, since people reads the record by them.
 * Renaming one means renaming the field.
 */
type Part = 'assignees' | 'followers';

const TEXTS: Record<Part, { heading: TextKey; add: TextKey; delete: TextKey }> = {
  assignees: { heading: 'task_single_assignees', add: 'add_assignees', delete: '_delete' },
  followers: {
    heading: 'task_single_followers',
    add: 'task_single_followers_select_title',
    delete: 'Delete',
  },
};

/** Who works on a task, or who follows it. */
@Component({
  selector: 'app-task-people',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SwipeRow, TextPipe],
  host: { class: 'card' },
  template: `
    <div class="head">
      <h2 class="heading">{{ texts().heading | text }}</h2>
      @if (!task().isLoading()) {
        <button type="button" class="add" (click)="add()">{{ '_add' | text }}</button>
      }
    </div>
    @for (person of people(); track person.id) {
      <app-swipe-row
        #row
        class="flat"
        [isStill]="true"
        [canDelete]="session.hasPermission('tasks', 'delete')"
        [startLabel]="texts().delete"
        (delete)="remove(person)"
      >
        <img class="row-photo" [src]="person.profile_url" alt="" loading="lazy" />
        <div class="words">
          <h3 class="row-title">{{ person.full_name }}</h3>
          <p class="row-line" dir="ltr">{{ person.staff?.email }}</p>
        </div>
        <!-- Only uncovers the button, which others reach without it. -->
        <button
          type="button"
          class="uncover"
          tabindex="-1"
          aria-hidden="true"
          (click)="$event.stopPropagation(); row.pull(1)"
        >
          {{ '_delete' | text }}
        </button>
      </app-swipe-row>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    .head {
      min-height: 44px;
      padding: 4px var(--gap-4);
    }
    img {
      width: 40px;
      height: 40px;
    }
    button {
      min-width: 44px;
      min-height: 44px;
      padding: 0;
      border: 0;
      background: none;
      font: inherit;
      font-weight: 600;
      text-align: end;
    }
    .add {
      color: var(--c-primary);
    }
    .uncover {
      color: var(--c-danger-ink);
      font-size: 0.8125rem;
    }
  `,
})
export class TaskPeople {
  private readonly api = inject(TaskApiService);
  private readonly overlays = inject(Overlays);
  private readonly parts = inject(TaskParts);
  private readonly staffChoices = inject(StaffChoices);
  private readonly words = inject(Texts);
  protected readonly session = inject(AuthenticationService);

  readonly task = input.required<OpenedRecord<Task>>();
  readonly part = input.required<Part>();
  readonly staff = input.required<readonly Choice[]>();

  protected readonly texts = computed(() => TEXTS[this.part()]);
  /**
   * An unloaded record and a missing list both give an empty array.
   */
  protected readonly people = computed<readonly TaskPerson[]>(
    () => this.task().record()?.[this.part()] || [],
  );

  /** Who isn't there yet. The members of a task's project aren't offered as assignees either. */
  private readonly offer = computed<readonly Choice[]>(() => {
    // Leaves out the people already there. With staff 1 to 5, assignee 2 and project member 4, the
    // assignees to choose from are 1, 3 and 5. For followers only the present followers are left
    // out, so member 4 is still offered. A record that isn't loaded excludes nobody.
    const task = this.task().record();
    const members = (task?.project_members || []).map(({ staff_id }) => staff_id);
    const taken =
      this.part() === 'assignees'
        ? [...(task?.assignees_ids || []), ...members]
        : task?.followers_ids || [];
    // Ids are compared through sameId and not with includes, which would demand the same type on
    // both sides and treat 4 and '4' as different people.
    return this.staff().filter(({ value }) => !taken.some((id) => sameId(id, value)));
  });

  protected async add(): Promise<void> {
    // The choices are handed over as the signal itself, not as its value at this moment. The
    // look-up is the general staff search and doesn't pass through the filter above.
    const person = await pick(this.overlays, {
      title: this.words.of(this.texts().add),
      choices: this.offer,
      lookUp: this.staffChoices.search,
    });
    // Closing without a choice ends here, before any request is made.
    if (!person) return;
    const { id } = this.task();
    // The value picked is the id of a staff member, which is what both calls for adding expect
    // after the task's id.
    const request =
      this.part() === 'assignees'
        ? this.api.addAssignee(id(), person as Id)
        : this.api.addFollower(id(), person as Id);
    await this.task().act(request, true);
  }

  /**
   * The id is that of the row in the list, the assignment for an assignee, and not the staff id
   * that add sends. The order of arguments is turned round as well: here the task comes second.
   */
  protected remove({ id }: TaskPerson): void {
    const task = this.task();
    const request =
      this.part() === 'assignees'
        ? this.api.deleteAssignee(id, task.id())
        : this.api.deleteFollower(id, task.id());
    // Hands over to TaskParts, which asks for confirmation before it takes up the request, and
    // doesn't wait for the result.
    void this.parts.delete(task, request);
  }
}
