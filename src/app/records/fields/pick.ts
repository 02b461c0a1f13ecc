import type { Signal } from '@angular/core';
import type { Overlays } from '../overlays';
import type { Choice, Chosen, LookUp } from './choice';

/** Choices to pick one from at once, without a field that would hold it. */
export interface Pick {
  title: string;
  choices: Signal<readonly Choice[]>;
  /** Looks for choices elsewhere, as the user types. */
  lookUp?: LookUp;
}

/** What somebody picked; nothing when they only looked. */
export async function pick(overlays: Overlays, offer: Pick): Promise<unknown> {
  const sheet = () => import('./choices.sheet').then((m) => m.ChoicesSheet);
  return (await overlays.full<Chosen>(sheet, offer))?.value;
}
