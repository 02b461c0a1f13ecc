/*
 * Shows one note as a row to swipe, with its writer, the date it was added and, behind a phone
 * button, the date of contact. Deleting goes to the shared row actions together with the list,
 * editing to the function handed in as an input. The one state the card keeps is whether the
 * contact date is showing: the button turns it on, and the next click in the document turns it
 * off.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { AuthenticationService } from '../../core/authentication.service';
import { DateTimePipe } from '../../core/formats/pipes';
import { WrittenPipe } from '../../core/markup';
import { TextPipe } from '../../core/texts';
import type { RecordList } from '../list/record-list';
import { RowActions } from '../list/row-actions';
import { SwipeRow } from '../list/swipe-row';
import type { Note } from './note-api.service';

/**
 * A note whose date_contacted is missing, null or empty gets no phone button, and one without a
 * profile_url no picture. Both edit and delete depend on the session's permissions for notes, not
 * on who wrote the note.
 */
@Component({
  selector: 'app-note-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateTimePipe, IonIcon, SwipeRow, TextPipe, WrittenPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('notes', 'delete')"
      [canEdit]="session.hasPermission('notes', 'edit')"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <div class="text written" [innerHTML]="row.description | written"></div>
        <div class="by">
          @if (row.profile_url; as source) {
            <img [src]="source" alt="" />
          }
          <span>{{ row.firstname }} {{ row.lastname }}</span>
          <span class="date">
            <bdi dir="ltr">
              @if (row.date_contacted; as contacted) {
                <button
                  type="button"
                  [attr.aria-label]="'lead_add_edit_datecontacted' | text"
                  (click)="showContact($event)"
                >
                  <ion-icon src="/assets/icon/phone.svg" aria-hidden="true" />
                </button>
                @if (isContactShown()) {
                  <output>{{ contacted | dateTimeFormat: 'datetime' }}</output>
                }
              }
              {{ row.dateadded | dateTimeFormat: 'datetime' }}
            </bdi>
          </span>
        </div>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .text {
      font-weight: 500;
      line-height: 1.375rem;
      overflow-wrap: anywhere;
    }
    .by {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--gap-2);
      margin-top: var(--gap-2);
      color: var(--muted);
      font-size: 0.8125rem;
    }
    img {
      width: 26px;
      height: 26px;
      border-radius: 50%;
    }
    /* Its place follows the card's direction, and what it says its own. */
    .date {
      position: relative;
      margin-inline-start: auto;
    }
    button {
      padding: 3px 5px;
      border: 1px solid var(--line);
      border-radius: 6px;
      background: none;
      color: var(--c-success-ink);
      vertical-align: middle;
    }
    output {
      position: absolute;
      inset-block-end: calc(100% + 4px);
      inset-inline-end: 0;
      padding: 6px 10px;
      border-radius: 8px;
      background: rgba(60, 60, 67, 0.85);
      color: #fff;
      text-align: center;
      white-space: nowrap;
    }
  `,
})
export class NoteListCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  readonly record = input.required<Note>();
  readonly list = input.required<RecordList<Note>>();
  /** Opens the note's editor. */
  readonly write = input.required<(note: Note) => void>();
  /**
   * A signal, because it is also changed by a listener on the document, outside the template:
   * under OnPush, that change alone wouldn't redraw the card.
   */
  protected readonly isContactShown = signal(false);

  /** Until the next tap, wherever that is. */
  protected showContact({ currentTarget }: Event): void {
    this.isContactShown.set(true);
    // The button was taken from the event at the start, since currentTarget is null again once the
    // dispatch is over. A tap may land on the icon inside it, hence contains. A tap on another
    // card's phone passes through, so this date hides and that one shows.
    const hide = (tap: Event) => {
      this.isContactShown.set(false);
      // On the same button, it would show it again.
      if ((currentTarget as HTMLElement).contains(tap.target as Node)) tap.stopPropagation();
    };
    // Capturing on the document comes before the button's own handler, which is why
    // stopPropagation can hold that back. The click handled now has already passed this phase, so
    // the listener waits for the next one, and once removes it after that.
    document.addEventListener('click', hide, { capture: true, once: true });
  }
}
