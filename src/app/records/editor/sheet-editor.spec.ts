/*
 * Runs SheetEditing without its component, in an injection context where plain objects take the
 * place of the modal and the settings. One test holds the modal's closing open to try a second
 * save, the other moves fake time to count the questions about dates.
 */
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { defer, of } from 'rxjs';
import { SettingsHelper } from '../../core/settings-helper';
import { requestProviders } from '../../../testing/requests';
import { SheetEditing } from './sheet-editor';

it('saves once, though a sheet that closes can still be tapped for a moment', async () => {
  const closing = Promise.withResolvers<void>();
  const frame = { dismiss: () => closing.promise };
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: IonModalToken, useValue: frame },
      { provide: SettingsHelper, useValue: { settled: async () => true } },
    ],
  });
  const editing = TestBed.runInInjectionContext(() => new SheetEditing());
  let saves = 0;
  // Each subscription counts one save, so a second one would show as 2.
  const request = defer(() => of({ status: true, insert_id: ++saves }));
  const first = editing.save(request);
  // Lets the first save get its answer and reach the dismissal, which hangs on `closing`. From
  // there it is leave() that keeps isRunning true.
  await new Promise((later) => setTimeout(later));
  await editing.save(request);
  closing.resolve();
  expect(await first).toMatchObject({ insert_id: 1 });
  expect(saves).toBe(1);
});

it('asks how the CRM writes dates until that is known, or nobody waits any more', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let isWell = false;
  const settled = vi.fn(async () => isWell);
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: IonModalToken, useValue: {} },
      { provide: SettingsHelper, useValue: { settled } },
    ],
  });
  const ask = () => void TestBed.runInInjectionContext(() => new SheetEditing()).askForDates();
  ask();
  await vi.advanceTimersByTimeAsync(12_000);
  // One question at once, and two more after a pause of PATIENCE each.
  expect(settled).toHaveBeenCalledTimes(3);
  isWell = true;
  await vi.advanceTimersByTimeAsync(60_000);
  // The fourth answer is true and ends the loop, so the rest of the minute adds none.
  expect(settled).toHaveBeenCalledTimes(4);

  isWell = false;
  ask();
  // Destroys the injector before the first answer is read, so the loop finds `destroyed` set and
  // never starts: only the fifth call is added.
  TestBed.resetTestingModule();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(settled).toHaveBeenCalledTimes(5);
});
