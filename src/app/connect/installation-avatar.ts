/*
 * Draws one installation as a small circle whose border tells whether it is the active one. The
 * account gives colours and letter, while the picture is handed in separately by the parent. The
 * template shows the letter when there is no picture or when the image has failed to load. All of
 * it derives from signals, so a new account, picture or active installation redraws the circle
 * under OnPush.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { type CrmConnection, isSameInstallation } from '../core/connections';

/** An installation as a round picture: a photo or logo if it can be had, else the first letter of its domain. */
@Component({
  selector: 'app-installation-avatar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[class.active]': 'isActive()',
    '[style.color]': 'account().color || null',
    '[style.background]': 'account().background || null',
  },
  template: `
    @if (picture() && picture() !== missing()) {
      <img [src]="picture()" alt="" (error)="missing.set(picture())" />
    } @else {
      {{ letter() }}
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-items: center;
      box-sizing: border-box;
      width: 44px;
      height: 44px;
      overflow: hidden;
      border: 2px solid var(--c-danger);
      border-radius: 50%;
      background: var(--avatar-fill, var(--c-danger));
      color: var(--avatar-letter, #000);
      font-size: 18px;
      font-weight: 700;
    }
    :host(.active) {
      border-color: var(--c-success);
      background: var(--active-avatar-fill, var(--c-default));
      color: var(--accent-on);
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class InstallationAvatar {
  private readonly session = inject(AuthenticationService);
  readonly account = input.required<CrmConnection>();
  readonly picture = input<string | null>();

  /** Another tab of the browser may have chosen another one since. */
  protected readonly isActive = computed(() =>
    isSameInstallation(this.account(), this.session.active()),
  );
  /**
   * Holds the address that failed instead of a flag, so that another picture gets its own attempt:
   * after a.png fails the letter shows, and when the input turns to b.png the two differ and an
   * image is tried again.
   */
  protected readonly missing = signal<string | null | undefined>(undefined);
  /**
   * The domain crm.example.com gives C; a missing or empty one gives an empty string and leaves
   * the circle blank.
   */
  protected readonly letter = computed(() => (this.account().domain ?? '').charAt(0).toUpperCase());
}
