/*
 * Shows that an animation whose container has left the page before the player arrives is not
 * started. A screen with two animations is drawn while the player is still a pending promise, then
 * one of them is taken away.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LottieComponent } from 'ngx-lottie';
import { provideAnimationPlayer } from './animation-player';
import { painted } from './first-screen';

@Component({
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LottieComponent],
  template: `
    <ng-lottie [options]="{ path: 'picture' }" />
    @if (isBusy()) {
      <ng-lottie [options]="{ path: 'veil' }" />
    }
  `,
})
class Screen {
  readonly isBusy = signal(true);
}

it('plays nothing for a veil that has lifted before the player came', async () => {
  const arrival = Promise.withResolvers<object>();
  const loadAnimation = vi.fn(() => ({ destroy: () => undefined }));
  TestBed.configureTestingModule({ providers: provideAnimationPlayer(() => arrival.promise) });
  const screen = TestBed.createComponent(Screen);
  screen.detectChanges();
  screen.componentInstance.isBusy.set(false);
  screen.detectChanges();
  // The veil's container is out of the document by now, so the isConnected filter in TimelyLoader
  // drops it. That leaves one call, for 'picture'.
  arrival.resolve({ loadAnimation });
  await painted();
  expect(loadAnimation.mock.calls).toEqual([[expect.objectContaining({ path: 'picture' })]]);
});
