import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { AuthenticationService } from './authentication.service';
import { CommonApiService, holdsSomething, type Refusal } from './common-api.service';
import { later } from './first-screen';
import { StorageService } from './storage.service';
import { TavToastService } from './toast.service';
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

/** How much longer than for its record an editor waits for news of settings that are known already. */
const GRACE = 1000;

@Injectable({ providedIn: 'root' })
export class SettingsHelper {
  private readonly api = inject(CommonApiService);
  private readonly session = inject(AuthenticationService);
  private readonly updates = inject(UpdateService);
  private readonly storage = inject(StorageService);
  private readonly toasts = inject(TavToastService);

  /** What each installation has said, by its address: another one's words and dates are worse than none. */
  private readonly heard = signal<Record<string, CrmSettings>>({});
  /** Those of the active installation. Until they have come, there are none. */
  readonly current = computed(() => this.heard()[this.owner] ?? null);
  readonly settings = toObservable(this.current);

  private readonly remembered = signal<Record<string, Formats | null>>({});
  /** What screens write by: what the CRM said the last time, until it has said so anew. */
  readonly formats = computed<Formats | null>(
    () => this.current() ?? this.remembered()[this.formatsKey] ?? null,
  );

  private asked = 0;
  private answered = 0;
  private request?: { owner: string; answer: Promise<boolean> };
  /** Why there are none. */
  private refusal?: Refusal;

  private get owner(): string {
    return this.session.BASE_URL ?? '';
  }

  private get formatsKey(): string {
    return `${this.session.IDENTIFIER}-formats`;
  }

  constructor() {
    // Screens that stay open write as the next installation does from the moment that it is the active one.
    effect(() => void this.recall(this.formatsKey));
  }

  private async recall(key: string): Promise<void> {
    const formats = await this.storage.getObject<Formats>(key);
    this.remembered.update((remembered) => ({ ...remembered, [key]: formats }));
  }

  /** Asks anew, for numbers that have gone up. Whoever begins to write isn't told again that the module is old. */
  get(isWriting = false): void {
    void this.ask(isWriting);
  }

  /** Whether there are any of the active installation. Screens follow it. */
  isKnown(): boolean {
    return !!this.current();
  }

  /**
   * Editors wait for this with dates, which they hold in the CRM's own format. Settings that are missing are
   * asked for again; false when they can't be had. Whoever begins to write hears why, and has them read anew, beside
   * the record if there is one: the app may be open for days, and a date in a former format arrives as another one.
   */
  async settled(isWriting = false, reading?: Promise<unknown>): Promise<boolean> {
    if (isWriting && this.isKnown()) return this.ask(isWriting, reading);
    const isAsked = this.request?.owner === this.owner;
    const isSettled = await (isAsked ? this.request!.answer : this.isKnown() || this.ask());
    if (isWriting && !isSettled && this.refusal) {
      this.toasts.show(this.refusal.message ?? '', 'danger');
    }
    return isSettled;
  }

  private ask(isWriting = false, reading = Promise.resolve<unknown>(null)): Promise<boolean> {
    const { owner } = this;
    const turn = ++this.asked;
    const hearing = firstValueFrom(this.api.settings(), { defaultValue: undefined })
      .catch((text): Refusal => ({ status: false, message: String(text) }))
      // Nobody answers whoever has signed out.
      .then((answer) => {
        if (answer !== undefined && owner === this.owner) this.take(answer, turn, isWriting);
      });
    // What is known holds on when the network is too weak for news.
    const patience = this.isKnown() ? reading.then(() => later(GRACE)) : hearing;
    const answer = Promise.race([hearing, patience]).then(
      () => owner === this.owner && this.isKnown(),
    );
    const request = (this.request = { owner, answer });
    void answer.then(() => {
      if (request === this.request) this.request = undefined;
    });
    return answer;
  }

  private take(answer: CrmSettings | Refusal | null, turn: number, isWriting: boolean): void {
    if (!holdsSomething<CrmSettings>(answer)) {
      this.refusal = answer ?? { status: false };
      return;
    }
    // What was asked for earlier is older, also when it comes later.
    if (turn < this.answered) return;
    this.answered = turn;
    this.heard.update((heard) => ({ ...heard, [this.owner]: answer }));
    const { sales, localization } = answer;
    void this.storage.setObject(this.formatsKey, { sales, localization });
    if (!isWriting) this.updates.checkModuleUpdate(answer);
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
