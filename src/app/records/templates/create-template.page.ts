/*
 * Edits a template in a sheet, or writes a new one for the record that `rel_type` and `rel_id`
 * name. The inputs fill the form once at the start; on saving, the form and the owner are joined
 * into one value, and the request is handed to `SheetEditing`.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe } from '../../core/texts';
import type { Id } from '../../core/values';
import { required, text } from '../fields/controls';
import { RichTextField } from '../fields/rich-text-field';
import { TextField } from '../fields/text-field';
import { SheetEditing, SheetEditor } from '../editor/sheet-editor';
import { type Template, TemplateApiService, type TemplateOwner } from './template-api.service';

@Component({
  selector: 'app-create-template',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, RichTextField, SheetEditor, TextField, TextPipe],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [title]="(template() ? 'edit_template' : 'add_template') | text"
      [isNew]="!template()"
      (save)="save()"
    >
      <app-text-field name="name" label="title" />
      <app-rich-text-field
        [record]="template()?.id ?? rel_type() + rel_id()"
        name="content"
        label="content"
      />
    </app-sheet-editor>
  `,
})
export class CreateTemplatePage {
  private readonly api = inject(TemplateApiService);
  protected readonly editing = new SheetEditing();
  readonly rel_type = input.required<TemplateOwner>();
  readonly rel_id = input.required<Id>();
  /**
   * Its presence alone decides between updating and storing, and which title the sheet has.
   */
  readonly template = input<Template>();
  protected readonly form = new FormGroup({ name: required(''), content: text() });

  /**
   * Inputs aren't set yet while the class is constructed, so the form is filled here. A later
   * change of `template` doesn't reach it.
   */
  ngOnInit(): void {
    const { name = '', content = '' } = this.template() ?? {};
    this.form.patchValue({ name, content });
  }

  protected async save(): Promise<void> {
    const template = this.template();
    const about = { rel_id: this.rel_id(), rel_type: this.rel_type() };
    // An update sends the owner too, taken from the inputs and not from the template.
    const value = { ...about, ...this.form.getRawValue() };
    await this.editing.save(template ? this.api.update(template.id, value) : this.api.store(value));
  }
}
