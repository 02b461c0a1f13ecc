import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { AuthenticationService } from '../../core/authentication.service';
import type { Id } from '../../core/values';
import { AddButton } from '../add-button';
import { RecordList } from '../record-list';
import { RecordListComponent, RowOf } from '../record-list.component';
import { type Reminder, ReminderApiService, type ReminderOwner } from './reminder-api.service';
import { ReminderListCard } from './reminder-list-card';
import { setReminder } from './set-reminder';

/** The reminders on any record. */
@Component({
  selector: 'app-reminders-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AddButton, RecordListComponent, ReminderListCard, RowOf],
  template: `
    <app-record-list [list]="list" [isAvatar]="true">
      <app-reminder-list-card
        *appRowOf="list; let reminder"
        [reminder]="reminder"
        [list]="list"
        (edit)="set(reminder)"
      />
      @if (canAdd() && session.hasPermission('reminders', 'create')) {
        <app-add-button label="reminder" (click)="set()" />
      }
    </app-record-list>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RemindersTab {
  private readonly api = inject(ReminderApiService);
  private readonly modals = inject(ModalController);
  protected readonly session = inject(AuthenticationService);

  readonly rel_type = input.required<ReminderOwner>();
  readonly rel_id = input.required<Id>();
  /** False while the record around the tab has not arrived. */
  readonly canAdd = input(true);
  /** A new reminder may change the record that carries it. */
  readonly saved = output();

  /** For the header of the record around it, which searches the open tab. */
  readonly list = new RecordList<Reminder>({
    api: {
      search: (query) => this.api.get(this.rel_id(), this.rel_type(), query),
      delete: (id) => this.api.delete(id),
    },
    key: 'id',
    isTab: true,
  });

  ngOnInit(): void {
    void this.list.reload();
  }

  protected async set(reminder?: Reminder): Promise<void> {
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id(), reminder };
    if (!(await setReminder(this.modals, about))) return;
    if (!reminder) this.saved.emit();
    await this.list.reload(true);
  }
}
