/*
 * A sheet for writing a new comment or changing an existing one; which of the two it does depends
 * on whether a comment was handed in. Opening fills the one-field form from that comment. Saving
 * joins the form's text with the id of the record and hands the matching request and success
 * message to SheetEditing.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { Id } from '../../core/values';
import { toLineBreaks } from '../api/encoding';
import { required } from '../fields/controls';
import { TextField } from '../fields/text-field';
import { SheetEditing, SheetEditor } from '../editor/sheet-editor';
import type { Comment, CommentCalls } from './comment';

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
  protected readonly editing = new SheetEditing();
  readonly api = input.required<CommentCalls>();
  /** The record that is commented on, under the name that its kind sends it by. */
  readonly about = input.required<Record<string, Id>>();
  readonly comment = input<Comment>();
  readonly isPlain = input(false);
  protected readonly form = new FormGroup({ content: required('') });

  ngOnInit(): void {
    const content = this.comment()?.content ?? '';
    // Filled here because inputs can't be read in the constructor yet. Plain text goes in to the
    // letter; other text has its markup turned into line breaks first.
    this.form.patchValue({ content: this.isPlain() ? content : toLineBreaks(content) });
  }

  protected async save(): Promise<void> {
    const comment = this.comment();
    // With { proposal_id: 5 } as about and "Hi" typed, this gives { proposal_id: 5, content: 'Hi'
    // }.
    const value = { ...this.about(), ...this.form.getRawValue() };
    await this.editing.save(
      comment ? this.api().updateComment(comment.id, value) : this.api().addComment(value),
      comment ? 'admin:comment_updated' : 'admin:comment_created',
    );
  }
}
