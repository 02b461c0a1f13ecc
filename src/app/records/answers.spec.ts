/*
 * Plays a network that goes and returns, and counts how often `Overdue` calls the reading it was
 * given. The test reports each outcome through `note` itself, as the spy brings nothing.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Network } from '../phone/network';
import { Overdue } from './answers';

it('reads anew what was lost with the network, also when that has returned first', async () => {
  const network = { changes: new Subject<boolean>(), isConnected: async () => isConnected };
  let isConnected = false;
  TestBed.configureTestingModule({ providers: [{ provide: Network, useValue: network }] });
  const read = vi.fn();
  // `Overdue` injects the network and ties its subscription to the surrounding context, so it
  // can't be created outside of one.
  const overdue = TestBed.runInInjectionContext(() => new Overdue(read));

  await overdue.note(undefined);
  expect(read).not.toHaveBeenCalled();
  isConnected = true;
  network.changes.next(true);
  expect(read).toHaveBeenCalledTimes(1);

  // The server refuses: that stands.
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(1);

  network.changes.next(true);
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(2);
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(2);
});
