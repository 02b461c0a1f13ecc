import {
  ChangeDetectionStrategy,
  Component,
  effect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { type CrmConnection, nameOf } from '../../core/connections';
import { type ChatMessage, DatabaseService } from '../../core/database.service';
import { WrittenPipe } from '../../core/markup';
import { SettingsHelper } from '../../core/settings-helper';
import { type AuthRecord, SignIns } from '../../core/sign-ins';
import { threadKey } from '../../core/store-keys';
import { TextPipe } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import { type Id, readStored } from '../../core/values';
import { Preferences } from '../../phone/preferences';
import { answerTo } from '../../records/api/answers';
import { BOT } from './bot';
import { ChatService } from './chat.service';
import { formatInvoiceSummary } from './message-markup';
import { isOf, isOver, type Thread } from './thread';

/** Who asks, and where. Both come from one reading, so that a switch can't mix two installations. */
interface Asker {
  connection: CrmConnection;
  signIn: AuthRecord;
}

/** The conversation with the AI assistant, as a page or over another one. Signed out, it is empty. */
@Component({
  selector: 'app-chat',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonTextarea,
    IonToolbar,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './chat.page.html',
  styleUrl: './chat.page.css',
  host: { '[class.unsaved]': 'newMessage()' },
})
export class ChatPage {
  private readonly api = inject(ChatService);
  private readonly session = inject(AuthenticationService);
  private readonly signIns = inject(SignIns);
  private readonly settings = inject(SettingsHelper);
  private readonly preferences = inject(Preferences);
  private readonly database = inject(DatabaseService);
  private readonly toasts = inject(TavToastService);
  private readonly navigation = inject(NavController);
  private readonly frame = inject(IonModalToken, { optional: true });
  private readonly content = viewChild.required(IonContent);

  protected readonly bot = BOT;
  protected readonly format = formatInvoiceSummary;

  protected readonly asker = signal<Asker | undefined>(undefined);
  /** Also what comes to a question that was asked before this screen was last closed. */
  protected readonly messages = this.database.chat;
  protected readonly newMessage = signal('');
  protected readonly isMessageLoading = signal(false);
  private threadID = '';

  constructor() {
    void this.open();
    effect(() => {
      if (this.asker() && this.messages().length) this.scrollToBottom();
    });
    this.session.isAuthenticated
      .pipe(
        filter((isSignedIn) => isSignedIn === false),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.asker.set(undefined));
    // What somebody was typing as their sign-in expired waits for them.
    this.session.renewed.pipe(takeUntilDestroyed()).subscribe(() => void this.open());
  }

  protected async close(): Promise<void> {
    if (this.frame) await this.frame.dismiss();
    else await this.navigation.navigateBack('/admin/dashboard');
  }

  protected async sendMessage(): Promise<void> {
    const asker = this.asker();
    const text = this.newMessage();
    if (!asker || !text.trim()) return;
    this.add('me', text);
    this.newMessage.set('');
    this.isMessageLoading.set(true);
    const question = this.api.chat(this.threadID, text, this.userData(asker));
    const answer = await answerTo(question);
    this.isMessageLoading.set(false);
    // Whoever has signed out meanwhile leaves no answer behind.
    if (this.signIns.isOver(asker.signIn)) return;
    if (answer?.response) this.add('them', answer.response);
    else if (answer !== undefined) this.toasts.show(answer?.message ?? '', 'danger');
  }

  private async open(): Promise<void> {
    await this.session.ready;
    const connection = this.session.active();
    const signIn = connection && (await this.signIns.of(connection));
    if (!signIn) return;
    await this.database.initializePlugin().catch(noHistory);
    const key = threadKey(nameOf(connection));
    await this.resume(key, signIn.data.staffid);
    if (!this.threadID) void this.getThreadID(key, signIn);
    this.asker.set({ connection, signIn });
    if (!this.messages().length) {
      this.add('them', `Hi ${signIn.data.firstname}, what can i do for you today?`);
    }
  }

  /** Goes on with the last conversation. One that is over, or somebody else's, takes the whole history along. */
  private async resume(key: string, staffid: Id): Promise<void> {
    const thread = readStored<Thread>(await this.preferences.get(key));
    if (!thread || (!isOver(thread) && isOf(thread, staffid))) {
      this.threadID = thread?.thread_id ?? '';
      return;
    }
    await this.preferences.remove(key);
    await this.database.removeChat().catch(noHistory);
  }

  private async getThreadID(key: string, signIn: AuthRecord): Promise<void> {
    const note = (thread_id: string) => {
      const { staffid } = signIn.data;
      const thread: Thread = { thread_id, date: new Date().toISOString(), staffid };
      return this.preferences.set(key, JSON.stringify(thread));
    };
    // The assistant answers without a thread, too, and that is no business of the next one either.
    await note('');
    const answer = await answerTo(this.api.start());
    // The service has told the user of a failure.
    if (answer === undefined || this.signIns.isOver(signIn)) return;
    const thread_id = answer?.thread_id;
    if (!thread_id) return this.toasts.show(answer?.message ?? '', 'danger');
    this.threadID = thread_id;
    await note(thread_id);
  }

  private add(sender: ChatMessage['sender'], message: string): void {
    this.database.addChat(sender, message).catch(noHistory);
  }

  private userData({ connection, signIn }: Asker) {
    const site_url = `${connection.url}/`;
    const isActive = this.session.BASE_URL === connection.url;
    return {
      name: signIn.data.firstname,
      site_url,
      api_url: `${site_url}tav_ai_chatbot/`,
      token: signIn.token,
      key: signIn.key,
      secret_key: (isActive && this.settings.current()?.secret_key) || '',
    };
  }

  private scrollToBottom(): void {
    setTimeout(() => void this.content().scrollToBottom(100), 100);
  }
}

const noHistory = (error: unknown) => console.warn('The conversation is not kept', error);
