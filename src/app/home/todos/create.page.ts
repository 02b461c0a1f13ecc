/*
 * Lets a staff member write a new to-do or change an old one in a sheet with a single text area.
 * Whether a to-do was handed in decides the sheet's isNew flag, the request that is sent and the
 * event name that goes with it. The form is filled once, at the start, so a to-do that is put in
 * later does not reach the text area.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { toLineBreaks } from '../../records/api/encoding';
import { required } from '../../records/fields/controls';
import { TextField } from '../../records/fields/text-field';
import { SheetEditing, SheetEditor } from '../../records/editor/sheet-editor';
import type { Todo } from '../dashboard/dashboard';
import { TodoApiService } from './todo-api.service';

@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, SheetEditor, TextField],
  template: `
    <app-sheet-editor [formGroup]="form" [editing]="editing" [isNew]="!todo()" (save)="save()">
      <app-text-field name="description" label="description" type="area" />
    </app-sheet-editor>
  `,
})
export class CreatePage {
  private readonly api = inject(TodoApiService);
  protected readonly editing = new SheetEditing();

  readonly todo = input<Todo>();
  protected readonly form = new FormGroup({ description: required('') });

  ngOnInit(): void {
    // Inputs have no value yet while the fields are initialised, so the form is filled here and
    // not where it is built.
    this.form.setValue({ description: toLineBreaks(this.todo()?.description) });
  }

  protected async save(): Promise<void> {
    const todo = this.todo();
    const value = this.form.getRawValue();
    await this.editing.save(
      todo ? this.api.update(todo.todoid, value) : this.api.store(value),
      todo ? 'admin:todo_updated' : 'admin:todo_created',
    );
  }
}
