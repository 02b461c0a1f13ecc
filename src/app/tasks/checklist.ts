/*
 * Shows a task's checklist: a bar for the share that is done, the items, and two buttons that add
 * an item, empty or from a template. Items, progress and templates are computed from the opened
 * record, so no copy of the list is kept here. Adding goes through `task.act`; ticking, writing
 * and deleting are left to the rows.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe, Texts } from '../core/texts';
import { isOn } from '../core/values';
import type { Choice } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import { pick } from '../records/fields/pick';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { ChecklistItemRow, type UnsentTexts } from './checklist-item';
import type { ChecklistItem, Task } from './task';
import { TaskApiService } from './task-api.service';

/** How much of a checklist is done, in percent. */
export function progressOf(items: readonly ChecklistItem[]): number {
  const done = items.filter(({ finished }) => isOn(finished)).length;
  // With nothing done, `done` is 0 and is returned as it is, which also avoids 0 / 0 for an empty
  // list. Two of three give 66.67, so 67. Rounding can reach the end early: 199 of 200 give 99.5,
  // so 100.
  return done && Math.round((100 * done) / items.length);
}

/**
 * Rows are tracked by item id: storing a text replaces the item with a new object, and the same
 * row has to stay, with whatever is being typed in it. The bar's minimum width leaves room for the
 * number when little is done.
 */
@Component({
  selector: 'app-checklist',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChecklistItemRow, IonIcon, TextPipe],
  template: `
    <h2 class="heading">{{ 'add_checklist_item' | text }}</h2>
    <div
      class="track"
      role="progressbar"
      [attr.aria-valuenow]="progress()"
      [attr.aria-label]="'add_checklist_item' | text"
    >
      <div [class.begun]="progress()" [style.width.%]="progress()">{{ progress() }}%</div>
    </div>
    @for (item of items(); track item.id) {
      <app-checklist-item [item]="item" [task]="task()" [staff]="staff()" [unsent]="unsent()" />
    }
    <button type="button" (click)="addChecklist()">
      <ion-icon name="add-circle" aria-hidden="true" /> {{ '_add_checklist_item' | text }}
    </button>
    <button type="button" (click)="addTemplate()">
      <ion-icon name="add-circle" aria-hidden="true" /> {{ 'add_checklist_template' | text }}
    </button>
  `,
  styles: `
    .track {
      width: 96%;
      margin: var(--gap-3) 0;
      border-radius: 10px;
      background: #f3f3f3;
      color: #000;
    }
    .track div {
      box-sizing: border-box;
      min-width: 15%;
      border-radius: 10px;
      font-size: 0.75rem;
      line-height: 1.25rem;
      text-align: center;
      white-space: nowrap;
      transition: width 300ms;
    }
    .begun {
      background: var(--accent-deep);
      color: #fff;
    }
    /* What lies behind the rows reaches to the edges of the screen. */
    app-checklist-item {
      display: block;
      margin-inline: calc(-1 * var(--gap-4));
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--gap-3);
      width: 100%;
      min-height: 52px;
      padding: 0 var(--gap-3);
      border: 0;
      background: none;
      color: var(--c-primary);
      font: inherit;
      font-weight: 600;
      text-align: start;
    }
    button + button {
      border-top: 1px solid var(--line);
    }
    ion-icon {
      font-size: 22px;
    }
  `,
})
export class Checklist {
  private readonly api = inject(TaskApiService);
  private readonly overlays = inject(Overlays);
  private readonly texts = inject(Texts);

  readonly task = input.required<OpenedRecord<Task>>();
  readonly staff = input.required<readonly Choice[]>();
  /**
   * The signal itself is handed down, not its map, so that the rows can write to it. The map is
   * shared by the rows, which tell their texts apart by item id.
   */
  readonly unsent = input.required<UnsentTexts>();

  /**
   * Falls back to an empty list while there is no record or no items; the progress is then 0.
   */
  protected readonly items = computed(() => this.task().record()?.checklist_items || []);
  protected readonly progress = computed(() => progressOf(this.items()));

  /**
   * A template's text is both value and name here, so what is picked can go straight into a new
   * item and no template id is needed.
   */
  private readonly templates = computed(() =>
    choicesFrom(this.task().record()?.checklistTemplates || [], 'description', 'description'),
  );

  /** Without a text, the new item waits for one to be written. */
  protected async addChecklist(description = ''): Promise<void> {
    const task = this.task();
    await task.act(this.api.addChecklist(task.id(), description), true);
  }

  protected async addTemplate(): Promise<void> {
    const description = await pick(this.overlays, {
      title: this.texts.of('_checklist_templates'),
      choices: this.templates,
    });
    // Without this check, a pick that brings no text would add an empty item.
    if (description) await this.addChecklist(description as string);
  }
}
