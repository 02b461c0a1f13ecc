import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { type TextKey, TextPipe } from '../../core/texts';
import type { Editing } from './editing';
import { type EditorTab, EditorTabs } from './editor-tabs';
import { endField } from '../fields/end-field';
import { RecordHeader } from '../pieces/record-header';
import { SaveButton } from './save-button';
import { TavLoaderComponent } from '../pieces/tav-loader.component';

/**
 * The screen around an editor's fields. It stands where the form does, so that the fields find that:
 * `<app-editor [formGroup]="form" [editing]="editing" …>fields</app-editor>`
 */
@Component({
  selector: 'app-editor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EditorTabs, IonContent, RecordHeader, SaveButton, TavLoaderComponent, TextPipe],
  // The kit slides pages in: it has to take this for the page itself.
  host: { class: 'ion-page' },
  template: `
    @let editor = editing();
    <app-record-header
      [title]="heading() ?? ((editor.id() ? changed() : fresh()) | text)"
      (back)="editor.screens.back()"
    >
      @if (tabs(); as tabs) {
        <app-editor-tabs [form]="editor.form" [tabs]="tabs" [(selected)]="selected" />
      }
    </app-record-header>
    <ion-content>
      <form
        class="editor"
        novalidate
        [inert]="editor.isBusy()"
        (keydown.enter)="endField($event)"
        (submit)="save($event)"
      >
        <ng-content />
        <app-save-button
          [form]="editor.form"
          [saving]="editor.saving"
          [label]="editor.id() ? update() : 'save'"
          [isReady]="editor.isReady()"
        />
      </form>
      <app-tav-loader [isLoading]="editor.isLoading()" />
    </ion-content>
  `,
})
export class Editor<T extends object, V> {
  readonly editing = input.required<Editing<T, V>>();
  /** The titles of a new record's editor and of a stored one's. */
  readonly fresh = input.required<TextKey>();
  readonly changed = input.required<TextKey>();
  /** A title that says more than those. */
  readonly heading = input<string>();
  readonly update = input<TextKey>('update');
  readonly tabs = input<readonly EditorTab[]>();
  /** The value of the open tab. */
  readonly selected = model('');
  protected readonly endField = endField;

  protected save(event: Event): void {
    event.preventDefault();
    void this.editing().save();
  }
}
