/*
 * Shows one call in a modal, either its facts, recording and summary or its transcript, as
 * selectedTab decides. The call comes in through callDetails and is only read here. A tap or Enter
 * on a fact listed in copied sends its value to copyToClipboard, which confirms with a toast. The
 * recording plays in the browser's own audio element, apart from AudioService, so the two don't
 * know of each other's playback.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ToastController } from '@ionic/angular/toast-controller';
import { TextPipe } from '../../core/texts';
import { Clipboard } from '../../phone/clipboard';
import { Fact } from '../../records/view/fact';
import { type Tab, TabStrip } from '../../records/pieces/tab-strip';
import type { CallLog } from './call-log';
import { TranscriptViewerComponent } from './transcript-viewer';

/** All about a call: its facts, its recording and what came of it, or what was said word by word. */
@Component({
  selector: 'app-call-logs-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    Fact,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TabStrip,
    TextPipe,
    TranscriptViewerComponent,
  ],
  host: { class: 'ion-page' },
  template: `
    @let call = callDetails();
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button color="dark" [attr.aria-label]="'close' | text" (click)="close()">
            <ion-icon slot="icon-only" name="close-outline" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1">Call Details</ion-title>
      </ion-toolbar>
      <app-tab-strip [tabs]="tabs" [(selected)]="selectedTab" />
    </ion-header>
    <ion-content>
      @if (selectedTab() === 'details') {
        <div class="record">
          <div class="card facts">
            @for (fact of copied; track fact.caption) {
              <app-fact
                [class]="fact.place"
                [caption]="fact.caption"
                [value]="call?.[fact.field]"
                tabindex="0"
                role="button"
                (click)="copyToClipboard(call?.[fact.field])"
                (keydown.enter)="copyToClipboard(call?.[fact.field])"
              >
                <ion-icon name="copy" aria-hidden="true" />
              </app-fact>
            }
            <app-fact caption="Duration" [value]="call?.call_length" />
            <app-fact class="end" caption="Price" [value]="'$' + (call?.price ?? '')" />
            <app-fact class="whole" caption="Created at" [value]="call?.created_at" />
          </div>
          <section class="card">
            <h2 class="heading">Recording</h2>
            <audio controls [attr.src]="call?.recording_url || null"></audio>
          </section>
          <section class="card">
            <h2 class="heading">Summary</h2>
            <p class="running" dir="auto">{{ call?.summary }}</p>
          </section>
        </div>
      } @else {
        <app-transcript-viewer [transcripts]="call?.transcripts ?? []" />
      }
    </ion-content>
  `,
  styles: `
    section {
      padding: var(--gap-4);
    }
    .heading {
      margin-bottom: var(--gap-2);
    }
    .running {
      white-space: pre-line;
    }
    app-fact[role] {
      cursor: pointer;
    }
    app-fact ion-icon {
      margin-inline-start: 6px;
      color: var(--muted);
      font-size: 17px;
      vertical-align: -2px;
    }
    audio {
      display: block;
      width: 100%;
      height: 54px;
      border-radius: 27px;
      background: var(--seg);
    }
    audio::-webkit-media-controls-enclosure {
      background: none;
    }
    :host-context(body.dark) audio {
      color-scheme: dark;
    }
  `,
})
export class CallLogsViewComponent {
  /**
   * Stands for the modal around this component, which lets the sheet close itself.
   */
  private readonly frame = inject(IonModalToken);
  private readonly toasts = inject(ToastController);
  private readonly clipboard = inject(Clipboard);

  /**
   * May be absent, so the template reads it with a question mark throughout and still draws the
   * sheet. Missing transcripts become an empty list for the viewer.
   */
  readonly callDetails = input<CallLog>();

  /**
   * The value 'details' is also written in the template's condition and in selectedTab, so the
   * three must be changed together. Any other value shows the transcript.
   */
  protected readonly tabs: Tab[] = [
    { value: 'details', label: 'Call Details' },
    { value: 'transcripts', label: 'Transcripts' },
  ];
  /**
   * The template builds only the chosen tab, so leaving the details removes the audio element, and
   * coming back makes a new one that starts from the beginning.
   */
  protected readonly selectedTab = signal('details');
  /**
   * Declared const so that each field stays a literal key of the call, and the template's lookup
   * by it can be type-checked. The captions must differ, as the loop tracks by them, and place is
   * the CSS class of the fact.
   */
  protected readonly copied = [
    { caption: 'Call ID', field: 'call_id', place: 'whole' },
    { caption: 'From', field: 'from_number', place: '' },
    { caption: 'To', field: 'to_number', place: 'end' },
  ] as const;

  /**
   * Hands nothing back to whoever opened the sheet, and doesn't wait for the closing.
   */
  protected close(): void {
    void this.frame.dismiss();
  }

  /**
   * A null or absent value is written as the empty text, and the toast follows in that case too.
   */
  protected async copyToClipboard(text?: string | null): Promise<void> {
    try {
      await this.clipboard.write(text ?? '');
    } catch (error) {
      // Leaves the method here, so that no toast claims a copy that failed. The user sees nothing,
      // and the error goes to the console.
      return console.error('Failed to copy text: ', error);
    }
    const message = 'Copied to clipboard';
    // Creating only prepares the toast, and it appears with present below. The duration is in
    // milliseconds, so it goes away by itself after two seconds.
    const toast = await this.toasts.create({
      message,
      duration: 2000,
      position: 'bottom',
      mode: 'ios',
    });
    await toast.present();
  }
}
