import { computed, DestroyRef, Directive, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type AbstractControl, ControlContainer, Validators } from '@angular/forms';
import { type TextKey, Texts } from '../../core/texts';

/** Lets a field component find the control that it names in the form around it. */
export const formAround = [
  { provide: ControlContainer, useFactory: () => inject(ControlContainer, { skipSelf: true }) },
];

/** What all fields of an editor share: the control of their name, their label, and whether they must be filled. */
@Directive()
export class Field {
  private readonly form = inject(ControlContainer);
  private readonly texts = inject(Texts);
  private readonly destroyed = inject(DestroyRef);

  readonly name = input.required<string>();
  readonly label = input<TextKey>();
  /** A label that the server gives. */
  readonly caption = input('');

  /** Has the star of those that must be filled, though it may stay empty. */
  readonly isStarred = input(false);

  /** The control's value, for templates to follow. */
  readonly value = signal<unknown>(undefined);
  readonly isDisabled = signal(false);
  readonly isRequired = signal(false);
  /** Stands in the way of saving, and has to be seen. The kit marks its own fields. */
  readonly isWrong = signal(false);
  readonly title = computed(() => {
    const label = this.label();
    return label ? this.texts.of(label) : this.caption();
  });

  get control(): AbstractControl {
    return this.form.control!.get(this.name())!;
  }

  ngOnInit(): void {
    const read = () => {
      this.value.set(this.control.value);
      this.isDisabled.set(this.control.disabled);
      this.isRequired.set(this.control.hasValidator(Validators.required));
      this.isWrong.set(this.control.invalid && this.control.touched);
    };
    read();
    this.control.events.pipe(takeUntilDestroyed(this.destroyed)).subscribe(read);
  }

  /** What the user chose, as if they had typed it. */
  choose(value: unknown): void {
    this.control.setValue(value);
    this.control.markAsDirty();
    this.control.markAsTouched();
  }
}

/** The inputs that a field component passes on to its `Field`. */
export const field = { directive: Field, inputs: ['name', 'label', 'caption', 'isStarred'] };
