import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { sendAppEvent } from '../../core/events';
import { toLineBreaks } from '../../records/encoding';
import { TextField } from '../../records/fields/text-field';
import { SaveButton } from '../../records/save-button';
import { Saving } from '../../records/saving';
import { SheetHeader } from '../../records/sheet-header';
import type { Todo } from '../dashboard/dashboard';
import { TodoApiService } from './todo-api.service';

@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, ReactiveFormsModule, SaveButton, SheetHeader, TextField],
  template: `
    <app-sheet-header />
    <ion-content>
      <form class="editor" [formGroup]="form" (ngSubmit)="save()">
        <app-text-field name="description" label="description" type="area" />
        <app-save-button [form]="form" [saving]="saving" [label]="todo() ? 'update' : 'save'" />
      </form>
    </ion-content>
  `,
})
export class CreatePage {
  private readonly api = inject(TodoApiService);
  private readonly sheet = inject(IonModalToken);

  readonly todo = input<Todo>();

  protected readonly saving = new Saving();
  protected readonly form = new FormGroup({
    description: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });

  ngOnInit(): void {
    this.form.setValue({ description: toLineBreaks(this.todo()?.description) });
  }

  protected async save(): Promise<void> {
    const todo = this.todo();
    const value = this.form.getRawValue();
    const request = todo ? this.api.update(todo.todoid, value) : this.api.store(value);
    if (!(await this.saving.run(request))) return;
    sendAppEvent(todo ? 'admin:todo_updated' : 'admin:todo_created');
    await this.saving.leave(() => this.sheet.dismiss(true));
  }
}
