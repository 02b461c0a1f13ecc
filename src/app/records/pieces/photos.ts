/*
 * Turns a list of people into a row of overlapping round pictures and a count of those left over.
 * Pictures and count are computed from the same input and the same limit, so together they account
 * for the whole list. The addresses of the pictures are held back until the signal from afterPaint
 * turns true.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { afterPaint } from '../../core/first-screen';

interface Person {
  full_name: string;
  profile_url?: string;
}

const SHOWN = 3;

/** Who has to do with a record, at the end of its row: the first three, and how many more there are. */
@Component({
  selector: 'app-photos',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (person of shown(); track $index) {
      <img
        [attr.src]="stands() ? person.profile_url : null"
        [alt]="person.full_name"
        loading="lazy"
      />
    }
    @if (more(); as more) {
      <span
        ><bdi dir="ltr">+{{ more }}</bdi></span
      >
    }
  `,
  styles: `
    :host {
      display: flex;
    }
    :host:empty {
      display: none;
    }
    /* Each lies over the one before. */
    img,
    span {
      position: relative;
      box-sizing: border-box;
      width: 1.5625rem;
      height: 1.5625rem;
      border: 1px solid var(--item);
      border-radius: 50%;
      background: var(--seg);
      /* The name, before the picture is there. */
      color: transparent;
      object-fit: cover;
    }
    * + * {
      margin-inline-start: -10px;
    }
    span {
      display: grid;
      place-items: center;
      color: var(--text-2);
      font-size: 0.6875rem;
      font-weight: 600;
    }
  `,
})
export class Photos {
  protected readonly stands = afterPaint();
  readonly people = input.required<readonly Person[] | null | undefined>();
  /**
   * A list that is null or undefined gives no pictures, and a count of 0 below.
   */
  protected readonly shown = computed(() => this.people()?.slice(0, SHOWN) ?? []);
  /**
   * Five people give 2 and the badge +2; two would give -1, which is raised to 0, and 0 draws no
   * badge.
   */
  protected readonly more = computed(() => Math.max(0, (this.people()?.length ?? 0) - SHOWN));
}
