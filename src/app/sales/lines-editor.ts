import { ChangeDetectionStrategy, Component, input, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe } from '../core/texts';
import { ChoiceField } from '../records/fields/choice-field';
import { endsField, leaveField } from '../records/fields/end-field';
import type { Catalogue } from './catalogue';
import type { DocumentLines } from './document-lines';
import { emptyLine, type Line, type LineTax } from './line';
import { LineFields, type QuantityKind } from './line-fields';

/** Puts new lines together, by hand or from the catalogue, and edits those that stand. */
@Component({
  selector: 'app-lines-editor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, IonButton, IonIcon, LineFields, ReactiveFormsModule, TextPipe],
  template: `
    <ng-container [formGroup]="picker">
      <app-choice-field
        name="select_item"
        label="add_item"
        [choices]="catalogue().choices()"
        [lookUp]="catalogue().search"
        (chosen)="itemSelect($event)"
      />
    </ng-container>
    <ng-content />
    <section class="card">
      <app-line-fields
        #fields
        [line]="entry()"
        [taxes]="taxes()"
        [quantity]="quantity()"
        [hasUnit]="hasUnit()"
        (changed)="entry.set($event)"
        (keydown.enter)="finish($event)"
      />
      <ion-button fill="clear" (click)="add()">
        <ion-icon slot="start" name="check" aria-hidden="true" />
        {{ '_add' | text }}
      </ion-button>
    </section>
    @for (line of document().lines(); track keyOf(line); let position = $index) {
      <section class="card line">
        <h2 class="heading">#{{ position + 1 }}</h2>
        <!-- Fields are heavy: hundreds of lines get theirs as they come into sight. -->
        @defer (on viewport) {
          <app-line-fields
            [line]="line"
            [taxes]="taxes()"
            [quantity]="quantity()"
            [hasUnit]="hasUnit()"
            (changed)="change(line, $event)"
          />
        } @placeholder {
          <p class="unseen">{{ line.description }}</p>
        }
        <button type="button" class="remove" (click)="document().remove(position)">
          <ion-icon name="close-outline" aria-hidden="true" />
          {{ 'remove' | text }}
        </button>
      </section>
    }
  `,
  styleUrl: './lines-editor.css',
})
export class LinesEditor {
  readonly document = input.required<DocumentLines>();
  readonly catalogue = input.required<Catalogue>();
  readonly taxes = input.required<readonly LineTax[]>();
  readonly quantity = input<QuantityKind>('1');
  readonly hasUnit = input(true);

  protected readonly picker = new FormGroup({ select_item: new FormControl<unknown>(null) });
  protected readonly entry = signal(emptyLine());
  private readonly fields = viewChild.required<LineFields>('fields');

  /** What each changed line was at first. Its fields stay with it, whatever goes before it. */
  private readonly origins = new WeakMap<Line, Line>();

  protected keyOf(line: Line): Line {
    return this.origins.get(line) ?? line;
  }

  protected itemSelect(item: unknown): void {
    if (item === null || item === undefined) return;
    this.show({ ...this.entry(), ...this.catalogue().entryFrom(item) });
  }

  protected add(): void {
    if (!this.entry().description) return;
    // Once it is left, the field shows that it is wrong.
    if (this.fields().form.invalid) return leaveField();
    this.document().add(this.entry());
    this.picker.reset();
    this.show(emptyLine());
  }

  /** "Go" on the phone's keyboard ends the new line. */
  protected finish(event: Event): void {
    if (!endsField(event)) return;
    event.preventDefault();
    this.add();
  }

  protected change(was: Line, line: Line): void {
    const key = this.keyOf(was);
    const position = this.document()
      .lines()
      .findIndex((other) => this.keyOf(other) === key);
    // The fields of a line that was removed may tell of it once more as they go.
    if (position < 0) return;
    this.origins.set(line, key);
    this.document().change(position, line);
  }

  private show(entry: Line): void {
    this.fields().show(entry);
    // Last: the fields tell what they show, without taxes that the CRM hasn't told yet.
    this.entry.set(entry);
  }
}
