import { inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { AuthenticationService } from './authentication.service';
import { CommonApiService, holdsSomething, type Refusal } from './common-api.service';
import { StorageService } from './storage.service';
import { UpdateService } from './update.service';
import type { Flag } from './values';

export interface SalesSettings {
  decimal_separator?: string;
  thousand_separator?: string;
  remove_decimals_on_zero?: Flag;
  invoices?: { show_credits_applied_on_invoice?: Flag };
}

/** How a CRM writes dates and amounts. */
export interface Formats {
  sales?: SalesSettings;
  localization?: { dateformat?: string; time_format?: string | number };
}

/** The CRM's own settings, passed on whole; these are the members that the app reads. */
export interface CrmSettings extends Formats {
  get_activated?: {
    vandrix?: { headers?: { version?: string | number } };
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
  private readonly storage = inject(StorageService);
  /** The address of the installation that the settings belong to. */
  owner?: string;

  readonly settings = new BehaviorSubject<CrmSettings | null>(null);
  readonly current = toSignal(this.settings, { requireSync: true });

  /** What screens write by: what the CRM said the last time, until it has said so anew. */
  readonly formats = signal<Formats | null>(null);

  private request?: { owner?: string; answer: Promise<boolean> };

  /** Asks anew, for numbers that have gone up. Whoever begins to write isn't told again that the module is old. */
  get(isWriting = false): void {
    void this.ask(isWriting);
  }

  /** Whether there are any of the active installation. Screens follow it. */
  isKnown(): boolean {
    return !!this.current() && this.owner === this.session.BASE_URL;
  }

  /**
   * Editors wait for this with dates, which they hold in the CRM's own format. Settings that are missing are
   * asked for again; false when they can't be had.
   */
  async settled(): Promise<boolean> {
    const owner = this.session.BASE_URL;
    if (this.isKnown()) return true;
    return this.request && this.request.owner === owner ? this.request.answer : this.ask();
  }

  private ask(isWriting = false): Promise<boolean> {
    const owner = this.session.BASE_URL;
    if (!this.isKnown()) void this.recall(owner);
    const answer = firstValueFrom(this.api.settings()).then(
      (settings) => this.take(settings, owner, isWriting),
      () => this.take(null, owner),
    );
    const request = (this.request = { owner, answer });
    void answer.then(() => {
      if (request === this.request) this.request = undefined;
    });
    return answer;
  }

  private get formatsKey(): string {
    return `${this.session.IDENTIFIER}-formats`;
  }

  private async recall(owner?: string): Promise<void> {
    const key = this.formatsKey;
    const stored =
      this.storage.getRecent<Formats>(key) ?? (await this.storage.getObject<Formats>(key));
    if (owner === this.session.BASE_URL && !this.isKnown()) this.formats.set(stored);
  }

  private take(settings: CrmSettings | Refusal | null, owner?: string, isWriting = false): boolean {
    if (owner !== this.session.BASE_URL) return false;
    if (holdsSomething<CrmSettings>(settings)) {
      this.owner = owner;
      this.settings.next(settings);
      const formats = { sales: settings.sales, localization: settings.localization };
      this.formats.set(formats);
      void this.storage.setObject(this.formatsKey, formats);
      if (!isWriting) this.updates.checkModuleUpdate(settings);
    } else if (this.owner !== owner) {
      // Another installation's numbers and secrets are worse than none.
      this.settings.next(null);
    }
    return this.isKnown();
  }

  /** Whether the CRM itself is at least this version. Unknown counts as no. */
  reaches(version: number): boolean {
    return this.version() >= version;
  }

  /** Whether it is older than that. Unknown counts as no here, too. */
  isBelow(version: number): boolean {
    return this.version() < version;
  }

  private version(): number {
    return Number(this.current()?.orvane_current_version || NaN);
  }
}
