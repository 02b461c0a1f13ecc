import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';
import { Appearance } from '../core/appearance';
import { DatabaseService } from '../core/database.service';
import { TavToastService } from '../core/toast.service';
import { UpdateService } from '../core/update.service';
import { IconBadge } from '../phone/icon-badge';
import { InstalledApp } from '../phone/installed-app';
import { Network } from '../phone/network';
import { Phone } from '../phone/phone';

/** What happens once at every start, beside the screens. Nothing here holds them up. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly router = inject(Router);
  private readonly appearance = inject(Appearance);
  private readonly network = inject(Network);
  private readonly toasts = inject(TavToastService);
  private readonly phone = inject(Phone);
  private readonly chats = inject(DatabaseService);
  private readonly updates = inject(UpdateService);
  private readonly badge = inject(IconBadge);
  private readonly app = inject(InstalledApp);

  run(): void {
    void this.appearance.applyStored();
    void this.hideSplashBehindFirstScreen();
    void this.announceNetwork();
    void this.phone.ready().then(() => {
      this.chats.initializePlugin().catch((error) => console.error('No chat store', error));
      void this.updates.checkForUpdate();
    });
    this.badge.askPermission().catch((error) => console.warn('No icon badge', error));
  }

  private async hideSplashBehindFirstScreen(): Promise<void> {
    await firstValueFrom(
      this.router.events.pipe(filter((event) => event instanceof NavigationEnd)),
    );
    requestAnimationFrame(() => void this.app.hideSplash());
  }

  private async announceNetwork(): Promise<void> {
    const announce = (connected: boolean) =>
      this.toasts.showConnection(
        connected ? 'Your internet connection was restored' : 'You are currently offline',
        connected,
      );
    this.network.changes.subscribe(announce);
    if (!(await this.network.isConnected())) announce(false);
  }
}
