import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, type Observable, retry } from 'rxjs';
import { Network } from '../phone/network';

/** The answer, or nothing when there was none. By then the service has told the user. */
export const answerTo = <A>(request: Observable<A>): Promise<A | undefined> =>
  firstValueFrom(request).catch(() => undefined);

/**
 * What is offered to choose from: nothing until it has arrived. What can't be had is asked for again when
 * the network returns, as the record in the editor is.
 */
export function offered<T>(request: Observable<readonly T[]>): Signal<readonly T[]> {
  const returns = inject(Network).changes.pipe(filter((isConnected) => isConnected));
  return toSignal(request.pipe(retry({ delay: () => returns })), { initialValue: [] });
}
