import { setTimeout as wait } from 'node:timers/promises';
import { type Answer, HttpFailure, Refusal } from './http.ts';

/** What the next matching request meets instead of a sound answer. */
export interface Trouble {
  /** A part of the path, such as `customers/search`. */
  on: string;
  method?: string;
  /** How many requests meet it; every one when left out. */
  times?: number;
  delay?: number;
  status?: number;
  message?: string;
  json?: unknown;
  /** A `{status: false}` in a good answer. */
  refusal?: string;
  html?: boolean;
  silence?: boolean;
}

/** An answer that waits for a test to let it go. */
class Hold {
  readonly arrived = Promise.withResolvers<void>();
  readonly released = Promise.withResolvers<void>();
}

/** What lies in wait for an installation's requests. The first that matches counts. */
export class Troubles {
  private waiting: { trouble: Trouble; hold?: Hold }[] = [];
  private readonly holds: Hold[] = [];

  add(trouble: Trouble): void {
    this.waiting.push({ trouble });
  }

  /** Holds the answer to one request, sound unless the trouble says otherwise, and tells its number. */
  hold(trouble: Trouble): number {
    const hold = new Hold();
    this.waiting.push({ trouble: { ...trouble, times: 1 }, hold });
    return this.holds.push(hold) - 1;
  }

  arrivalOf(hold: number): Promise<void> {
    return this.holds[hold]!.arrived.promise;
  }

  release(hold: number): void {
    this.holds[hold]!.released.resolve();
  }

  end(): void {
    this.waiting = [];
  }

  /** Takes its time, and brings what a request meets in place of a sound answer, which may be silence. */
  async meet(
    method: string,
    path: string,
    usualDelay = 0,
  ): Promise<{ answer: Answer | undefined } | undefined> {
    const met = this.waiting.find(
      ({ trouble }) => path.includes(trouble.on) && (trouble.method ?? method) === method,
    );
    if (met?.trouble.times && --met.trouble.times === 0) {
      this.waiting = this.waiting.filter((other) => other !== met);
    }
    const { trouble, hold } = met ?? {};
    hold?.arrived.resolve();
    await hold?.released.promise;
    const delay = trouble?.delay ?? (hold ? 0 : usualDelay);
    if (delay) await wait(delay);
    if (!trouble) return undefined;
    if (trouble.silence) return { answer: undefined };
    if (trouble.html) {
      return { answer: { type: 'text/html', bytes: '<h1>Something else lives here</h1>' } };
    }
    if (trouble.refusal !== undefined) throw new Refusal(trouble.refusal);
    if (trouble.status) throw new HttpFailure(trouble.status, trouble.message ?? '');
    return 'json' in trouble ? { answer: { json: trouble.json } } : undefined;
  }
}
