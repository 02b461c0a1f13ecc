/*
 * Drives `summaryFrom` through three requests, with subjects standing in for the server, and
 * checks the tile values after an answer, a switch of installation, an error and a refusal.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, Subject } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Refusal } from '../../core/common-api.service';
import { sendAppEvent } from '../../core/events';
import { painted } from '../../core/first-screen';
import { summaryFrom } from './summary';

interface Figures {
  total: number;
}

it('shows the figures of the active installation, and none that were refused or came late', async () => {
  TestBed.configureTestingModule({
    providers: [{ provide: AuthenticationService, useValue: { renewed: NEVER } }],
  });
  // One subject per request, so the index tells which request an answer belongs to.
  const answers: Subject<Figures | Refusal>[] = [];
  const summary = TestBed.runInInjectionContext(() =>
    summaryFrom<Figures>(
      () => {
        answers.push(new Subject());
        return answers.at(-1)!;
      },
      ({ total }) => [{ label: 'Total', value: total, color: 'red' }],
    ),
  );
  // The first request is made only after painting; before that `answers[0]` doesn't exist.
  await painted();
  const shown = () => summary.tiles()?.map(({ value }) => value);
  answers[0]!.next({ total: 3 });
  expect(shown()).toEqual([3]);

  sendAppEvent('admin:account_switched');
  // Late: the switch has already moved on to the second request.
  answers[0]!.next({ total: 4 });
  expect(shown()).toBeUndefined();
  answers[1]!.error('No internet connection available.');
  expect(shown()).toEqual([]);

  sendAppEvent('admin:account_switched');
  answers[2]!.next({ status: false });
  expect(shown()).toEqual([]);
  // A refusal doesn't end the request, so figures may still follow it.
  answers[2]!.next({ total: 5 });
  expect(shown()).toEqual([5]);
});
