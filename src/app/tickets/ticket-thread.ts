/*
 * Shows a ticket's conversation: the opening message and the replies, with their writers, dates,
 * texts and files. `entries` brings both into one list of the same shape, so a single loop in the
 * template can draw them. Nothing is loaded for it here: the replies come inside the ticket, and
 * another ticket object gives another list. A click on a file goes to the download service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { CommonHelper } from '../core/common-helper';
import { DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import { isOn, type Written } from '../core/values';
import { DownloadApiService } from '../records/attachments/download-api.service';
import { contactOf, type Ticket, type TicketMessage } from './ticket';

/**
 * The opening has no `isReply`, and so no 'to' before its address.
 */
interface Entry extends TicketMessage {
  author?: Written;
  isReply?: boolean;
}

/** Everything that was written on a ticket, in the order that the CRM is set to. */
@Component({
  selector: 'app-ticket-thread',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe, WrittenPipe],
  template: `
    @let address = ticket().ticket_email ?? ticket().email;
    @for (entry of entries(); track $index) {
      <article [class.theirs]="entry.admin === null">
        @if (entry.profile_image; as source) {
          <img class="row-photo" [src]="source" alt="" loading="lazy" />
        } @else {
          <span class="row-photo row-letter on-gradient" aria-hidden="true">
            {{ ('' + (entry.from_name ?? '')).charAt(0).toUpperCase() }}
          </span>
        }
        <div class="words">
          <h2>{{ entry.author }}</h2>
          @if (address) {
            <p class="small">
              @if (entry.isReply) {
                {{ 'to' | text }}
              }
              <bdi>"{{ address }}"</bdi>
            </p>
          }
          <p class="small">
            <bdi>{{ entry.date }}</bdi>
          </p>
          <div class="message written" [innerHTML]="entry.message | written"></div>
          @for (file of entry.attachments; track file.id) {
            <button type="button" (click)="downloads.open('ticket', file.id, file)">
              <img [src]="pictures.getMimeIcon(file.filetype)" alt="" />
              <bdi>{{ file.file_name }}</bdi>
            </button>
            @if (isOn(file.is_image) && file.src) {
              <img class="picture" [src]="file.src" alt="" loading="lazy" />
            }
          }
        </div>
      </article>
    }
  `,
  styleUrl: './ticket-thread.css',
})
export class TicketThread {
  /**
   * A pipe that is called from code has to come from an injector; an entry in `imports` alone
   * wouldn't provide it.
   */
  private readonly dates = inject(DateTimePipe);
  protected readonly downloads = inject(DownloadApiService);
  protected readonly pictures = inject(CommonHelper);
  /**
   * Templates reach only the members of their class, so the imported function is made one.
   */
  protected readonly isOn = isOn;

  readonly ticket = input.required<Ticket>();

  protected readonly entries = computed<Entry[]>(() => {
    const ticket = this.ticket();
    // Without `ticket_replies` both stay undefined, and the opening stands alone.
    const { order_by, data } = ticket.ticket_replies ?? {};
    // `||` and not `??`: an empty `from_name` gives way to the contact's name as well.
    const author = ticket.from_name || contactOf(ticket);
    const replies = (data ?? []).map((reply) => ({
      ...reply,
      author: reply.submitter,
      isReply: true,
    }));
    // A missing order counts as ascending. The replies aren't sorted here but keep the order they
    // came in; just the opening changes ends. With replies A and B this gives opening, A, B, and
    // for 'desc' A, B, opening.
    if (order_by !== 'desc') return [{ ...ticket, author }, ...replies];
    // Replies come with their dates as they are to be read. Here the opening's would stand out.
    const date = this.dates.transform(ticket.date, 'datetime');
    // `date` must stand after the spread, or the ticket's own would overwrite the formatted one.
    return [...replies, { ...ticket, author, date }];
  });
}
