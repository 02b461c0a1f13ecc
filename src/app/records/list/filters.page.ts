/*
 * Builds a form from a list of filter descriptions and hands the chosen values back when the modal
 * closes. On init each filter gets a control, filled from the filters in force, and the template
 * draws chips or a choice field for it. Choices may be at hand or still have to be asked for;
 * either way the template reads them from a signal. Until the user applies, changes live only in
 * the form.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  input,
  runInInjectionContext,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { isObservable } from 'rxjs';
import { TextPipe, Texts } from '../../core/texts';
import { untilAnswered } from '../api/answers';
import type { Choice, ChoiceFoot } from '../fields/choice';
import { ChipsField } from '../fields/chips-field';
import { ChoiceField } from '../fields/choice-field';
import type { Filter } from './filters';
import { RecordHeader } from '../pieces/record-header';
import { choicesOf } from '../pieces/statuses';

/** The filters of any list. Its choices count only once "Show Results" is tapped; the way back drops them. */
@Component({
  selector: 'app-filters',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChipsField,
    ChoiceField,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonToolbar,
    ReactiveFormsModule,
    RecordHeader,
    TextPipe,
  ],
  template: `
    <app-record-header [title]="'filters' | text" (back)="close()">
      <ion-buttons slot="end">
        <ion-button color="primary" (click)="resetFilters()">{{ 'reset' | text }}</ion-button>
      </ion-buttons>
    </app-record-header>
    <ion-content>
      <form class="editor" [formGroup]="form">
        @for (field of shown(); track field.name) {
          @if (field.isChips) {
            <app-chips-field
              [name]="field.name"
              [label]="field.label"
              [choices]="field.offered()"
            />
          } @else {
            <app-choice-field
              [foot]="foot() ?? 'clear_and_apply'"
              [name]="field.name"
              [label]="field.label"
              [choices]="field.offered() ?? []"
              [isMultiple]="!field.isSingle"
              [canSearch]="!field.isSingle"
            />
          }
        }
      </form>
    </ion-content>
    <ion-footer>
      <ion-toolbar class="foot">
        <ion-button color="primary" expand="block" (click)="applyFilters()">
          {{ 'show_results' | text }}
        </ion-button>
      </ion-toolbar>
    </ion-footer>
  `,
})
export class FiltersPage {
  private readonly modals = inject(ModalController);
  private readonly injector = inject(Injector);
  private readonly texts = inject(Texts);

  readonly fields = input.required<readonly Filter[]>();
  readonly foot = input<ChoiceFoot>();
  readonly appliedFilters = input<Record<string, unknown>>({});

  /**
   * The names of the controls are known only at run time, hence a record that starts empty.
   */
  protected readonly form = new FormRecord<FormControl<unknown>>({});
  /**
   * A filter may ask for its choices and still be drawn as chips, through its own `isChips`. Each
   * new `fields` value builds new signals, and so asks again.
   */
  protected readonly shown = computed(() =>
    this.fields().map((field) => ({
      ...field,
      isChips: !!field.chips || field.isChips,
      offered: this.choicesOf(field),
    })),
  );

  /**
   * The inputs are set by now and the template hasn't bound any control yet, so each name it looks
   * up exists. Controls are made this once, so `fields` must be complete from the start.
   */
  ngOnInit(): void {
    for (const { name, none } of this.fields()) {
      // A field that nobody touches goes back as it came.
      const { [name]: chosen = none } = this.appliedFilters();
      this.form.addControl(name, new FormControl(chosen));
    }
  }

  protected close(): void {
    // Dismissing without data tells the opener that nothing was applied.
    void this.modals.dismiss();
  }

  protected resetFilters(): void {
    // Goes back to each filter's `none`, not to the values the page opened with. The page stays
    // open, so the list isn't affected yet.
    this.form.reset(
      Object.fromEntries(this.fields().map(({ name, none }) => [name, none ?? null])),
    );
  }

  /** What else narrows the list stays in force. */
  protected applyFilters(): void {
    // The form's values come last and win: with status 1 and project 7 applied and only a status
    // field here, choosing 2 gives status 2 and project 7.
    void this.modals.dismiss({ ...this.appliedFilters(), ...this.form.getRawValue() });
  }

  /** Nothing while they are on their way. */
  private choicesOf({ chips, choices }: Filter): Signal<readonly Choice[] | undefined> {
    // These need no request, so their signal is filled from the start.
    if (chips) return signal(choicesOf(chips, this.texts));
    // `toSignal` needs an injection context, and the page's injector ends the subscription
    // together with the page.
    const ask = () => {
      const found = choices?.() ?? [];
      return isObservable(found)
        ? toSignal(found.pipe(untilAnswered<readonly Choice[]>([])))
        : signal(found);
    };
    // The framework forbids to subscribe while something is being computed, but says so in development only.
    return untracked(() => runInInjectionContext(this.injector, ask));
  }
}
