import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TextPipe } from '../../core/texts';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';
import { ReadableNumber } from './readable-number';

/** A line of text, a number, a password with its eye, or an area of four lines. */
@Component({
  selector: 'app-text-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FieldLabel,
    IonButton,
    IonIcon,
    IonInput,
    IonTextarea,
    ReactiveFormsModule,
    ReadableNumber,
    TextPipe,
  ],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    @if (type() === 'area') {
      <ion-textarea
        class="field"
        dir="auto"
        labelPlacement="floating"
        [placeholder]="placeholder()"
        [rows]="4"
        [formControlName]="field.name()"
      >
        <app-field-label slot="label" />
      </ion-textarea>
    } @else {
      <ion-input
        class="field"
        labelPlacement="floating"
        [type]="shownType()"
        [attr.aria-label]="spoken()"
        [inputmode]="keys()"
        [autocomplete]="type() === 'password' ? 'new-password' : 'off'"
        [formControlName]="field.name()"
      >
        <div slot="label"><app-field-label /><ng-content /></div>
        @if (prefix(); as prefix) {
          <span slot="start" class="prefix"
            ><bdi>{{ prefix }}</bdi></span
          >
        }
        @if (type() === 'password') {
          <ion-button
            slot="end"
            fill="clear"
            [attr.aria-label]="'show_password' | text"
            [attr.aria-pressed]="isShown()"
            (click)="isShown.set(!isShown())"
          >
            <ion-icon
              slot="icon-only"
              [name]="isShown() ? 'eye-off-outline' : 'eye-outline'"
              aria-hidden="true"
            />
          </ion-button>
        }
      </ion-input>
    }
  `,
})
export class TextField {
  protected readonly field = inject(Field);
  readonly type = input<'text' | 'email' | 'tel' | 'url' | 'number' | 'password' | 'area'>('text');
  /** Tells in an empty area what to write there. */
  readonly placeholder = input('');
  /** Stands before what is typed, such as the letters of a document's number. */
  readonly prefix = input('');
  /** What it is called where no label shows. */
  readonly spoken = input<string>();
  /** Digits that make no amount: the phone offers them, and zeros at the front stay. */
  readonly isDigits = input(false);

  /** An amount that may lie below 0. */
  readonly isSigned = input(false);

  protected readonly isShown = signal(false);
  /** Which keys the phone offers. The decimal ones have no minus on an iPhone. */
  protected readonly keys = computed(() => {
    if (this.type() === 'number') return this.isSigned() ? undefined : 'decimal';
    return this.isDigits() ? 'numeric' : undefined;
  });
  protected readonly shownType = computed(() => {
    const type = this.type();
    if (type === 'area' || (type === 'password' && this.isShown())) return 'text';
    return type;
  });
}
