import {
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { filter, from, type Observable } from 'rxjs';
import { onAppEvent, SharedService } from '../../core/events';
import { OwnInstallation } from '../../core/own-installation';
import { Texts } from '../../core/texts';
import { type Id, sameId } from '../../core/values';
import { answerInTime, answerTo, isRecent, Overdue, readTimes } from '../api/answers';
import type { Kind } from '../kind';
import type { RecordList } from '../list/record-list';
import { type ApiResult, type RecordApiService, unlessGone } from '../api/record-api.service';
import { isAccepted, Requests, tryAgain } from '../api/requests';
import { Screens } from '../screens';

/** The inputs that every record screen has: from its address, or from whoever opens it over another screen. */
export interface RecordInputs<T extends object> {
  id: Signal<Id>;
  record?: Signal<T | undefined>;
}

/** What the navigation to a page brings along: the row that was tapped. */
const givenRecord = <T extends object>(): T | undefined =>
  inject(IonModalToken, { optional: true })
    ? undefined
    : (inject(Router).currentNavigation()?.extras.state as T | undefined);

/**
 * The record of a record screen. One that was handed over shows at once, and without a request if its list was read
 * just now; one that is read from the server is told to every open list.
 */
export class OpenedRecord<T extends object> {
  private readonly shared = inject(SharedService);
  private readonly requests = inject(Requests);
  private readonly texts = inject(Texts);
  private readonly installation = new OwnInstallation();
  private readonly place = inject(DestroyRef);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly given = givenRecord<T>();
  readonly record = signal<T | undefined>(undefined);
  /** How often the record is being read, or changed on the server. */
  private readonly underWay = signal(0);
  readonly isLoading = computed(() => this.underWay() > 0);
  private isChanging = false;
  private readonly hasFailed = signal(false);
  /** There is nothing to show: neither a row came along, nor could the record be read. */
  readonly isMissing = computed(() => this.hasFailed() && !this.record());
  readonly id: Signal<Id>;
  private readonly overdue = new Overdue(() => this.read(), true);
  private isEntered = false;
  private readAt = 0;
  private readonly screens: Screens<T>;
  /** Rises with every reading: what an older one brings later is out of date. */
  private turn = 0;
  private reading?: Promise<boolean>;

  constructor(
    private readonly kind: Kind<T>,
    private readonly api: Pick<RecordApiService<T>, 'get'>,
    inputs: RecordInputs<T>,
    /** Fields that the screen can't do without: a row that lacks one is read whole. */
    private readonly needed: (keyof T)[] = [],
  ) {
    this.id = inputs.id;
    this.screens = new Screens(kind);
    effect(() => {
      const record = this.given ?? inputs.record?.();
      this.id();
      untracked(() => this.open(record));
    });
    const followed: string[] = [`admin:get_${kind.name}`, `admin:changed_${kind.name}`];
    // It may lie open a second time, over what it led to, and change there.
    this.shared.eventObservable$
      .pipe(
        filter(({ event }) => followed.includes(event)),
        takeUntilDestroyed(),
      )
      .subscribe(({ data }) => {
        if (sameId((data as T)[kind.key], this.id())) this.record.set(data as T);
      });
    onAppEvent('admin:answer_lost', () => tryAgain(() => this.showSaved()));
    onAppEvent('admin:refused', () => tryAgain(() => this.read()));
    // Coming back from its editor, the page reads the record anew.
    this.page.addEventListener('ionViewWillEnter', () => {
      if (this.isEntered) void this.showSaved();
      this.isEntered = true;
    });
  }

  /** False when it could not be read; what was shown stays, unless it has gone. */
  load(): Promise<boolean> {
    return this.veiled(this.read());
  }

  /** The record again, with what was just saved of it. A reading that fails is repeated. */
  showSaved(): Promise<boolean> {
    return this.veiled(this.readSaved());
  }

  /** The same without a veil, while others can be worked on. */
  readSaved(): Promise<boolean> {
    this.overdue.awaitSaved();
    return this.read();
  }

  /**
   * The record as it is by now, for what must not happen twice: a colleague may have billed or paid it since it was
   * opened. Nothing when it can't be read, or when whoever asked has gone on.
   */
  async latest(): Promise<T | undefined> {
    return (await this.load()) && !this.screens.isLeft ? this.record() : undefined;
  }

  /** The same, for what replaces a part of it. Whoever has opened it just now doesn't wait. */
  async recent(): Promise<T | undefined> {
    return isRecent(this.readAt) || (await this.load()) ? this.record() : undefined;
  }

  /**
   * The same, for what begins with it and is asked for in a tab, which is veiled meanwhile. On a weak network, what is
   * shown will do.
   */
  async recentOrShown(tab: Pick<RecordList<object>, 'veiled'>): Promise<T | undefined> {
    await answerInTime(tab.veiled(from(this.recent())));
    return this.record();
  }

  /**
   * Has the server change the record, which is then read anew. A refusal is told, and what the server says
   * to a success where `isTold`. One change at a time, also while the record is being read: that may begin
   * over an open menu. Where the answer leads on to another screen, that ends when `goOn` has brought it there.
   */
  act(
    request: Observable<ApiResult>,
    isTold = false,
    goOn?: (answer: ApiResult) => unknown,
  ): Promise<ApiResult | undefined> {
    return this.changeAlone(async () => {
      const answer = await this.actBeside(request, isTold);
      if (answer) await goOn?.(answer);
      return answer;
    });
  }

  /** Changes a part of the record, while others can be worked on: no veil, and as many at a time as come. */
  async actBeside(request: Observable<ApiResult>, isTold = false): Promise<ApiResult | undefined> {
    const answer = await this.answerTo(request);
    const isTaken = isAccepted(answer);
    if (answer !== undefined && (isTold || !isTaken)) this.requests.tell(answer);
    // After a refusal, too: others may have changed what is shown here, or taken it away.
    if (answer !== undefined) await (isTaken ? this.readSaved() : this.read());
    return isTaken ? answer : undefined;
  }

  /** Takes over what is known to have changed on the server. A list would hand the old record over again. */
  change(changes: Partial<T>): void {
    const record = this.record();
    if (record) this.take({ ...record, ...changes });
  }

  /**
   * Deletes the record on its own screen, and takes it out of every list. True when it is gone, and the screen
   * has to be left.
   */
  async delete(request: Observable<ApiResult>): Promise<boolean> {
    const answer = await this.changeAlone(() => this.answerTo(request));
    if (!isAccepted(answer)) {
      // Others may have deleted it: then the lists hear of it.
      void tryAgain(() => this.load());
      return false;
    }
    this.shared.dispatchEvent({ event: `admin:deleted_${this.kind.name}`, data: this.id() });
    return true;
  }

  /** What the record's own installation answers, or nothing. No other one is asked. */
  answerTo<A>(request: Observable<A>): Promise<A | undefined> {
    return answerTo(this.installation.only(request));
  }

  private async changeAlone<A>(change: () => Promise<A>): Promise<A | undefined> {
    if (this.isChanging) return undefined;
    this.isChanging = true;
    try {
      return await this.veiled(change());
    } finally {
      this.isChanging = false;
    }
  }

  private async veiled<A>(work: Promise<A>): Promise<A> {
    this.underWay.update((count) => count + 1);
    try {
      return await work;
    } finally {
      this.underWay.update((count) => count - 1);
    }
  }

  /** Reads it without a veil, while others can be worked on. A reading that a newer one overtakes ends with that. */
  read(isOpening = false): Promise<boolean> {
    return (this.reading = this.readOnce(isOpening));
  }

  private async readOnce(isOpening: boolean): Promise<boolean> {
    const turn = ++this.turn;
    const record = await this.answerTo(unlessGone(this.api.get(this.id())));
    if (turn !== this.turn) return this.reading!;
    void this.overdue.note(record);
    this.hasFailed.set(!record);
    if (record === null) this.record.set(undefined);
    this.readAt = record ? Date.now() : 0;
    const isLeft = isOpening && this.place.destroyed;
    if (record && !isLeft) this.take(record);
    // Whoever has left it at once may have changed it since: then lists look for themselves, or keep the row it had.
    else if (!record || !this.record()) this.shared.tellOfMissing(this.kind.name, this.id());
    return !!record;
  }

  private take(record: T): void {
    this.record.set(record);
    this.shared.dispatchEvent({ event: `admin:get_${this.kind.name}`, data: record });
  }

  private open(record: T | undefined): void {
    this.hasFailed.set(false);
    const isWhole = !!record && this.needed.every((field) => record[field] !== undefined);
    this.readAt = (isWhole && readTimes.get(record)) || 0;
    this.record.set(record);
    if (!isWhole) void this.veiled(this.read(true));
    // Only one's own profile comes from no list. The CRM may refuse it to whoever can't see their colleagues.
    else if (readTimes.has(record) && !isRecent(this.readAt)) void this.lookAgain();
  }

  /** Colleagues may have changed it since its list was read, or deleted it. */
  private async lookAgain(): Promise<void> {
    await tryAgain(() => this.read(true));
    if (this.record() || this.screens.isLeft) return;
    this.requests.tell({ message: this.texts.of('request_failed_not_found') });
  }
}
