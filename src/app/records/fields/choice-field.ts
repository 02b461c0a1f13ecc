import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { type TextKey, Texts } from '../../core/texts';
import { Overlays } from '../overlays';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';
import { type Choice, type ChoiceFoot, type Chosen, isSameChoice, type LookUp } from './choice';

/** Choices from records: which of their fields is kept, and which is shown. */
export function choicesFrom<T extends object>(
  records: readonly T[],
  value: keyof T,
  text: keyof T,
  note?: keyof T,
): Choice[] {
  return records.map((record) => ({
    value: record[value],
    text: String(record[text] ?? ''),
    note: note && String(record[note] ?? ''),
  }));
}

/** A field that opens its choices as a list over the screen, to search and to tick. */
@Component({
  selector: 'app-choice-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldLabel, IonIcon],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <button
      type="button"
      class="field-button"
      [class.filled]="shown()"
      [disabled]="field.isDisabled()"
      [attr.aria-invalid]="field.isWrong()"
      (click)="open()"
    >
      <span class="label"><app-field-label /></span>
      <span class="value" [class.in-lines]="isInLines()"
        ><bdi>{{ shown() }}</bdi></span
      >
      <ion-icon name="down" aria-hidden="true" />
    </button>
  `,
})
export class ChoiceField {
  protected readonly field = inject(Field);
  private readonly overlays = inject(Overlays);
  private readonly texts = inject(Texts);

  readonly choices = input.required<readonly Choice[]>();
  /** What stands over the list, if not the field's label. */
  readonly heading = input<TextKey>();
  readonly isMultiple = input(false);
  /** Each choice stands in a line of its own, where all of them have to be read. */
  readonly isInLines = input(false);
  readonly canSearch = input(true);
  /** The search has the focus as the list opens, which brings the phone's keyboard. */
  readonly startsInSearch = input(false);
  /** What stands at the foot of the list; without one, a tap chooses and closes. */
  readonly foot = input<ChoiceFoot>();
  /** Looks for choices elsewhere, as the user types. */
  readonly lookUp = input<LookUp>();

  readonly chosen = output<unknown>();
  /** What the user has picked: a search elsewhere finds choices that are not among the given ones. */
  private readonly picked = signal<Choice[]>([]);
  private readonly held = computed(() => {
    const known = [...this.choices(), ...this.picked()];
    return [this.field.value()]
      .flat()
      .flatMap((value) => known.find((choice) => isSameChoice(value, choice.value)) ?? []);
  });

  protected readonly shown = computed(() =>
    this.held()
      .map(({ text }) => text)
      .join(this.isInLines() ? '\n' : ', '),
  );

  protected async open(): Promise<void> {
    const heading = this.heading();
    const answer = await this.overlays.full<Chosen>(
      () => import('./choices.sheet').then((m) => m.ChoicesSheet),
      {
        title: heading ? this.texts.of(heading) : this.field.title(),
        choices: this.choices,
        chosen: this.field.value(),
        held: this.held(),
        isMultiple: this.isMultiple(),
        canSearch: this.canSearch(),
        startsInSearch: this.startsInSearch(),
        foot: this.foot(),
        lookUp: this.lookUp(),
      },
    );
    if (!answer) return;
    this.picked.update((before) => [...answer.choices, ...before]);
    this.field.choose(answer.value);
    this.chosen.emit(answer.value);
  }
}
