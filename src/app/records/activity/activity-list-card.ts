/*
 * Draws the log of a record as a timeline and lets the user show entries to the customer or delete
 * them. The entries are a model shared with the parent: both change and delete put a new array in
 * place of the old one, so the parent learns of it. The switch is there only if show is given, and
 * the delete button only if isType is set and the user may delete invoices, for estimates too. The
 * switch is handed its request and change just records the result, whereas delete sends its
 * request itself.
 */
import { ChangeDetectionStrategy, Component, inject, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { Observable } from 'rxjs';
import { TavAlertService } from '../../core/alert.service';
import { AuthenticationService } from '../../core/authentication.service';
import { WrittenPipe } from '../../core/markup';
import { TextPipe } from '../../core/texts';
import { type Flag, type Id, isOn } from '../../core/values';
import { answerTo } from '../api/answers';
import { MiscApiService } from '../api/misc-api.service';
import type { ApiResult } from '../api/record-api.service';
import { isAccepted } from '../api/requests';
import { StatusSwitch } from '../list/status-switch';

export interface ActivityEntry {
  /**
   * Has to be unique within the list: the rows are tracked by it, and change and delete find their
   * entry by it with strict equality.
   */
  id: Id;
  /**
   * Shown as it comes, without a pipe, so it does not move on while the screen stays open.
   */
  time_ago: string;
  full_name: string;
  /**
   * Null, missing or empty means that no picture is drawn.
   */
  profile_url?: string | null;
  /**
   * Passes through the written pipe into innerHTML, so it may hold markup, while the name and the
   * time are shown as plain text.
   */
  description: string;
  /**
   * Read through isOn, which decides which of the two texts above the switch can be seen.
   */
  visible_to_customer?: Flag;
}

/** Shows an entry to the customer, or hides it. */
export type ShowEntry = (id: Id, status: 0 | 1) => Observable<ApiResult>;

/** What happened to a record, as a timeline in the server's order. */
@Component({
  selector: 'app-activity-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, StatusSwitch, TextPipe, WrittenPipe],
  template: `
    <ol>
      @for (entry of activities(); track entry.id) {
        <li>
          <div class="words">
            <h2 class="small">
              <bdi>{{ entry.time_ago }}</bdi>
            </h2>
            @if (entry.profile_url; as source) {
              <img [src]="source" alt="" loading="lazy" />
            }
            <strong>{{ entry.full_name }}</strong>
            <div [innerHTML]="entry.description | written"></div>
          </div>
          @if (show()) {
            <div class="row-end">
              @let isShown = isOn(entry.visible_to_customer);
              <span class="small deed">
                <span [class.untold]="isShown">{{ 'show_to_customer' | text }}</span>
                <span [class.untold]="!isShown">{{ 'hide_from_customer' | text }}</span>
              </span>
              <app-status-switch
                label="show_to_customer"
                [active]="entry.visible_to_customer"
                [request]="(status) => show()!(entry.id, status)"
                (changed)="change(entry, { visible_to_customer: $event })"
              />
            </div>
          }
          @if (isType() && session.hasPermission('invoices', 'delete')) {
            <button type="button" [attr.aria-label]="'_delete' | text" (click)="delete(entry)">
              <ion-icon name="close-outline" aria-hidden="true" />
            </button>
          }
        </li>
      }
    </ol>
  `,
  styles: `
    ol {
      margin: 0;
      padding: var(--gap-4);
      list-style: none;
    }
    li {
      position: relative;
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      padding-inline-start: 26px;
      padding-bottom: var(--gap-6);
      line-height: 1.375rem;
      overflow-wrap: anywhere;
    }
    li::before,
    li:not(:last-child)::after {
      position: absolute;
      background: var(--c-primary);
      content: '';
    }
    li::before {
      inset-block-start: 4px;
      inset-inline-start: 0;
      width: 10px;
      height: 10px;
      border-radius: 50%;
    }
    li:not(:last-child)::after {
      inset-block: 4px -4px;
      inset-inline-start: 4px;
      width: 2px;
    }
    /* With large letters, the switch gives way to the words. */
    .words {
      flex-basis: 50%;
    }
    .row-end {
      max-width: max(45%, 8rem);
    }
    /* Either text takes the room of the longer one, so the switch under them stays where it was tapped. */
    .deed {
      display: grid;
      align-items: end;
    }
    .deed > span {
      grid-area: 1 / 1;
    }
    .untold {
      visibility: hidden;
    }
    h2 {
      margin: 0 0 4px;
      color: var(--muted);
      text-transform: uppercase;
    }
    img {
      float: inline-start;
      width: 30px;
      height: 30px;
      margin-inline-end: var(--gap-2);
      border-radius: 50%;
      object-fit: cover;
    }
    button {
      flex: none;
      width: 44px;
      height: 44px;
      margin-inline-end: -12px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--c-danger-ink);
      font-size: 20px;
    }
  `,
})
export class ActivityListCard {
  private readonly api = inject(MiscApiService);
  private readonly alerts = inject(TavAlertService);
  /**
   * Not private like the two services above, because the template asks it for the permission.
   */
  protected readonly session = inject(AuthenticationService);
  /**
   * A template reaches only members of its component, so the imported function needs a field here.
   */
  protected readonly isOn = isOn;

  /**
   * A model instead of an input, because the card itself writes to it.
   */
  readonly activities = model.required<ActivityEntry[]>();
  /**
   * The sales document whose entries these are. Others, such as a lead's, have ids of their own, which
   * mean a different entry to the call that deletes.
   */
  readonly isType = input<'invoice' | 'estimate'>();

  /** Where the customer may see the log, each entry has a switch for it. */
  readonly show = input<ShowEntry>();

  /**
   * Copies the entry with the same id and lays the changes over it. Of entries 4, 5 and 6, a
   * change to 5 keeps the objects 4 and 6 and makes a new 5, which leaves the order as it was. An
   * id that is no longer in the list changes no entry.
   */
  protected change(changed: ActivityEntry, changes: Partial<ActivityEntry>): void {
    this.activities.update((entries) =>
      entries.map((entry) => (entry.id === changed.id ? { ...entry, ...changes } : entry)),
    );
  }

  /**
   * The entry stays in the list until the server has accepted the deletion, so a cancelled
   * question or a refusal leaves the timeline as it was.
   */
  protected async delete(deleted: ActivityEntry): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    // The call gets the id alone, without the kind of document, which is why the button depends on
    // isType.
    const answer = await answerTo(this.api.deleteSaleActivity(deleted.id));
    if (!isAccepted(answer)) return;
    // Works on the list as it stands after both waits, so a switch turned in the meantime keeps
    // its new state.
    this.activities.update((entries) => entries.filter((entry) => entry.id !== deleted.id));
  }
}
