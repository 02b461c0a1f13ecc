import { inject, Injectable } from '@angular/core';
import { AuthenticationService } from '../../core/authentication.service';
import type { Id } from '../../core/values';
import { WebBrowser } from '../../phone/web-browser';

/** The page on which a customer sees a record, as `invoice/7/<hash>` on the CRM's own address. */
@Injectable({ providedIn: 'root' })
export class CustomerPage {
  private readonly session = inject(AuthenticationService);
  private readonly browser = inject(WebBrowser);

  async open(...way: Id[]): Promise<void> {
    const home = (this.session.BASE_URL ?? '').replace(/\/+$/, '');
    await this.browser.open([home, ...way.map(encodeURIComponent)].join('/'));
  }
}
