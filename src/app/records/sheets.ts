import type { ModalOptions } from '@ionic/angular';
import type { ModalController } from '@ionic/angular/modal-controller';
import type { AnimationService } from '../core/animation.service';

/** Opens a modal and waits for what it closes with; nothing when it was merely closed. */
export async function openModal<Result>(
  modals: ModalController,
  options: ModalOptions,
): Promise<Result | undefined> {
  const modal = await modals.create({ mode: 'ios', ...options });
  await modal.present();
  return (await modal.onDidDismiss<Result>()).data;
}

/** A bottom sheet that rests at some heights of the screen. */
export const openSheet = <Result>(
  modals: ModalController,
  options: ModalOptions,
  { stops, at }: { stops: number[]; at: number },
): Promise<Result | undefined> =>
  openModal<Result>(modals, {
    ...options,
    breakpoints: stops,
    initialBreakpoint: at,
    handleBehavior: 'cycle',
  });

/** A record or an editor over another screen: it slides in from the end. */
export const openOver = <Result>(
  modals: ModalController,
  { enterAnimation, leaveAnimation }: AnimationService,
  options: ModalOptions,
): Promise<Result | undefined> =>
  openModal<Result>(modals, { ...options, enterAnimation, leaveAnimation });
