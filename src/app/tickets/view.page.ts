/*
 * Shows one opened ticket: a plate with its facts and buttons, tabs for replies, notes, reminders
 * and tasks, and the ways to answer it or change its status. `OpenedRecord` holds the ticket, and
 * the facts, the tabs and both actions take it from there. A reply is written in a sheet over the
 * page, a status is picked from a menu, and both hand their outcome back to `ticket`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { type TextKey, TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { answerTo } from '../records/api/answers';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { Screens } from '../records/screens';
import { tasksOf } from '../tasks/tasks-tab';
import type { Ticket } from './ticket';
import { TicketApiService } from './ticket-api.service';
import { TICKET } from './ticket-kind';
import { TicketThread } from './ticket-thread';

/** What the plate tells of a ticket. Only its status shows when there is none. */
const FACTS: [label: TextKey, field: keyof Ticket, shownWith?: keyof Ticket, color?: string][] = [
  ['priority', 'priority_name'],
  ['department', 'department_name'],
  ['service', 'service_name'],
  ['ticket_assigned', 'assigned_name', 'assigned', 'var(--c-secondary)'],
  ['ticket_dt_last_reply', 'lastreply_time_ago', 'lastreply', 'var(--c-success)'],
];

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, Plate, RecordScreen, TabContent, TextPipe, TicketThread],
  templateUrl: './view.page.html',
  styleUrl: './view.page.css',
})
export class ViewPage {
  private readonly api = inject(TicketApiService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);

  readonly id = input.required<Id>();
  /**
   * May be missing, unlike `id`. Code on this page reads `ticket.record()` instead, and has to
   * expect nothing there as well.
   */
  readonly record = input<Ticket>();

  protected readonly screens = new Screens(TICKET);
  /**
   * The order of the fields counts: `api` must be set before this, and `notes` and `tabs` below
   * need `ticket`. The page is handed over whole because its inputs can't be read yet.
   */
  protected readonly ticket = new OpenedRecord(TICKET, this.api, this, [
    'message',
    'ticket_replies',
  ]);
  protected readonly notes = notesOf(this.ticket, 'ticket', { label: 'ticket_single_add_note' });
  /**
   * The tasks get functions and not values, since reading the required `id` while the fields are
   * set up would throw.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'replies', label: 'ticket_single_add_reply' },
    this.notes,
    remindersOf(this.ticket, 'ticket', { label: 'reminder' }),
    tasksOf(
      () => ({ rel_type: 'ticket', rel_id: this.id() }),
      () => `${this.id()}-${this.ticket.record()?.subject}`,
    ),
  ];

  protected readonly facts = computed(() => {
    const ticket = this.ticket.record();
    if (!ticket) return [];
    // An id can come as the string '0', which is truthy, so `!!value` alone would take nobody for
    // somebody.
    const holds = (value: unknown) => !!value && !sameId(value, 0);
    // Without a `shownWith` a fact depends on its own field. With `assigned` at '0' the row is
    // left out even when `assigned_name` holds a text, and `lastreply_time_ago` needs a
    // `lastreply` in the same way.
    return FACTS.filter(([, field, shownWith = field]) => holds(ticket[shownWith])).map(
      ([label, field, , color]) => ({ label, color, value: ticket[field] as string }),
    );
  });

  /**
   * True only while the statuses are fetched, not while the chosen one is being saved.
   */
  private readonly isStatusLoading = signal(false);
  /**
   * Computed so that `isBusy` follows the signal; a plain array would keep its first value.
   */
  protected readonly buttons = computed<PlateButton[]>(() => [
    {
      label: 'edit_ticket',
      rank: 'edit',
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
    {
      label: 'ticket_dt_status',
      opensMenu: true,
      isBusy: this.isStatusLoading(),
      choose: () => this.openTicketStatus(),
    },
  ]);

  protected async addReply(): Promise<void> {
    const ticket = this.ticket.record();
    if (!ticket) return;
    const isSent = await this.overlays.full<true>(
      () => import('./ticket-reply.page').then((m) => m.TicketReplyPage),
      { ticket },
    );
    // The sheet gives true only for a reply that was sent. When it is closed otherwise, the ticket
    // is left as it is.
    if (isSent) await this.ticket.showSaved();
  }

  private async openTicketStatus(): Promise<void> {
    // Read before the wait below: the menu compares with the status that the ticket had when the
    // button was pressed.
    const ticket = this.ticket.record();
    if (!ticket) return;
    this.isStatusLoading.set(true);
    const statuses = await answerTo(this.api.getStatuses());
    // Set back ahead of the checks, so the button doesn't stay busy when one of them ends the
    // method.
    this.isStatusLoading.set(false);
    // The page may have been left while the statuses were on their way, and a menu would then open
    // over another screen. No answer and an empty list end here too.
    if (!statuses?.length || this.screens.isLeft) return;
    await this.menus.open(
      statuses.map(({ ticketstatusid, name }) => ({
        text: name,
        if: !sameId(ticketstatusid, ticket.status),
        choose: () => this.ticket.act(this.api.markAsStatus(ticketstatusid, this.id())),
      })),
    );
  }
}
