import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { later } from '../../core/first-screen';
import { TextPipe } from '../../core/texts';
import { longer, PAUSE } from '../api/answers';
import { tryAgain } from '../api/requests';
import { followArrowKeys } from '../pieces/arrow-keys';
import { EmptyComponent } from '../pieces/empty.component';
import { RecordHeader } from '../pieces/record-header';
import { SearchBar } from '../pieces/search-bar';
import {
  type Choice,
  type ChoiceFoot,
  type Chosen,
  isSameChoice,
  type LookUp,
  withHeld,
} from './choice';

/** How many choices are drawn at first, and at each arrival at their end. There may be thousands. */
const STRETCH = 50;

/** The list behind a choice field. It closes with the new value, or without one by its back arrow. */
@Component({
  selector: 'app-choices-sheet',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonInfiniteScroll,
    IonSpinner,
    IonToolbar,
    RecordHeader,
    SearchBar,
    TextPipe,
  ],
  templateUrl: './choices.sheet.html',
  styleUrl: './choices.sheet.css',
})
export class ChoicesSheet {
  private readonly modals = inject(ModalController);

  readonly title = input('');
  /** They may still be on their way. */
  readonly choices = input.required<Signal<readonly Choice[]>>();
  readonly chosen = input<unknown>();
  /** What is chosen, by name: the choices may not hold it. */
  readonly held = input<readonly Choice[]>([]);
  readonly isMultiple = input(false);
  readonly canSearch = input(true);
  readonly startsInSearch = input(false);
  readonly foot = input<ChoiceFoot>();
  readonly lookUp = input<LookUp>();

  protected readonly followArrowKeys = followArrowKeys;
  private readonly content = viewChild.required(IonContent);
  private readonly searchBar = viewChild(SearchBar);
  private turn = 0;
  private readonly searched = signal('');
  protected readonly isLookingUp = signal(false);
  /** What the last search elsewhere has found. */
  private readonly lookedUp = signal<readonly Choice[] | undefined>(undefined);
  /** What was ticked stays in sight, also when a search has brought it that is over. */
  private readonly kept = linkedSignal(() => this.held());
  private readonly whole = computed(() => withHeld(this.choices()(), this.kept()));
  private readonly offered = computed(() => this.lookedUp() ?? this.whole());
  protected readonly ticked = linkedSignal<unknown[]>(() => {
    const chosen = this.chosen();
    if (Array.isArray(chosen)) return chosen as unknown[];
    return this.isMultiple() ? [] : [chosen];
  });

  protected readonly found = computed(() => {
    const text = this.searched().trim().toLowerCase();
    const offered = this.offered();
    // Whatever a row shows can be searched for.
    return offered.filter(({ text: name, note = '' }) =>
      `${name} ${note}`.toLowerCase().includes(text),
    );
  });

  private readonly room = linkedSignal({ source: this.found, computation: () => STRETCH });
  protected readonly shown = computed(() => this.found().slice(0, this.room()));

  /** What is still out of sight can't take the focus. */
  ionViewDidEnter(): void {
    if (this.startsInSearch()) this.searchBar()?.focus();
  }

  ngOnDestroy(): void {
    this.turn++;
  }

  protected more({ target }: { target: { complete(): void } | null }): void {
    this.room.update((room) => room + STRETCH);
    target?.complete();
  }

  protected isTicked({ value }: Choice): boolean {
    return this.ticked().some((other) => isSameChoice(other, value));
  }

  protected tick(choice: Choice): void {
    this.kept.update((kept) => withHeld(kept, [choice]));
    if (!this.isMultiple()) {
      this.ticked.set([choice.value]);
      if (!this.foot() || this.foot() === 'clear') this.apply();
    } else if (this.isTicked(choice)) {
      this.ticked.update((values) => values.filter((value) => !isSameChoice(value, choice.value)));
    } else {
      this.ticked.update((values) => [...values, choice.value]);
    }
  }

  protected async search(text: string): Promise<void> {
    // What is here already is narrowed at once, however long the server takes.
    this.searched.set(text);
    // What is found stands at the top, however far somebody has looked through the others.
    void this.content().scrollToTop();
    const turn = ++this.turn;
    const lookUp = text.trim() ? this.lookUp() : undefined;
    this.isLookingUp.set(!!lookUp);
    if (!lookUp) return this.lookedUp.set(undefined);
    let found = await lookUp(text.trim());
    // Whoever doesn't find somebody for want of an answer writes them once more.
    for (let pause = PAUSE; !found && turn === this.turn; pause = longer(pause)) {
      await later(pause);
      if (turn === this.turn) found = await tryAgain(() => lookUp(text.trim()));
    }
    // What was typed since then has its own answer.
    if (turn !== this.turn || !found) return;
    this.isLookingUp.set(false);
    this.searched.set('');
    this.lookedUp.set(found);
  }

  protected clear(): void {
    const fixed = this.choices()().filter(({ isFixed }) => isFixed);
    this.ticked.update((values) =>
      values.filter((value) => fixed.some((choice) => isSameChoice(choice.value, value))),
    );
  }

  protected apply(): void {
    const ticked = this.ticked();
    const value = this.isMultiple() ? ticked : (ticked[0] ?? null);
    const choices = this.whole().filter((choice) => this.isTicked(choice));
    void this.modals.dismiss({ value, choices } satisfies Chosen);
  }

  protected back(): void {
    void this.modals.dismiss();
  }
}
