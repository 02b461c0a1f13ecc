/*
 * Draws a record's files as rows that can be opened and, where the record allows it, deleted or
 * shown to the customer. The parent passes in both the files and a set of calls; which optional
 * calls are present decides what a row offers. Opening goes to the download service, deleting asks
 * for confirmation first, and the switch runs its request by itself. The component keeps no copy
 * of the list, so a change appears when the parent passes new files.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TavAlertService } from '../../core/alert.service';
import { CommonHelper } from '../../core/common-helper';
import { DateTimePipe } from '../../core/formats/pipes';
import { type TextKey, TextPipe } from '../../core/texts';
import { isOn } from '../../core/values';
import { answerTo } from '../api/answers';
import { StatusSwitch } from '../list/status-switch';
import { SwipeRow } from '../list/swipe-row';
import type { Attachment, FileCalls } from './attach-file-api.service';
import { DownloadApiService } from './download-api.service';

/** The files of a record, as a card on its record. Without any, nothing is drawn. */
@Component({
  selector: 'app-attachments',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [StatusSwitch, SwipeRow, TextPipe],
  template: `
    @if (attachments().length) {
      <section class="card">
        <h2 class="heading">{{ heading() | text }}</h2>
        @for (file of attachments(); track file.id) {
          <app-swipe-row
            class="flat"
            [canDelete]="!!calls().delete"
            (open)="downloads.open(calls().folder, file[calls().key]!, file, calls().offersApps)"
            (delete)="delete(file)"
          >
            <img [src]="pictures.getMimeIcon(file.filetype)" alt="" />
            <div class="words">
              <p class="row-small">
                <bdi>{{ added(file) }}</bdi>
              </p>
              <h3>{{ file.file_name }}</h3>
              <p class="row-small">{{ file.filetype }}</p>
            </div>
            @if (calls().hasActivity) {
              <div class="row-end">
                <span class="small">{{ 'project_discussion_last_activity' | text }}:</span>
                <bdi class="small">{{ file.last_activity ?? ('No Activity' | text) }}</bdi>
              </div>
            }
            @if (calls().toggle) {
              @let isShown = isOn(file.visible_to_customer);
              <div beside class="row-end">
                <span class="small">
                  {{ (isShown ? 'hide_from_customer' : 'show_to_customer') | text }}
                </span>
                <app-status-switch
                  label="show_to_customer"
                  [active]="file.visible_to_customer"
                  [request]="() => calls().toggle!(file)"
                />
              </div>
            }
          </app-swipe-row>
        }
      </section>
    }
  `,
  styles: `
    section {
      overflow: hidden;
    }
    .heading {
      padding: var(--gap-4) var(--gap-4) var(--gap-1);
    }
    app-swipe-row + app-swipe-row::before {
      position: absolute;
      inset: 0 var(--gap-4) auto;
      z-index: 2;
      height: 1px;
      background: var(--line);
      content: '';
    }
    img {
      flex: none;
      width: 24px;
    }
    h3 {
      margin: 0 0 2px;
      font-size: 1rem;
      line-height: 1.375rem;
      font-weight: 400;
      overflow-wrap: anywhere;
    }
  `,
})
export class Attachments {
  private readonly alerts = inject(TavAlertService);
  protected readonly downloads = inject(DownloadApiService);
  protected readonly pictures = inject(CommonHelper);
  /**
   * A pipe used from code: added() calls its transform directly, so the template doesn't import
   * it.
   */
  private readonly dates = inject(DateTimePipe);
  /**
   * Templates reach members of the class, not imported functions, hence this field.
   */
  protected readonly isOn = isOn;

  readonly heading = input.required<TextKey>();
  /**
   * Rows are tracked by `id`, so no two files in the list may share one.
   */
  readonly attachments = input.required<readonly Attachment[]>();
  /**
   * `key` names the field handed to the download service. For sales documents that is
   * `attachment_key`, which is optional in the type but taken for granted in the template, so
   * their files must carry it.
   */
  readonly calls = input.required<FileCalls>();

  protected added({ dateadded }: Attachment): string {
    return this.dates.transform(dateadded, 'datetime');
  }

  /**
   * The `!` relies on `canDelete`, which is false for a row whose calls have no `delete`. The
   * answer isn't looked at here: telling the user is up to the call, as the one for sales
   * documents does through askAndTell. The row stays until the parent passes a list without it.
   */
  protected async delete(file: Attachment): Promise<void> {
    if (await this.alerts.deleteAlertMessage()) await answerTo(this.calls().delete!(file));
  }
}
