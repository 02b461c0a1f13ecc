import { ChangeDetectionStrategy, Component, effect, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AuthenticationService } from '../core/authentication.service';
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
  readonly saving = new Saving();
  readonly form = new FormGroup({ content: required('') });

  /** Rows of a list come without them, and whoever wrote meanwhile would write over what is there. */
  readonly hasArrived = () => this.project.record()?.settings !== undefined;

  constructor(readonly project: OpenedRecord<Project>) {
    effect(() => {
      const { staff_notes } = project.record() ?? {};
      if (this.form.pristine) this.form.setValue({ content: staff_notes ?? '' });
    });
  }

  async save(): Promise<void> {
    const value = this.form.getRawValue();
    if (!(await this.saving.run(this.api.saveNotes(this.project.id(), value)))) return;
    // What was written while the notes were on their way isn't saved yet.
    if (this.form.getRawValue().content === value.content) this.form.markAsPristine();
    await this.project.load();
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
