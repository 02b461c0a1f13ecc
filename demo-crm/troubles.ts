import { setTimeout as wait } from 'node:timers/promises';
import { type Answer, HttpFailure, Refusal } from './http.ts';
import type { Trouble } from './installation.ts';

/** Takes its time, and brings what a request meets in place of a sound answer, which may be silence. */
export async function meet(
  trouble: Trouble | undefined,
  usualDelay = 0,
): Promise<{ answer: Answer | undefined } | undefined> {
  const delay = trouble?.delay ?? usualDelay;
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
