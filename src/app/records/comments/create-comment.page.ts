import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { Id } from '../../core/values';
import { toLineBreaks } from '../encoding';
import { required } from '../fields/controls';
import { TextField } from '../fields/text-field';
import { SheetEditing, SheetEditor } from '../sheet-editor';
import { type Comment, CommentApiService, type CommentOwner } from './comment-api.service';

@Component({
  selector: 'app-create-comment',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, SheetEditor, TextField],
  template: `
    <app-sheet-editor [formGroup]="form" [editing]="editing" [isNew]="!comment()" (save)="save()">
      <app-text-field name="content" label="write_a_comment" type="area" />
    </app-sheet-editor>
  `,
})
export class CreateCommentPage {
  private readonly api = inject(CommentApiService);
  protected readonly editing = new SheetEditing();

  readonly owner = input.required<CommentOwner>();
  readonly rel_id = input.required<Id>();
  readonly comment = input<Comment>();
  readonly isPlain = input(false);
  protected readonly form = new FormGroup({ content: required('') });

  ngOnInit(): void {
    const content = this.comment()?.content ?? '';
    this.form.patchValue({ content: this.isPlain() ? content : toLineBreaks(content) });
  }

  protected async save(): Promise<void> {
    const [owner, rel_id, comment] = [this.owner(), this.rel_id(), this.comment()];
    const { content } = this.form.getRawValue();
    await this.editing.save(
      comment
        ? this.api.update(owner, rel_id, comment.id, content)
        : this.api.store(owner, rel_id, content),
      comment ? 'admin:comment_updated' : 'admin:comment_created',
    );
  }
}
