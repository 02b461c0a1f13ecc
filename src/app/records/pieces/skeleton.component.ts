/*
 * Stands in for a list while it loads, and turns into a message when loading has failed. Both
 * states come from one loop: it runs over the fixed rows, or over an empty array once isLost is
 * set, and then its empty branch shows the words. The host is hidden from screen readers while it
 * shows bare shapes; when lost, the attribute becomes null and is removed, so the message can be
 * read out.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TextPipe } from '../../core/texts';

/** Nine rows in the shape of the row cards that will take their place, or words when those can't be had. */
@Component({
  selector: 'app-skeleton',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSkeletonText, TextPipe],
  host: { '[attr.aria-hidden]': '!isLost() || null' },
  template: `
    @for (row of isLost() ? [] : rows; track row) {
      <div class="card">
        @if (isAvatar()) {
          <span class="avatar"></span>
          <div class="lines">
            <ion-skeleton-text animated class="title" style="width: 75%" />
            <ion-skeleton-text animated style="width: 60%" />
          </div>
        } @else {
          <div class="lines">
            <ion-skeleton-text animated style="width: 20%" />
            <ion-skeleton-text animated class="title" style="width: 60%" />
            <ion-skeleton-text animated style="width: 40%" />
          </div>
          <div class="end">
            <ion-skeleton-text animated style="width: 58px; height: 19px" />
            <ion-skeleton-text animated style="width: 54px; height: 22px" />
          </div>
        }
      </div>
    } @empty {
      <p>{{ 'request_failed_unknown' | text }}</p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--gap-2);
      padding: 4px var(--gap-4);
    }
    /* Below the message that comes in over it. */
    p {
      margin: 96px var(--gap-4);
      color: var(--muted);
      text-align: center;
    }
    .card {
      display: flex;
      align-items: center;
      gap: var(--gap-3);
      box-sizing: border-box;
      min-height: 76px;
      padding: var(--gap-3);
    }
    /* Beside a photo stand a telephone and a switch, which are higher than the words. */
    .card:has(> .avatar) {
      min-height: 97px;
    }
    .avatar {
      flex: none;
      width: 48px;
      height: 48px;
      border-radius: 50%;
      background: rgba(var(--text-rgb), 0.065);
    }
    /* Each bar lies in the middle of its line of text. */
    .lines {
      display: grid;
      flex: 1;
      grid-auto-rows: 1.125rem;
      align-items: center;
      gap: 2px;
    }
    .card:not(:has(> .avatar)) .lines {
      grid-template-rows: 1.125rem 1.25rem;
    }
    .title {
      height: 15px;
    }
    .end {
      display: flex;
      flex-direction: column;
      align-items: end;
    }
    ion-skeleton-text {
      margin: 4px 0;
      border-radius: 4px;
    }
  `,
})
export class SkeletonComponent {
  /**
   * Chooses the shape of each card: a circle with two bars and a height of at least 97px, or three
   * bars with two more at the end and at least 76px. It should match the real rows, or the list
   * jumps when they arrive. Once isLost is set it has no effect.
   */
  readonly isAvatar = input(false);
  readonly isLost = input(false);
  /**
   * The numbers 0 to 8. They differ from one another because the loop tracks each row by its
   * value.
   */
  protected readonly rows = Array.from({ length: 9 }, (_, index) => index);
}
