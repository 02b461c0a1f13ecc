/*
 * Draws a miniature app screen: a header with a label, four dummy list rows and a round add
 * button. Two inputs drive it all; the tile keeps no state and reports nothing, so the element
 * around it has to handle the tap and say which tile is chosen. Being chosen shows in two places
 * at once, the check mark in the header and the border colour set through the host's `selected`
 * class. Rows, mark and button are hidden from screen readers, which leaves the label as the only
 * thing read out.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** A small screen that shows what a choice looks like. Its colours come from the classes around it. */
@Component({
  selector: 'app-preview-tile',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  host: { '[class.selected]': 'selected()' },
  template: `
    <header>
      <span>{{ label() }}</span>
      @if (selected()) {
        <ion-icon class="mark" name="check" aria-hidden="true" />
      }
    </header>
    @for (row of [1, 2, 3, 4]; track row) {
      <div class="row" aria-hidden="true">
        <span class="avatar on-gradient">A</span>
        <span class="bars"><i></i><i></i></span>
      </div>
    }
    <span class="add on-gradient" aria-hidden="true"
      ><ion-icon name="add" aria-hidden="true"
    /></span>
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      box-sizing: border-box;
      min-height: 214px;
      height: 100%;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--radius-card);
      background: var(--page);
      color: var(--text);
      cursor: pointer;
    }
    :host(.selected) {
      border-color: var(--c-primary);
    }
    header {
      display: grid;
      /* In the middle, unless the mark needs the room. */
      grid-template-columns: 1fr auto minmax(34px, 1fr);
      align-items: center;
      min-height: 44px;
      padding-inline-start: 4px;
      margin-bottom: var(--gap-2);
      border-bottom: 1px solid var(--line);
      background: var(--toolbar);
      font-size: 0.8125rem;
      line-height: 1rem;
      font-weight: 600;
      text-align: center;
      overflow-wrap: anywhere;
    }
    header span {
      grid-column: 2;
    }
    .mark {
      position: absolute;
      inset-block-start: 12px;
      inset-inline-end: 10px;
      box-sizing: border-box;
      padding: 4px;
      border-radius: 50%;
      background: var(--c-primary);
      color: var(--accent-on);
      font-size: 12px;
    }
    .row {
      display: flex;
      align-items: center;
      gap: var(--gap-2);
      box-sizing: border-box;
      height: 32px;
      margin: 0 var(--gap-2) 6px;
      padding: 0 var(--gap-2);
      border: var(--card-border);
      border-radius: 8px;
      background: var(--item);
      box-shadow: var(--card-shadow);
    }
    .avatar {
      display: grid;
      flex: none;
      place-items: center;
      width: 22px;
      height: 22px;
      border-radius: 50%;
      font-size: 11px;
      font-weight: 700;
    }
    .bars {
      flex: 1;
    }
    .bars i {
      display: block;
      width: 75%;
      height: 4px;
      margin: 3px 0;
      border-radius: 2px;
      background: color-mix(in srgb, var(--text) 15%, transparent);
    }
    .bars i + i {
      width: 60%;
    }
    .add {
      position: absolute;
      inset-block-end: 10px;
      inset-inline-end: 10px;
      display: grid;
      place-items: center;
      width: 28px;
      height: 28px;
      border-radius: 50%;
      font-size: 16px;
      box-shadow: 0 11px 28px color-mix(in srgb, var(--theme-key) 50%, transparent);
    }
  `,
})
export class PreviewTile {
  /**
   * Printed as it comes, so the caller translates it first, as the themes page does with the
   * `text` pipe. A long word may break anywhere, and the header grows with it because its 44px are
   * only a minimum.
   */
  readonly label = input.required<string>();
  /**
   * The tile never sets this itself: a tap changes nothing here until the parent passes a new
   * value. Left out, it is false, and the tile shows neither mark nor coloured border.
   */
  readonly selected = input(false);
}
