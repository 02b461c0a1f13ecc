/*
 * Draws a call's transcript as a column of bubbles, in the order in which the entries come. An
 * entry's role picks its side and its icon: 'bot' stands at the start with the icon before the
 * text, 'user' at the end with the icon after it. An entry with another role stands at the end
 * too, but gets no icon. The component asks the server for nothing; whoever uses it hands in the
 * entries, and a new array is enough to redraw them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CALL_ICONS } from './call-icons';
import type { TranscriptEntry } from './call-log';

/** What was said in a call, as a conversation between the assistant and the other party. */
@Component({
  selector: 'app-transcript-viewer',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @for (entry of transcripts(); track $index) {
      <div class="said" [class.bot]="entry.role === 'bot'">
        @if (entry.role === 'bot') {
          <span class="face"><ion-icon [icon]="icons.personInCircle" aria-hidden="true" /></span>
        }
        <div>
          <time class="small">{{ entry.timestamp }}</time>
          <p dir="auto">{{ entry.message }}</p>
        </div>
        @if (entry.role === 'user') {
          <span class="face"><ion-icon name="person" aria-hidden="true" /></span>
        }
      </div>
    } @empty {
      <p class="none">
        <ion-icon [icon]="icons.document" aria-hidden="true" />
        No transcript available for this call
      </p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--gap-4);
      padding: var(--gap-4);
    }
    .said {
      display: flex;
      align-items: end;
      align-self: end;
      gap: var(--gap-2);
      max-width: 90%;
      text-align: end;
    }
    .bot {
      align-self: start;
      text-align: start;
    }
    .said > div {
      min-width: 0;
    }
    time {
      color: var(--muted);
    }
    p {
      margin: 4px 0 0;
      padding: 10px 14px;
      border-radius: var(--radius-card);
      border-end-end-radius: 0;
      background: var(--c-light);
      color: var(--c-light-on);
      font-size: 1rem;
      line-height: 1.375rem;
      overflow-wrap: anywhere;
      text-align: start;
      white-space: pre-line;
    }
    .bot p {
      border-radius: var(--radius-card);
      border-end-start-radius: 0;
      background: var(--c-primary);
      color: #fff;
    }
    :host-context(body.dark) .bot p {
      background: var(--accent-deep);
    }
    .face {
      display: grid;
      flex: none;
      place-items: center;
      width: 32px;
      height: 32px;
      border-radius: 50%;
      background: var(--seg);
      color: var(--c-medium);
      font-size: 20px;
    }
    .bot .face {
      background: color-mix(in srgb, var(--c-primary) 15%, transparent);
      color: var(--c-primary);
    }
    .none {
      background: none;
      color: var(--muted);
      text-align: center;
    }
    .none ion-icon {
      display: block;
      margin: var(--gap-8) auto var(--gap-2);
      font-size: 32px;
    }
  `,
})
export class TranscriptViewerComponent {
  /**
   * Left out or empty, it gives the line that says there is no transcript. Rows are tracked by
   * their position, so entries added at the end only add rows, while one put in front makes the
   * rows that are there take on other words.
   */
  readonly transcripts = input<readonly TranscriptEntry[]>([]);
  /**
   * A template reaches only the members of its class, so the imported constant needs a field here.
   */
  protected readonly icons = CALL_ICONS;
}
