/*
 * Lists the files attached to a task, with a picture or an icon for each, and lets the user
 * upload, open and delete them. The list is derived from the opened record and not kept here, so
 * uploads and deletions work through that record. The only state of its own is the file now being
 * sent, which the drop zone displays.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { tap } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { CommonHelper } from '../core/common-helper';
import { isOn } from '../core/values';
import { DownloadApiService } from '../records/attachments/download-api.service';
import { DropZone } from '../records/attachments/drop-zone';
import type { OpenedRecord } from '../records/view/opened-record';
import { SwipeRow } from '../records/list/swipe-row';
import type { Task, TaskFile } from './task';
import { TaskApiService } from './task-api.service';
import { TaskParts } from './task-parts';

/** The files of a task, and the place where more are dropped. */
@Component({
  selector: 'app-task-files',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DropZone, SwipeRow],
  template: `
    <app-drop-zone
      label="expense_add_edit_attach_receipt"
      [file]="file()"
      (fileChange)="addAttachments($event)"
    />
    @if (task().record()?.attachment; as name) {
      <p class="row-line">{{ name }} ({{ task().record()?.filetype }})</p>
    }
    @for (row of files(); track row.id) {
      <app-swipe-row
        [canDelete]="session.hasPermission('tasks', 'delete')"
        (open)="downloads.open('taskattachment', row.attachment_key, row)"
        (delete)="deleteFile(row)"
      >
        <img #picture [src]="pictureOf(row)" alt="" loading="lazy" (error)="replace(picture)" />
        <div class="words">
          <p class="row-small" dir="auto">{{ row.time_ago }}</p>
          <h2 class="row-title">{{ row.file_name }}</h2>
          <p class="row-line">{{ row.addedby }}</p>
        </div>
      </app-swipe-row>
    }
  `,
  styles: `
    app-drop-zone {
      margin-bottom: var(--gap-2);
    }
    app-swipe-row {
      margin-inline: calc(-1 * var(--gap-4));
    }
    img {
      flex: none;
      width: 100px;
      height: 100px;
      border-radius: var(--radius-field);
      object-fit: contain;
    }
  `,
})
export class TaskFiles {
  private readonly api = inject(TaskApiService);
  private readonly parts = inject(TaskParts);
  private readonly pictures = inject(CommonHelper);
  protected readonly downloads = inject(DownloadApiService);
  protected readonly session = inject(AuthenticationService);

  readonly task = input.required<OpenedRecord<Task>>();
  /**
   * Empty while the record isn't loaded and when it has no attachments, so the template can loop
   * without a check.
   */
  protected readonly files = computed(() => this.task().record()?.attachments || []);
  /** The one that is on its way, or that could not be sent. */
  protected readonly file = signal<File | undefined>(undefined);

  /**
   * An image shows itself only if it also has a source; everything else gets the icon of its file
   * type.
   */
  protected pictureOf({ is_image, src, filetype }: TaskFile): string {
    return isOn(is_image) && src ? src : this.pictures.getMimeIcon(filetype);
  }

  /**
   * Runs when a picture fails to load, and puts the plain icon in its place. If the plain icon
   * fails too, the check stops here; setting it again would raise the next error and so on without
   * end. The end of the address is compared because the src property of an image gives the full
   * address, even where a relative one was set.
   */
  protected replace(picture: HTMLImageElement): void {
    const plain = this.pictures.getMimeIcon('');
    if (!picture.src.endsWith(plain)) picture.src = plain;
  }

  /**
   * The drop zone also reports an emptied choice as undefined, which clears the signal and sends
   * nothing.
   */
  protected async addAttachments(file: File | undefined): Promise<void> {
    this.file.set(file);
    if (!file) return;
    const task = this.task();
    // The file is let go once the request emits an answer. A request that ends in an error skips
    // tap, so the file stays in the drop zone.
    const request = this.api.uploadFile(task.id(), file).pipe(tap(() => this.file.set(undefined)));
    await task.act(request, true);
  }

  /**
   * TaskParts asks the user first and takes up the request only after a yes. The click handler
   * doesn't wait for the outcome.
   */
  protected deleteFile({ id }: TaskFile): void {
    void this.parts.delete(this.task(), this.api.deleteFile(id));
  }
}
