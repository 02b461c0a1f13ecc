/*
 * Shows a project's files with a drop zone for another one. The server's list is what counts: read
 * fetches it when the opened record changes, after an accepted upload and after a deletion. The
 * chosen file sits in a signal of its own until the server has taken it, so a refused one stays in
 * the drop zone.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { answerTo } from '../records/answers';
import type { Attachment, FileCalls } from '../records/attachments/attach-file-api.service';
import { Attachments } from '../records/attachments/attachments';
import { DropZone } from '../records/attachments/drop-zone';
import { EmptyComponent } from '../records/empty.component';
import type { OpenedRecord } from '../records/opened-record';
import { Requests } from '../records/requests';
import type { Project } from './project';
import { ProjectApiService } from './project-api.service';

/** The files of a project, and room for another one. They are read anew together with the project. */
@Component({
  selector: 'app-project-files',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, DropZone, EmptyComponent],
  template: `
    <app-drop-zone
      label="expense_add_edit_attach_receipt"
      [file]="file()"
      (fileChange)="upload($event)"
    />
    <app-attachments
      heading="project_files"
      [files]="calls()"
      [attachments]="files() ?? []"
      (attachmentsChange)="files.set($event)"
      (deleted)="read()"
    />
    @if (files()?.length === 0) {
      <app-empty />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ProjectFiles {
  private readonly api = inject(ProjectApiService);
  private readonly session = inject(AuthenticationService);
  private readonly requests = inject(Requests);

  readonly opened = input.required<OpenedRecord<Project>>();

  /** Nothing while they are on their way. */
  protected readonly files = signal<readonly Attachment[] | undefined>(undefined);
  /** On its way to the server, or refused by it. */
  protected readonly file = signal<File | undefined>(undefined);
  /**
   * Without the permission the delete call is undefined, so there is nothing for the attachments
   * to call.
   */
  protected readonly calls = computed<FileCalls>(() => ({
    folder: 'project_attachment',
    key: 'id',
    hasActivity: true,
    delete: this.session.hasPermission('tasks', 'delete')
      ? ({ id }) => this.api.deleteFile(id)
      : undefined,
  }));

  constructor() {
    // The record's value is not used; reading it is what makes the effect run again when the
    // record changes. The first run comes after the inputs are set, whereas the required input
    // could not be read in the constructor itself.
    effect(() => {
      this.opened().record();
      // Up to its first wait, read runs inside the effect and reads the project's id. Untracked
      // keeps that from becoming a further reason to run.
      untracked(() => void this.read());
    });
  }

  protected async read(): Promise<void> {
    const files = await answerTo(this.api.getFiles(this.opened().id()));
    // A failed read keeps the list that is there. If none has come yet, the files stay undefined
    // and the empty notice, which wants a length of 0, is not shown.
    if (files) this.files.set(files);
  }

  /**
   * Also runs when the drop zone gives up its file: the signal is then emptied and nothing is
   * sent.
   */
  protected async upload(file: File | undefined): Promise<void> {
    this.file.set(file);
    if (!file) return;
    const answer = await answerTo(this.api.uploadFile(this.opened().id(), file));
    // Told for an accepted file and a refused one alike, as long as there is an answer.
    if (answer !== undefined) this.requests.tell(answer);
    if (answer?.status !== true) return;
    // Another file may have been chosen during the upload. It is a different object, so it stays
    // in the drop zone.
    if (this.file() === file) this.file.set(undefined);
    await this.read();
  }
}
