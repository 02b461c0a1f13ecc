import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Overlays } from '../../records/overlays';
import { BOT } from './bot';

/** The way to the assistant. */
@Component({
  selector: 'app-assistant-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <button class="on-gradient" type="button" [attr.aria-label]="bot" (click)="openChat()">
      <ion-icon src="/assets/icon/assistant.svg" aria-hidden="true" />
    </button>
  `,
  styles: `
    button {
      display: grid;
      place-items: center;
      width: 44px;
      height: 44px;
      padding: 0;
      border: 0;
      border-radius: 50%;
      font-size: 24px;
    }
  `,
})
export class AssistantButton {
  private readonly overlays = inject(Overlays);
  protected readonly bot = BOT;

  protected async openChat(): Promise<void> {
    await this.overlays.full(() => import('./chat.page').then((m) => m.ChatPage));
  }
}
