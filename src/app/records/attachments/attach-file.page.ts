import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { firstValueFrom } from 'rxjs';
import { TextPipe } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import type { Id } from '../../core/values';
import { SheetHeader } from '../sheet-header';
import { AttachFileApiService, type SalesDocument } from './attach-file-api.service';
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
  private readonly api = inject(AttachFileApiService);
  private readonly toasts = inject(TavToastService);
  private readonly dialog = inject(IonModalToken);

  readonly rel_type = input.required<SalesDocument>();
  readonly rel_id = input.required<Id>();

  /** How many are under way: the zone takes the next file meanwhile. */
  protected readonly uploads = signal(0);

  protected async upload(file: File | undefined): Promise<void> {
    if (!file) return;
    this.uploads.update((count) => count + 1);
    const request = this.api.addAttachment({ type: this.rel_type(), rel_id: this.rel_id(), file });
    const answer = await firstValueFrom(request).catch(() => undefined);
    this.uploads.update((count) => count - 1);
    if (!answer) return;
    if (!answer.success) return this.toasts.show(answer.message, 'danger');
    this.toasts.show('attachment uploaded successfully.');
    await this.dialog.dismiss(true);
  }
}
