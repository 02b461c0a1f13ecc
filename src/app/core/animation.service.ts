/*
 * Builds the opening and closing animations of a modal: the backdrop fades in while the panel
 * slides, or merely fades for those who want less motion. Closing is the opening played backwards,
 * so a change to one changes both.
 */
import { Injectable } from '@angular/core';
import { type Animation, createAnimation } from '@ionic/core/components';
import { wantsLessMotion } from './appearance';

/** Records and editors that open over another screen slide in from its end. */
@Injectable({ providedIn: 'root' })
export class AnimationService {
  readonly enterAnimation = (modal: HTMLElement): Animation => {
    const inside = modal.shadowRoot!;
    // In right-to-left text the end is on the left, hence the negative offset.
    const outside = document.dir === 'rtl' ? '-100%' : '100%';
    const backdrop = createAnimation()
      .addElement(inside.querySelector('ion-backdrop')!)
      .fromTo('opacity', '0.01', 'var(--backdrop-opacity)');
    const panel = createAnimation().addElement(inside.querySelector('.modal-wrapper')!);
    if (wantsLessMotion()) panel.fromTo('opacity', '0.01', '1');
    else {
      // The slide doesn't animate the opacity, so that is set to 1 beforehand.
      panel
        .beforeStyles({ opacity: 1 })
        .fromTo('transform', `translateX(${outside})`, 'translateX(0)');
    }
    return createAnimation()
      .addElement(modal)
      .duration(200)
      .easing('ease-out')
      .addAnimation([backdrop, panel]);
  };

  readonly leaveAnimation = (modal: HTMLElement): Animation =>
    this.enterAnimation(modal).direction('reverse');
}
