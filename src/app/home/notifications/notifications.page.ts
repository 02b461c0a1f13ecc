/*
 * Shows the notifications page by page and lets them be opened or marked as read. RecordList asks
 * for rows through the search function given to it, and the template works on that list. Marking
 * one notification changes its row in place, while marking all has the list show what was saved
 * and then clears the phone's tray. Both wait for the server's answer first, so a refused change
 * never appears on the screen.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { rewriteCrmLink } from '../../core/crm-links';
import { WrittenPipe } from '../../core/markup';
import { TextPipe } from '../../core/texts';
import { isOn } from '../../core/values';
import { Push } from '../../phone/push';
import { answerTo } from '../../records/api/answers';
import { isRefusal } from '../../records/api/record-api.service';
import { RecordList } from '../../records/list/record-list';
import { RecordListComponent, RowOf } from '../../records/list/record-list.component';
import { isAccepted, Requests } from '../../records/api/requests';
import { SwipeRow } from '../../records/list/swipe-row';
import { kindOf, type Notification } from './notification';
import { NotificationApiService } from './notification-api.service';

@Component({
  selector: 'app-notifications',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    RecordListComponent,
    RowOf,
    SwipeRow,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './notifications.page.html',
  styleUrl: './notifications.page.css',
})
export class NotificationsPage {
  private readonly api = inject(NotificationApiService);
  private readonly requests = inject(Requests);
  private readonly navigation = inject(NavController);
  private readonly push = inject(Push);

  /**
   * The type is written out because the initializer mentions the list itself, and TypeScript can't
   * infer a type from that. Using it inside search is fine as long as search isn't called before
   * the field is assigned.
   */
  protected readonly list: RecordList<Notification> = new RecordList<Notification>({
    api: {
      search: (query = {}) => {
        // Old rows are out of sight while the first page is read anew.
        if (query.offset === 0) this.list.isLoading.set(true);
        return this.api.get(query);
      },
    },
    key: 'id',
    limit: 15,
  });

  /**
   * Templates reach members of the class, not imports, hence these two fields.
   */
  protected readonly isOn = isOn;
  protected readonly kindOf = kindOf;

  constructor() {
    void this.list.open();
  }

  /** A link may lead to a screen that this app doesn't have; then the list stays. */
  protected view({ link }: Notification): void {
    // Null or a missing link makes a tap do nothing.
    if (typeof link !== 'string') return;
    this.navigation.navigateForward(rewriteCrmLink(link)).catch(console.warn);
  }

  protected async markAsReadUnread({ id, isread }: Notification): Promise<void> {
    // The new state is the opposite of the shown one: a read notification sends 0, an unread one
    // 1. The same number goes into the row afterwards, so list and server agree.
    const action = isOn(isread) ? 0 : 1;
    const answer = await answerTo(this.api.markAsReadUnread(id, action));
    // A refusal is told and leaves the row as it was. An undefined answer changes nothing either,
    // and nothing is told here.
    if (isRefusal(answer)) this.requests.tell(answer);
    else if (answer !== undefined) this.list.change(id, { isread: action });
  }

  protected async markAllRead(): Promise<void> {
    this.list.isLoading.set(true);
    const answer = await answerTo(this.api.markAllRead());
    // When the answer isn't accepted, the loading state set above has to be taken back here, as no
    // reload follows that could end it.
    if (!isAccepted(answer)) return this.list.isLoading.set(false);
    // The tray comes last: if showing the saved state fails, its notifications stay.
    await this.list.showSaved();
    await this.push.clearTray();
  }
}
