/*
 * Draws one call as a row whose number, badge, time and length are derived from the callLog input.
 * A tap on the row emits the call through chosen. The play button is there only with a recording
 * address, and it keeps its click and its Enter key from rising, so that playing doesn't open the
 * call as well. Rows don't talk to each other: each compares its callId with what the shared
 * AudioService reports, and so a button falls back to play when another recording takes over.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { relativeTime } from '../../core/formats/relative-time';
import { TextPipe } from '../../core/texts';
import { isOn } from '../../core/values';
import { SwipeRow } from '../../records/list/swipe-row';
import { AudioService } from './audio.service';
import { CALL_ICONS } from './call-icons';
import { type CallLog, callStatuses, formatDuration } from './call-log';

/** A call in a list, with its recording behind a button. */
@Component({
  selector: 'app-call-log-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, SwipeRow, TextPipe],
  template: `
    @let call = callLog();
    <app-swipe-row (open)="chosen.emit(call)">
      <span class="mark" [class.made]="isMade()">
        <ion-icon src="/assets/icon/phone.svg" aria-hidden="true" />
      </span>
      <div class="words">
        <h2 class="row-title">
          <bdi>{{ isMade() ? call.to_number : call.from_number }}</bdi>
        </h2>
        <span class="list_status {{ status().class }}">{{ status().name }}</span>
        <p class="small" dir="ltr">
          <span>{{ time() }}</span>
          <span><ion-icon [icon]="icons.clock" aria-hidden="true" /> {{ duration() }}</span>
          <span><ion-icon [icon]="icons.banknote" aria-hidden="true" /> \${{ call.price }}</span>
        </p>
      </div>
      @if (call.recording_url; as address) {
        @let isPlaying = player.isPlaying() === callId();
        <button
          beside
          type="button"
          [class.playing]="isPlaying"
          [disabled]="player.isLoading() === callId()"
          [attr.aria-label]="(isPlaying ? 'pause_recording' : 'play_recording') | text"
          (click)="$event.stopPropagation(); player.togglePlayback(callId(), address)"
          (keydown.enter)="$event.stopPropagation()"
        >
          <ion-icon [icon]="isPlaying ? icons.pause : icons.play" aria-hidden="true" />
        </button>
      }
    </app-swipe-row>
  `,
  styles: `
    .mark {
      --tint: var(--c-danger);
      display: grid;
      flex: none;
      place-items: center;
      align-self: start;
      width: 44px;
      height: 44px;
      border-radius: 50%;
      background: color-mix(in srgb, var(--tint) 30%, transparent);
      color: var(--c-danger-ink);
      font-size: 20px;
    }
    .made {
      --tint: var(--c-success);
      color: var(--c-success-ink);
    }
    .list_status {
      display: inline-grid;
      min-width: 0;
      margin: 4px 0;
      white-space: normal;
      background: var(--c-default);
      color: var(--accent-on);
    }
    .success {
      background: var(--c-success);
      color: var(--c-success-on);
    }
    .info {
      background: var(--c-info);
      color: var(--c-info-on);
    }
    .light {
      background: var(--c-light);
      color: var(--c-light-on);
    }
    .warning {
      background: var(--c-warning);
      color: var(--c-warning-on);
    }
    .danger {
      background: var(--c-danger);
      color: var(--c-danger-on);
    }
    p {
      display: flex;
      flex-wrap: wrap;
      column-gap: 10px;
      width: fit-content;
      margin: 0;
      color: var(--text-2);
    }
    p ion-icon {
      font-size: 15px;
      vertical-align: -3px;
    }
    button {
      display: grid;
      flex: none;
      place-items: center;
      width: 44px;
      height: 44px;
      margin-inline-end: -8px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--c-medium);
      font-size: 24px;
    }
    button:disabled {
      opacity: 0.45;
    }
    .playing {
      color: var(--c-primary);
    }
  `,
})
export class CallLogItemComponent {
  /**
   * The row shows pause while isPlaying equals its callId, and its button is disabled while
   * isLoading does, which prevents a second tap before the sound begins.
   */
  protected readonly player = inject(AudioService);
  protected readonly icons = CALL_ICONS;

  readonly callLog = input.required<CallLog>();
  readonly chosen = output<CallLog>();

  /**
   * Falls back to the record's own id when call_id is null or absent. The player compares ids
   * strictly as texts, so a numeric id of 42 has to become "42" here.
   */
  protected readonly callId = computed(() => String(this.callLog().call_id ?? this.callLog().id));
  /**
   * Also picks the number to show, so that it is the other party's: to_number for a call that was
   * made, from_number for one that was taken.
   */
  protected readonly isMade = computed(() => isOn(this.callLog().direction));
  protected readonly status = computed(() => {
    const { call_ended_by: reason = '' } = this.callLog();
    // A reason that the table doesn't know is shown as it came, without a colour class, so the
    // badge keeps its default background. "line-dropped", for example, would read just that. A
    // call without a reason gets a badge without words.
    return callStatuses[reason] ?? { name: reason, class: '' };
  });
  protected readonly time = computed(() => relativeTime(this.callLog().created_at ?? ''));
  /**
   * A call_length of "2.25" is 135 seconds and reads 2:15. The total is rounded before it is
   * split, so 1.999 becomes 120 seconds and 2:00, not 1:60. A missing length gives the empty text.
   */
  protected readonly duration = computed(() => formatDuration(this.callLog().call_length));
}
