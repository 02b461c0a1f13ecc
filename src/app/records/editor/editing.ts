import {
  computed,
  DestroyRef,
  effect,
  inject,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { FormGroup } from '@angular/forms';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { defer, filter, type Observable, of, switchMap, tap } from 'rxjs';
import { sendAppEvent, SharedService } from '../../core/events';
import { later } from '../../core/first-screen';
import { OwnInstallation } from '../../core/own-installation';
import { SettingsHelper } from '../../core/settings-helper';
import { Texts } from '../../core/texts';
import type { Id } from '../../core/values';
import { Network } from '../../phone/network';
import { answerTo, isRecent, Overdue } from '../api/answers';
import { isAccepted, tryAgain } from '../api/requests';
import { trimAddresses } from '../fields/controls';
import { leaveField } from '../fields/end-field';
import type { Kind } from '../kind';
import { tellOpener } from '../overlays';
import { type ApiResult, unlessGone } from '../api/record-api.service';
import { Saving } from './saving';
import { Screens } from '../screens';

export interface EditedKind<T extends object, V> {
  kind: Kind<T>;
  api: {
    get(id: Id): Observable<T>;
    store(value: V): Observable<ApiResult>;
    update(id: Id, value: V): Observable<ApiResult>;
  };
  form: FormGroup;
  /** The record to change, from the address or from whoever opens the editor; none for a new one. */
  id: Signal<Id | undefined>;
  /** A stored record as the form holds it. The CRM's date format is known by then. */
  valuesOf: (record: T) => object;
  /** What else follows once the record stands in the form. */
  filled?: (record: T) => void;
  /** The form's values as the service takes them, where they differ. */
  values?: () => V;
  /**
   * Told of the record as it is just before a save takes its place: a save whose answer got lost may have changed it,
   * and so may a colleague.
   */
  replaces?: (record: T) => void;
  /** A file that goes with the record once that is saved. Both have to be taken for the editor to close. */
  attach?: (id: Id) => Observable<ApiResult> | undefined;
  /** Where a save leads, if not to the record's screen. */
  leave?: (id: Id) => unknown;
}

/** Between two questions for how the CRM writes dates. */
export const PATIENCE = 5000;

/**
 * What a save replaces though the form has no open field of its name: a document's lines and discount, custom fields,
 * the currency, which follows the customer, and the end of what repeats itself, which is locked while there is none.
 */
const BESIDE_FIELDS = [
  'items',
  'discount_percent',
  'discount_total',
  'currency',
  'customfields',
  'cycles',
];

/**
 * An editor's life: it reads the record, fills the form, saves once, and gives way to the saved record. Until
 * the record stands in the form, and while nobody knows how the CRM writes dates, it doesn't save.
 */
export class Editing<T extends object, V = unknown> {
  private readonly settings = inject(SettingsHelper);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(Texts);
  private readonly place = inject(DestroyRef);
  private readonly installation = new OwnInstallation();
  private readonly frame = inject(IonModalToken, { optional: true });
  readonly screens: Screens<T>;
  readonly saving = new Saving();
  readonly form: FormGroup;
  readonly record = signal<T | undefined>(undefined);
  readonly isLoading = signal(false);
  readonly isReady = signal(false);
  /** What somebody writes now would be lost: under the record that comes, or after the one that is sent. */
  readonly isBusy = computed(
    () => this.isLoading() || this.saving.isRunning() || (!!this.id() && !this.isReady()),
  );
  /** Of the record that is edited: also of a new one that was saved, but for its file. */
  readonly id = signal<Id | undefined>(undefined);
  /** Rises with every reading: what an older one brings later would undo what was written since. */
  private turn = 0;
  private readonly overdue: Overdue;
  /** The record as the form took it, until a save changes it. */
  private known?: T;
  private readAt = 0;

  constructor(private readonly options: EditedKind<T, V>) {
    this.form = options.form;
    this.screens = new Screens(options.kind);
    effect(() => {
      this.id.set(options.id());
      untracked(() => void this.begin());
    });
    // What could not be read without a network is read when that returns.
    inject(Network)
      .changes.pipe(
        filter((isConnected) => isConnected && !this.isReady()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.begin());
    // One lost answer would leave the form empty for good.
    this.overdue = new Overdue(() => {
      if (!this.isLoading() && !this.isReady()) void this.begin();
    });
    this.overdue.awaitSaved(true);
  }

  async save(): Promise<void> {
    leaveField();
    // Leaving a field can turn the form invalid with the very tap that saves.
    if (!this.form.valid || !this.isReady() || this.saving.isRunning()) return;
    const sending = this.send();
    if (this.frame) tellOpener(this.frame, sending);
    const saved = await sending;
    if (!saved) return;
    // Whoever has gone on to something else stays there. The lists hear of the record all the same.
    if (this.screens.isLeft) this.tellOf(saved, await tryAgain(() => this.read(saved)));
    if (this.place.destroyed) return;
    const { leave } = this.options;
    await this.saving.leave(async () => {
      await this.screens.inSight();
      if (this.place.destroyed) return;
      await (leave ? leave(saved) : this.screens.giveWayToRecord(saved));
    });
  }

  /** Nothing when the server has refused the record, or the file that goes with it. */
  private async send(): Promise<Id | undefined> {
    const { api, kind, attach } = this.options;
    const id = this.id();
    const answer = await this.saving.run(id ? this.update(id) : api.store(this.value()));
    if (!answer) {
      if (this.frame) sendAppEvent('admin:refused');
      if (id) this.shared.tellOfMissing(kind.name, id);
      // It may have been taken although its answer got lost.
      if (id && !this.known) void this.recall(id);
      return undefined;
    }
    const saved = id ?? answer.insert_id;
    sendAppEvent(`admin:${kind.name}_${id ? 'updated' : 'created'}`);
    // Whoever stayed would save it once more.
    if (!saved) return void (await this.saving.leave(() => this.screens.leaveForLists()));
    const file = attach?.(saved);
    // Whatever follows belongs to the record that is there now: a second try doesn't create it again.
    if (file) this.id.set(saved);
    if (!file || (await this.saving.run(file))) return saved;
    // It stays without its file if somebody leaves it at that. What was said of the file remains the last word.
    this.tellOf(saved, await this.recall(saved));
    return undefined;
  }

  private read(id: Id): Promise<T | null | undefined> {
    return answerTo(this.installation.only(unlessGone(this.options.api.get(id))));
  }

  /** What somebody has saved themselves is no colleague's change to the next save. */
  private async recall(id: Id): Promise<T | undefined> {
    const record = await tryAgain(() => this.read(id));
    return (this.known ??= record ?? undefined);
  }

  private value(): V {
    const { form, values } = this.options;
    return values ? values() : (form.getRawValue() as V);
  }

  private update(id: Id): Observable<ApiResult> {
    const { api, replaces } = this.options;
    const update = defer(() => {
      const { known } = this;
      this.known = undefined;
      return api
        .update(id, this.value())
        .pipe(tap((answer) => (this.known = isAccepted(answer) ? undefined : known)));
    });
    if (!replaces && isRecent(this.readAt)) return update;
    return api.get(id).pipe(
      switchMap((record) => {
        const { known } = this;
        this.note(record);
        if (known && this.replaced(known) !== this.replaced(record)) {
          return of({ status: false, message: this.texts.of('changed_meanwhile') });
        }
        replaces?.(record);
        return update;
      }),
    );
  }

  private note(record: T): void {
    this.known = record;
    this.readAt = Date.now();
  }

  /** What a save would replace: what the form has an open field for, and what it holds beside them. */
  private replaced(record: T): string {
    const values = Object.entries({ ...record, ...this.options.valuesOf(record) });
    return JSON.stringify(
      values.filter(([name]) => this.form.controls[name]?.enabled || BESIDE_FIELDS.includes(name)),
    );
  }

  private tellOf(id: Id, record: T | null | undefined): void {
    const { name } = this.options.kind;
    if (record) this.shared.dispatchEvent({ event: `admin:get_${name}`, data: record });
    else this.shared.tellOfMissing(name, id);
  }

  private async begin(): Promise<void> {
    const turn = ++this.turn;
    const id = this.id();
    this.isLoading.set(!!id);
    const reading = id ? this.read(id) : Promise.resolve(undefined);
    const [record, knowsDates] = await Promise.all([reading, this.settings.settled(true, reading)]);
    if (turn !== this.turn) return;
    this.isLoading.set(false);
    // No network that comes back tells when a server is well again.
    if (!knowsDates) void this.waitForDates(turn);
    if (id) void this.overdue.note(record);
    // A copy is new to the lists, and stays there if nobody saves it. Whoever has left the editor meanwhile may have
    // changed the record since: then lists look for themselves.
    if (id) this.tellOf(id, this.place.destroyed ? undefined : record);
    if (!knowsDates || (id && !record)) return;
    if (record) {
      this.note(record);
      this.form.patchValue(this.options.valuesOf(record));
      this.options.filled?.(record);
      trimAddresses(this.form);
      // Nobody could tell which of the old values stands in the way of saving.
      this.form.markAllAsTouched();
      this.record.set(record);
    }
    this.isReady.set(true);
  }

  /** Asks for nothing else meanwhile: each failure of the record would be told again. */
  private async waitForDates(turn: number): Promise<void> {
    const isWaiting = () => turn === this.turn && !this.place.destroyed;
    do await later(PATIENCE);
    while (isWaiting() && !(await this.settings.settled()));
    if (isWaiting()) void this.begin();
  }
}
