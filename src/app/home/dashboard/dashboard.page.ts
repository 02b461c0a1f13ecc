import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { AuthenticationService } from '../../core/authentication.service';
import { TextPipe } from '../../core/texts';

@Component({
  selector: 'app-dashboard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButtons, IonContent, IonHeader, IonMenuButton, IonTitle, IonToolbar, TextPipe],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-menu-button /></ion-buttons>
        <ion-title>{{ 'dashboard' | text }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <h1 class="display">{{ 'hello_name' | text: { name: name() } }}</h1>
    </ion-content>
  `,
  styles: `
    .display {
      padding: var(--gap-6) var(--gap-4);
    }
  `,
})
export class DashboardPage {
  private readonly session = inject(AuthenticationService);
  protected readonly name = computed(() => this.session.auth?.data.firstname ?? '');
}
