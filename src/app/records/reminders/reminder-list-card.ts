/*
 * Shows one reminder as a swipeable row: a dot for sent or waiting, its date, the person's name
 * and the description. Editing hands the row to the function given as an input, so the card
 * needn't know how the editor opens. Deleting goes to RowActions together with the list, since the
 * row has to be dealt with there too. Both swipe actions depend on the session's permissions.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../../core/authentication.service';
import { DateTimePipe } from '../../core/formats/pipes';
import { WrittenPipe } from '../../core/markup';
import { TextPipe } from '../../core/texts';
import { isOn } from '../../core/values';
import type { RecordList } from '../list/record-list';
import { RowActions } from '../list/row-actions';
import { SwipeRow } from '../list/swipe-row';
import type { Reminder } from './reminder-api.service';

/**
 * Editing and deleting are separate permissions, so a row may offer just one of them. The dot
 * tells its state by colour alone, hence its role and label for screen readers; the photo's empty
 * alt makes them skip it.
 */
@Component({
  selector: 'app-reminder-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateTimePipe, SwipeRow, TextPipe, WrittenPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('reminders', 'delete')"
      [canEdit]="session.hasPermission('reminders', 'edit')"
      (edit)="set()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <img class="row-photo" [src]="row.profile_url" alt="" loading="lazy" />
      <div class="words">
        <h2 class="row-title">
          <span
            class="dot"
            role="img"
            [class.sent]="isSent()"
            [attr.aria-label]="(isSent() ? 'sent' : 'waiting') | text"
          ></span>
          <bdi>{{ row.date | dateTimeFormat: 'datetime' }}</bdi>
        </h2>
        <p class="row-line">{{ row.firstname }} {{ row.lastname }}</p>
        <div class="text written" [innerHTML]="row.description | written"></div>
      </div>
    </app-swipe-row>
  `,
  styles: `
    img {
      width: 40px;
      height: 40px;
    }
    .dot {
      display: inline-block;
      width: 8px;
      height: 8px;
      margin-inline-end: 4px;
      border-radius: 50%;
      background: var(--c-danger-ink);
      vertical-align: 2px;
    }
    .dot.sent {
      background: var(--c-primary);
    }
    .text {
      margin-top: 2px;
      font-size: 0.9375rem;
      line-height: 1.25rem;
      overflow-wrap: anywhere;
    }
  `,
})
export class ReminderListCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Reminder>();
  /**
   * The list that holds this record; it is needed only to pass on when the row is deleted.
   */
  readonly list = input.required<RecordList<Reminder>>();
  /** Opens the reminder's editor. */
  readonly set = input.required<(reminder: Reminder) => void>();

  /**
   * Drives both the dot's colour and its spoken label, so the two can't disagree.
   */
  protected readonly isSent = computed(() => isOn(this.record().isnotified));
}
