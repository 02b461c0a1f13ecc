/*
 * Shows a sheet in which a reply to a ticket is written, with its addresses, status and files, and
 * sends it. The form starts from the ticket that was handed in; a newer copy is fetched on
 * opening, and one more just before sending. Each time `follow` brings the status of that copy to
 * the form. The sheet's `save` event leads to `sendReply`, which leaves the sending to `editing`.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { map, switchMap } from 'rxjs';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { answerTo, offered } from '../records/api/answers';
import { DropZone } from '../records/attachments/drop-zone';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { fillUntouched, text } from '../records/fields/controls';
import { RichTextField } from '../records/fields/rich-text-field';
import { TextField } from '../records/fields/text-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Ticket } from './ticket';
import { TicketApiService } from './ticket-api.service';

/** Answers a ticket. It closes with true when the server has sent the reply. */
@Component({
  selector: 'app-ticket-reply',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    DropZone,
    ReactiveFormsModule,
    RichTextField,
    SheetEditor,
    TextField,
    TextPipe,
  ],
  template: `
    <app-sheet-editor
      [isFull]="true"
      [formGroup]="form"
      [editing]="editing"
      [title]="('reply_to' | text) + ' ' + ticket().subject"
      (save)="sendReply()"
    >
      <app-text-field name="email" label="ticket_pipe_email_to" type="email" />
      <app-text-field name="cc" label="cc" type="email" />
      <app-rich-text-field
        [record]="ticket().ticketid"
        name="message"
        label="ticket_pipe_message"
      />
      <app-choice-field name="status" label="ticket_dt_status" [choices]="statuses()" />
      <app-drop-zone
        label="ticket_add_attachments"
        [(files)]="files"
        (added)="form.markAsDirty()"
      />
    </app-sheet-editor>
  `,
})
export class TicketReplyPage {
  private readonly api = inject(TicketApiService);
  protected readonly editing = new SheetEditing();

  readonly ticket = input.required<Ticket>();

  protected readonly statuses = offered(
    this.api.getStatuses().pipe(map((rows) => choicesFrom(rows, 'ticketstatusid', 'name'))),
  );
  /**
   * Files live outside the form group, so adding one doesn't make the form dirty by itself: the
   * template marks it by hand.
   */
  protected readonly files = signal<readonly File[]>([]);
  /** What holds nothing isn't sent; what somebody has emptied is. */
  protected readonly form = new FormGroup({
    message: text(),
    email: new FormControl<string | null>(null),
    cc: new FormControl<string | null>(null),
    ticketid: new FormControl<Id | null>(null),
    status: new FormControl<Id | null>(null),
  });

  /** The ticket as it is by now: a reply must not take back what a colleague has made of its status. */
  private readonly latest = signal<Ticket | undefined>(undefined);

  /**
   * `latest` is empty until the newer copy is there, so the effect first works with the ticket
   * handed in. It reads `statuses` too, through `follow`, so the list and the copy may arrive in
   * either order.
   */
  constructor() {
    // A status that nobody can see or change isn't sent.
    effect(() => this.follow(this.latest() ?? this.ticket()));
  }

  async ngOnInit(): Promise<void> {
    const { ticketid, ticket_email, cc } = this.ticket();
    // `||` turns an empty address into null, which `partsOf` leaves out. A field that is emptied
    // later holds '' and goes out as `cc=`.
    this.form.patchValue({ ticketid, email: ticket_email || null, cc: cc || null });
    // The form is filled before this wait and can be used meanwhile. If no ticket comes back, the
    // effect stays with the one handed in.
    this.latest.set(await answerTo(this.api.get(ticketid, true)));
  }

  protected async sendReply(): Promise<void> {
    const { ticketid } = this.ticket();
    // The reply waits for this read: if it fails, `switchMap` passes the error on and `addReply`
    // isn't called.
    const reply = this.api.get(ticketid).pipe(
      switchMap((ticket) => {
        // This has to come before the form is read, as it may still change the status that is
        // sent.
        this.follow(ticket);
        const value = { ...this.form.getRawValue(), attachments: this.files() };
        return this.api.addReply(ticketid, value);
      }),
    );
    await this.editing.save(reply);
  }

  private follow({ status }: Ticket): void {
    // While there are no statuses to choose from, the control keeps its null, and `partsOf` drops
    // it.
    if (this.statuses().length) fillUntouched(this.form, { status });
  }
}
