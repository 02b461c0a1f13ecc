import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { afterPaint } from '../../core/first-screen';
import { type TextKey, TextPipe } from '../../core/texts';
import type { RowDoings } from './record-row';

/** How far a row is pulled when an action lies open; the actions are as wide. */
const WIDTH = 85;
/** How far a finger strays before a tap becomes a pull. */
const TOLERANCE = 8;

export interface RowAction {
  label: TextKey;
  icon: string;
}

/** One of two actions behind a row's end. */
export interface EndAction extends RowAction {
  /** Goes on in a second line. */
  more?: TextKey;
  choose: () => unknown;
}

/**
 * A card in a list, with Delete behind its start and Edit behind its end. The kit's own sliding rows
 * weigh six times as much, which a list of thousands feels.
 *
 * What has controls of its own, such as a switch, stands `beside` the part that opens the record: a
 * screen reader finds nothing within a button.
 */
@Component({
  selector: 'app-swipe-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TextPipe],
  template: `
    @if (isDeletable()) {
      <button
        type="button"
        class="delete"
        (focus)="reached($event, 1)"
        (blur)="close()"
        (click)="deleted()"
      >
        <ion-icon name="trash" aria-hidden="true" />
        {{ startLabel() | text }}
      </button>
    }
    <div #card class="card" [class.still]="isStill()" (pointerdown)="start($event)">
      <div
        class="content"
        [attr.tabindex]="isStill() ? null : 0"
        [attr.role]="isStill() ? null : isTicked() === undefined ? 'button' : 'checkbox'"
        [attr.aria-checked]="isTicked()"
        (click)="tapped()"
        (keydown.enter)="opened()"
        (keydown.space)="pressed($event)"
      >
        <ng-content />
      </div>
      <ng-content select="[beside]" />
    </div>
    @for (action of atEnd(); track action.label) {
      <button
        type="button"
        class="end"
        (focus)="reached($event, -1)"
        (blur)="close()"
        (click)="close(); action.choose()"
      >
        <ion-icon [name]="action.icon" aria-hidden="true" />
        {{ action.label | text }}
        @if (action.more; as more) {
          <span>{{ more | text }}</span>
        }
      </button>
    }
  `,
  styleUrl: './swipe-row.css',
})
export class SwipeRow {
  private static pulled?: SwipeRow;

  /** The record's row that this is; others say by themselves what they can do. */
  readonly row = input<RowDoings>();
  readonly canDelete = input(false);
  readonly canEdit = input(false);
  /** Puts Copy before Edit, for whoever may edit. */
  readonly canCopy = input(false);
  /** What lies behind the end, where that isn't the editor. */
  readonly end = input<RowAction>({ label: '_edit', icon: 'edit' });
  /** What lies behind the end, where that is something else altogether: two actions at most. */
  readonly ends = input<readonly EndAction[]>();
  readonly startLabel = input<TextKey>('_delete');
  /** The row leads nowhere, though it may hold controls of its own. */
  readonly isStill = input(false);
  /** Makes the row a box to tick, which a tap asks to change. */
  readonly isTicked = input<boolean>();
  readonly open = output();
  readonly edit = output();
  readonly duplicate = output();
  readonly delete = output();

  /** What lies behind a card follows a frame later, so that a list stands sooner. */
  private readonly stands = afterPaint();

  protected readonly isDeletable = computed(
    () => this.stands() && (this.row()?.canDelete() ?? this.canDelete()),
  );
  protected readonly atEnd = computed<readonly EndAction[]>(() => {
    if (!this.stands()) return [];
    const ends = this.ends();
    if (ends) return ends;
    if (!(this.row()?.canEdit() ?? this.canEdit())) return [];
    const copy = { label: 'copy', icon: 'copy', choose: () => this.duplicate.emit() } as const;
    return [...(this.canCopy() ? [copy] : []), { ...this.end(), choose: () => this.edited() }];
  });

  private readonly card = viewChild.required<ElementRef<HTMLElement>>('card');

  /** 1 when Delete lies open, -1 for Edit. */
  private side = 0;
  private wasPulled = false;

  /** Uncovers one side's action; another row that lies open closes. */
  pull(side: number): void {
    if (SwipeRow.pulled !== this) SwipeRow.pulled?.close();
    SwipeRow.pulled = side ? this : undefined;
    this.side = side;
    this.move(side * this.room(side));
  }

  /** Shows what the keyboard has come to. Focus that merely returns from a closed sheet leaves the row shut. */
  protected reached({ target }: FocusEvent, side: number): void {
    if ((target as HTMLElement).matches(':focus-visible')) this.pull(side);
  }

  close(): void {
    this.side = 0;
    this.move(0);
  }

  protected opened(): void {
    this.row()?.open();
    this.open.emit();
  }

  /** A row with controls hears the space that somebody types there, too. */
  protected pressed(event: Event): void {
    if (this.isStill()) return;
    // It would scroll the list.
    event.preventDefault();
    this.opened();
  }

  protected deleted(): void {
    this.row()?.delete();
    this.delete.emit();
  }

  private edited(): void {
    this.row()?.edit();
    this.edit.emit();
  }

  protected tapped(): void {
    if (this.wasPulled) return;
    if (this.side) this.close();
    else if (!this.isStill()) this.opened();
  }

  /** Follows the finger sideways. The browser keeps the vertical ways for itself, and says so. */
  protected start({ clientX, pointerId, isPrimary }: PointerEvent): void {
    this.wasPulled = false;
    if (!isPrimary || (!this.isDeletable() && !this.atEnd().length)) return;
    const card = this.card().nativeElement;
    const from = this.side * this.room(this.side);
    const forward = document.dir === 'rtl' ? -1 : 1;
    const listening = new AbortController();
    let at = from;

    const follow = (event: PointerEvent) => {
      const way = (event.clientX - clientX) * forward;
      if (!this.wasPulled && Math.abs(way) < TOLERANCE) return;
      if (!this.wasPulled) card.setPointerCapture(pointerId);
      this.wasPulled = true;
      card.classList.add('following');
      at = Math.max(-this.room(-1), Math.min(this.room(1), from + way));
      this.move(at);
    };
    const end = () => {
      listening.abort();
      card.classList.remove('following');
      if (this.wasPulled) this.pull(Math.abs(at) > WIDTH / 2 ? Math.sign(at) : 0);
    };
    const { signal } = listening;
    card.addEventListener('pointermove', follow, { signal });
    card.addEventListener('pointerup', end, { signal });
    card.addEventListener('pointercancel', end, { signal });
  }

  /** How far the row moves aside for what lies behind its start or its end. */
  private room(side: number): number {
    return WIDTH * (side > 0 ? Number(this.isDeletable()) : this.atEnd().length);
  }

  private move(by: number): void {
    const forward = document.dir === 'rtl' ? -by : by;
    this.card().nativeElement.style.transform = by ? `translateX(${forward}px)` : '';
  }
}
