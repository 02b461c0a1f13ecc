/*
 * Takes files from a drop zone and sends each at once through the function its opener passed in,
 * several at a time if need be. A counter of running uploads drives the progress bar and decides
 * when the dialog may close: when none is left and at least one has arrived. The opener is also
 * handed a promise that settles once the uploads so far are through.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import type { Observable } from 'rxjs';
import { TextPipe } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import { answerTo } from '../api/answers';
import { tellOpener } from '../overlays';
import { Requests } from '../api/requests';
import { SheetHeader } from '../pieces/sheet-header';
import type { UploadAnswer } from './attach-file-api.service';
import { DropZone } from './drop-zone';

@Component({
  selector: 'app-attach-file',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DropZone, IonContent, IonProgressBar, SheetHeader, TextPipe],
  template: `
    <app-sheet-header [title]="'attach_file' | text">
      @if (uploads()) {
        <ion-progress-bar type="indeterminate" />
      }
    </app-sheet-header>
    <ion-content>
      <app-drop-zone label="drop_files_here_to_upload" (fileChange)="upload($event)" />
    </ion-content>
  `,
  styles: `
    app-drop-zone {
      box-sizing: border-box;
      height: 100%;
      padding: 0 var(--gap-4) var(--gap-4);
    }
    ion-progress-bar {
      --background: var(--line);
    }
  `,
})
export class AttachFilePage {
  private readonly requests = inject(Requests);
  private readonly toasts = inject(TavToastService);
  private readonly dialog = inject(IonModalToken);

  readonly send = input.required<(file: File) => Observable<UploadAnswer>>();

  /** How many are under way: the zone takes the next file meanwhile. */
  protected readonly uploads = signal(0);
  /**
   * Stays true after the first success, so a later file that fails doesn't hide that the record
   * has changed.
   */
  private hasArrived = false;
  private all: Promise<unknown> = Promise.resolve();

  protected upload(file: File | undefined): void {
    if (!file) return;
    // Each promise waits for the one before it, and the flag is read at the end: it covers all
    // files up to this one.
    this.all = Promise.all([this.all, this.bring(file)]).then(() => this.hasArrived);
    tellOpener(this.dialog, this.all);
  }

  private async bring(file: File): Promise<void> {
    this.uploads.update((count) => count + 1);
    const answer = await answerTo(this.send()(file));
    // Counts down before the check below. With two files, the first to finish leaves 1 and the
    // dialog stays open; the second leaves 0 and closes it, even if that one failed.
    this.uploads.update((count) => count - 1);
    if (answer?.success || answer?.status) {
      this.hasArrived = true;
      this.toasts.show('attachment uploaded successfully.');
    } else if (answer !== undefined) {
      // Passed on without a status, the message is shown as a failure. An undefined answer is left
      // out, since Requests has already dealt with that failure.
      this.requests.tell({ message: answer?.message });
    }
    // The record is read anew when this closes, and shows what has arrived by then.
    if (this.hasArrived && !this.uploads()) await this.dialog.dismiss(true);
  }
}
