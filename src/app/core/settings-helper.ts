import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import { AuthenticationService } from './authentication.service';
import { CommonApiService } from './common-api.service';
import { UpdateService } from './update.service';
import type { Flag } from './values';

export interface SalesSettings {
  decimal_separator?: string;
  thousand_separator?: string;
  remove_decimals_on_zero?: Flag;
  invoices?: { show_credits_applied_on_invoice?: Flag };
}

/** The CRM's own settings, passed on whole; these are the members that the app reads. */
export interface CrmSettings {
  sales?: SalesSettings;
  localization?: { dateformat?: string; time_format?: string };
  get_activated?: {
    vandrix?: { headers?: { version?: string } };
    ai_lead_manager?: { activated?: Flag };
  };
  orvane_current_version?: string | number;
  secret_key?: string;
  next_invoice_number?: string;
  next_estimate_number?: string;
  next_credit_note_number?: string;
  invoice_prefix?: string;
  estimate_prefix?: string;
  credit_note_prefix?: string;
  predefined_clientnote_invoice?: string;
  predefined_terms_invoice?: string;
  predefined_clientnote_estimate?: string;
  predefined_terms_estimate?: string;
  predefined_clientnote_credit_note?: string;
  predefined_terms_credit_note?: string;
}

@Injectable({ providedIn: 'root' })
export class SettingsHelper {
  private readonly api = inject(CommonApiService);
  private readonly session = inject(AuthenticationService);
  private readonly updates = inject(UpdateService);
  /** The address of the installation that the settings belong to. */
  owner?: string;

  readonly settings = new BehaviorSubject<CrmSettings | null>(null);
  readonly current = toSignal(this.settings, { requireSync: true });

  private readonly isSettled = new BehaviorSubject(false);

  get(): void {
    const asked = this.session.BASE_URL;
    if (asked !== this.owner) this.isSettled.next(false);
    this.api.settings().subscribe({
      next: (settings) => {
        if (asked !== this.session.BASE_URL) return;
        this.owner = asked;
        this.settings.next(settings);
        this.isSettled.next(true);
        this.updates.checkModuleUpdate(settings);
      },
      // Another installation's numbers and secrets are worse than none.
      error: () => {
        if (this.owner !== this.session.BASE_URL) this.settings.next(null);
        this.isSettled.next(true);
      },
    });
  }

  /** Editors wait for this with dates, which they hold in the CRM's own format. False while that is unknown. */
  async settled(): Promise<boolean> {
    await firstValueFrom(this.isSettled.pipe(filter(Boolean)));
    return this.current() !== null;
  }

  /** Whether the CRM itself is at least this version. Unknown counts as no. */
  reaches(version: number): boolean {
    return Number(this.current()?.orvane_current_version) >= version;
  }
}
