import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import type { Observable } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { TextKey } from '../../core/texts';
import type { Id } from '../../core/values';
import { answerTo, Overdue } from '../api/answers';
import { EmptyComponent } from '../pieces/empty.component';
import type { ApiResult } from '../api/record-api.service';
import { isAccepted, Requests } from '../api/requests';
import type { Attachment, FileCalls } from './attach-file-api.service';
import { Attachments } from './attachments';
import { DropZone } from './drop-zone';
import { followed } from './followed';

/** The calls of a kind whose files are a list beside the record. */
export interface FileListCalls {
  getFiles(id: Id): Observable<Attachment[]>;
  uploadFile(id: Id, file: File): Observable<ApiResult>;
  deleteFile(id: Id): Observable<ApiResult>;
}

/** The files of a record, and room for another one. They are read anew together with the record. */
@Component({
  selector: 'app-files-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, DropZone, EmptyComponent],
  template: `
    <app-drop-zone
      label="expense_add_edit_attach_receipt"
      [file]="file()"
      (fileChange)="upload($event)"
    />
    <ng-content />
    <app-attachments [heading]="heading()" [calls]="calls()" [attachments]="files() ?? []" />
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
export class FilesTab {
  private readonly session = inject(AuthenticationService);
  private readonly requests = inject(Requests);

  readonly opened = input.required<{ id: Signal<Id>; record: Signal<object | undefined> }>();
  readonly api = input.required<FileListCalls>();
  readonly heading = input.required<TextKey>();
  /** Where the files lie, and the field by which one is found there. */
  readonly folder = input.required<FileCalls['folder']>();
  readonly key = input.required<FileCalls['key']>();

  /** Nothing while they are on their way. */
  protected readonly files = signal<readonly Attachment[] | undefined>(undefined);
  /** On its way to the server, or stuck there for want of an answer. */
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly calls = computed(() =>
    followed(
      {
        folder: this.folder(),
        key: this.key(),
        hasActivity: true,
        // Who may delete tasks may delete files, whatever they belong to.
        delete: this.session.hasPermission('tasks', 'delete')
          ? ({ id }) => this.api().deleteFile(id)
          : undefined,
      },
      (change) => this.files.update((files) => files && change(files)),
      () => this.showSaved(),
    ),
  );

  private readonly overdue = new Overdue(() => this.read(), true);
  /** Rises with every reading: what an older one brings later may lack a file, or hold one that has gone. */
  private turn = 0;

  constructor() {
    effect(() => {
      this.opened().record();
      untracked(() => void this.read());
    });
  }

  protected async read(): Promise<void> {
    const turn = ++this.turn;
    const files = await answerTo(this.api().getFiles(this.opened().id()));
    if (turn !== this.turn) return;
    void this.overdue.note(files);
    if (files) this.files.set(files);
  }

  protected async upload(file: File | undefined): Promise<void> {
    this.file.set(file);
    if (!file) return;
    const answer = await answerTo(this.api().uploadFile(this.opened().id(), file));
    if (answer === undefined) return;
    this.requests.tell(answer);
    if (this.file() === file) this.file.set(undefined);
    if (isAccepted(answer)) await this.showSaved();
  }

  /** The files again, with what was just done to them. */
  private showSaved(): Promise<void> {
    this.overdue.awaitSaved();
    return this.read();
  }
}
