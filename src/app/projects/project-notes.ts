/*
 * Keeps one project's private notes in a form and saves them without silently writing over what a
 * colleague wrote meanwhile. The record flows into the form as long as the form is pristine; once
 * somebody types, the form stands apart and `known` remembers the server's text that the writing
 * began from. A save first asks for the recent project, compares its notes with `known`, and only
 * then sends. The component below draws the form from a ProjectNotes that it is given, so the text
 * lives as long as that object, not as long as the component.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { defer, EMPTY, type Observable, of, switchMap } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { Texts } from '../core/texts';
import type { ApiResult } from '../records/api/record-api.service';
import { required } from '../records/fields/controls';
import { RichTextField } from '../records/fields/rich-text-field';
import type { OpenedRecord } from '../records/view/opened-record';
import { SaveButton } from '../records/editor/save-button';
import { Saving } from '../records/editor/saving';
import type { Project } from './project';
import { ProjectApiService } from './project-api.service';

/** What the staff notes on a project. A text that somebody is writing outlives other tabs and reloads. */
export class ProjectNotes {
  private readonly api = inject(ProjectApiService);
  private readonly texts = inject(Texts);
  readonly saving = new Saving();
  readonly form = new FormGroup({ content: required('') });
  private readonly changes = toSignal(this.form.events);
  /**
   * `dirty` is a plain property that signals can't follow. Reading `changes()` makes this run
   * again after each event of the form.
   */
  readonly isUnsaved = computed(() => {
    this.changes();
    return this.form.dirty;
  });

  /** Rows of a list come without them, and whoever wrote meanwhile would write over what is there. */
  readonly hasArrived = () => this.project.record()?.settings !== undefined;

  /** The notes that somebody began to write over. */
  private known = '';

  constructor(readonly project: OpenedRecord<Project>) {
    effect(() => {
      const content = project.record()?.staff_notes ?? '';
      // A form in use is left alone, and `known` with it, so that a later save can still tell that
      // the server's text has moved on.
      if (!this.form.pristine) return;
      this.known = content;
      this.form.setValue({ content });
    });
  }

  async save(): Promise<void> {
    const value = this.form.getRawValue();
    const request = this.api.saveNotes(this.project.id(), value);
    // `defer` asks for the project when the saving starts, not before. Without a project nothing
    // is sent, and a refusal takes the place of the request.
    const saving = defer(() => this.project.recent()).pipe(
      switchMap((project) => (project ? (this.refusalBy(project) ?? request) : EMPTY)),
    );
    if (!(await this.saving.run(saving))) return;
    // What was written while the notes were on their way isn't saved yet.
    if (this.form.getRawValue().content === value.content) this.form.markAsPristine();
    // This follows `markAsPristine`, since the effect lets the fresh record into the form only
    // when that is pristine.
    const isRead = await this.project.showSaved();
    // If somebody typed on during the save, the effect skips the record, so `known` has to move
    // here. Otherwise the next save would be refused because of one's own text.
    this.known = (isRead ? this.project.record()?.staff_notes : value.content) ?? '';
  }

  /** What a colleague has written there meanwhile isn't replaced unasked. */
  private refusalBy({ staff_notes }: Project): Observable<ApiResult> | undefined {
    const now = staff_notes ?? '';
    if (now === this.known) return undefined;
    // One refusal is enough: with `known` 'A' and 'B' on the server, the first save is refused and
    // `known` becomes 'B', so a second save goes through unless the text has changed again.
    this.known = now;
    return of({ status: false, message: this.texts.of('changed_meanwhile') });
  }
}

@Component({
  selector: 'app-project-notes',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, RichTextField, SaveButton],
  template: `
    @let notes = this.notes();
    @if (notes.hasArrived()) {
      <form [formGroup]="notes.form" (ngSubmit)="notes.save()">
        <app-rich-text-field
          [record]="notes.project.id()"
          name="content"
          label="project_note_private"
        />
        @if (session.hasPermission('notes', 'create')) {
          <app-save-button label="save_notes" [form]="notes.form" [saving]="notes.saving" />
        }
      </form>
    }
  `,
  styles: `
    form {
      display: flex;
      flex-direction: column;
      gap: var(--gap-3);
    }
  `,
})
export class ProjectNotesForm {
  protected readonly session = inject(AuthenticationService);
  readonly notes = input.required<ProjectNotes>();
}
