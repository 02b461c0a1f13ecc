/*
 * Draws the custom fields of a kind of record and adds a control for each to the part of the form
 * that the caller provides. The definitions come from the API on the first opening, or from a map
 * keyed by that part of the form when it is opened again. Controls are made before the definitions
 * reach the signal that the template draws from. Dates are filled in separately by an effect,
 * since their text depends on the CRM's format.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, signal } from '@angular/core';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  ReactiveFormsModule,
  Validators,
} from '@angular/forms';
import { type DateType, DateTimePipe } from '../../core/formats/pipes';
import { type Id, isOn } from '../../core/values';
import { answerTo, Overdue } from '../api/answers';
import { toLineBreaks } from '../api/encoding';
import type { Choice } from '../fields/choice';
import { ColourField } from '../fields/colour-field';
import { fillUntouched } from '../fields/controls';
import { DateField } from '../fields/date-field';
import { SelectField } from '../fields/select-field';
import { TextField } from '../fields/text-field';
import { TickField } from '../fields/tick-field';
import { type CustomFieldDefinition, CustomFieldApiService } from './custom-field-api.service';

/** By their part of the form. A tab of an editor that opens once more draws them without asking again. */
const known = new WeakMap<FormGroup, CustomFieldDefinition[]>();

/**
 * Its keys also decide which types are drawn as text fields, so a type that is missing here and in
 * the template's cases isn't drawn.
 */
const TEXT_TYPES = { input: 'text', number: 'number', textarea: 'area' } as const;
const DATE_TYPES: Partial<Record<CustomFieldDefinition['type'], DateType>> = {
  date_picker: 'date',
  date_picker_time: 'datetime',
};

/** The fields that the CRM's administrators have added to a kind of record. */
@Component({
  selector: 'app-custom-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColourField, DateField, ReactiveFormsModule, SelectField, TextField, TickField],
  template: `
    <ng-container [formGroup]="fieldTo">
      @for (definition of custom_fields(); track definition.custom_field_id) {
        @let name = '' + definition.custom_field_id;
        @switch (definition.type) {
          @case ('select') {
            <app-select-field
              [name]="name"
              [caption]="definition.label"
              [choices]="choicesOf(definition)"
            />
          }
          @case ('multiselect') {
            <app-select-field
              [name]="name"
              [caption]="definition.label"
              [choices]="choicesOf(definition)"
              [isMultiple]="true"
            />
          }
          @case ('checkbox') {
            <fieldset [formGroupName]="name">
              <legend>
                @if (isRequired(definition)) {
                  <b class="star">* </b>
                }
                {{ definition.label }}
              </legend>
              @for (option of definition.options; track $index) {
                <app-tick-field [name]="'' + $index" [caption]="option" [ticked]="option" />
              }
            </fieldset>
          }
          @case ('date_picker') {
            <app-date-field [name]="name" [caption]="definition.label" />
          }
          @case ('date_picker_time') {
            <app-date-field [name]="name" [caption]="definition.label" type="datetime" />
          }
          @case ('colorpicker') {
            <app-colour-field [name]="name" [caption]="definition.label" />
          }
          @default {
            @if (textType(definition); as type) {
              <app-text-field
                [name]="name"
                [caption]="definition.label"
                [type]="type"
                [isSigned]="true"
              />
            }
          }
        }
      }
    </ng-container>
  `,
  styles: `
    :host {
      display: contents;
    }
    fieldset {
      min-width: 0;
      margin: 0;
      padding: 0;
      border: 0;
    }
    legend {
      padding: 0 0 var(--gap-1);
      color: var(--muted);
      font-size: 0.8125rem;
      overflow-wrap: anywhere;
    }
  `,
})
export class CustomFieldsComponent {
  private readonly api = inject(CustomFieldApiService);
  private readonly dates = inject(DateTimePipe);

  readonly form = input.required<FormGroup>();
  readonly type = input.required<string>();
  /**
   * Without it the fields are read for the kind alone, and none is marked as touched.
   */
  readonly typeid = input<Id | null>();

  protected readonly custom_fields = signal<CustomFieldDefinition[]>([]);
  protected readonly isRequired = ({ required }: CustomFieldDefinition) => isOn(required);

  private readonly overdue = new Overdue(() => this.read(), true);

  /**
   * Runs again whenever the definitions change. Types without an entry in DATE_TYPES are skipped,
   * as their controls got their value when they were made.
   */
  constructor() {
    // How the CRM writes dates may become known later than the fields.
    effect(() => {
      for (const { custom_field_id, type, value } of this.custom_fields()) {
        const dateType = DATE_TYPES[type];
        if (!dateType) continue;
        const text = this.dates.transform(String(value ?? ''), dateType);
        fillUntouched(this.fieldTo, { [custom_field_id]: text });
      }
    });
  }

  /**
   * The form must already hold a group at custom_fields, then the type: the cast hides the null
   * that get() returns for a missing path.
   */
  get fieldTo(): FormGroup {
    return this.form().get(['custom_fields', this.type()]) as FormGroup;
  }

  ngOnInit(): void {
    // Remembered definitions mean that an earlier reading has added the controls to this same
    // group, so drawing them is all that is left.
    const definitions = known.get(this.fieldTo);
    if (definitions) this.custom_fields.set(definitions);
    else void this.read();
  }

  /**
   * Serves the first opening and the callback given to Overdue, so it has to bear repetition:
   * definitions are replaced, while controls that exist are left alone.
   */
  private async read(): Promise<void> {
    // Until they are there, nobody knows whether one has to be filled in. The form can't be saved meanwhile.
    this.fieldTo.markAsPending();
    const definitions = await answerTo(this.api.get(this.typeid(), this.type()));
    void this.overdue.note(definitions);
    for (const definition of definitions ?? []) {
      // Ids may be numbers, but controls go by text; the template makes the same name from the id.
      const name = String(definition.custom_field_id);
      // A control that is there already holds what the user has typed.
      if (!this.fieldTo.contains(name)) this.fieldTo.addControl(name, this.controlFor(definition));
    }
    // Ends the pending state. Adding a control would do so too, but there may have been none to
    // add.
    this.fieldTo.updateValueAndValidity();
    // An old record may lack what has to be filled in since, and nobody could tell why it can't be saved.
    if (this.typeid()) this.fieldTo.markAllAsTouched();
    // An answer that failed isn't remembered, so the next opening asks again.
    if (definitions) known.set(this.fieldTo, definitions);
    // Comes last because the template looks controls up by name, and each has to exist by the time
    // its field is drawn.
    this.custom_fields.set(definitions ?? []);
  }

  /** What a record has chosen of several stays among them, also when it is no longer offered. */
  protected choicesOf({ type, options, value }: CustomFieldDefinition): Choice[] {
    const offered = options ?? [];
    const isRetired = (text: string) => !offered.some((option) => String(option) === String(text));
    // With "A" and "B" offered and a value of "B,C", "C" is retired and the choices are A, B, C.
    // For a single select nothing is added.
    const retired = type === 'multiselect' ? chosenIn(offered, value).filter(isRetired) : [];
    return [...offered, ...retired].map((text) => ({ value: text, text }));
  }

  /**
   * Undefined for an unknown type, for which the template then draws nothing.
   */
  protected textType({ type }: CustomFieldDefinition) {
    return type in TEXT_TYPES ? TEXT_TYPES[type as keyof typeof TEXT_TYPES] : undefined;
  }

  /**
   * The shape of the control follows the field: a list of texts for a multiselect, a group of
   * boxes for checkboxes, a single value otherwise.
   */
  private controlFor(definition: CustomFieldDefinition): AbstractControl {
    const { type, value } = definition;
    const options = definition.options ?? [];
    const rules = isOn(definition.required) ? [Validators.required] : [];
    switch (type) {
      case 'multiselect':
        // An empty list counts as missing for the required rule.
        return new FormControl(chosenIn(options, value), rules);
      case 'checkbox': {
        const ticked = chosenIn(options, value);
        // A box holds the text of its option when ticked and false when not. Options "Red" and
        // "Blue" with the value "Blue" give { 0: false, 1: 'Blue' }, under the same indexes that
        // the template uses as names.
        const boxes = options.map((option, index) => [
          index,
          new FormControl(ticked.includes(option) && option, rules),
        ]);
        return new FormGroup(Object.fromEntries(boxes));
      }
      case 'textarea':
        // A value of digits may arrive as a number, hence String; an absent one is passed on as it
        // is, or it would read "undefined".
        return new FormControl(value && toLineBreaks(String(value)), rules);
      default:
        return new FormControl(value, rules);
    }
  }
}

/** Several choices arrive as a list, or joined by commas, which may stand in an option, too. */
function chosenIn(options: string[], value: CustomFieldDefinition['value']): string[] {
  // Options are texts, so ids in a list have to become texts to match them.
  if (Array.isArray(value)) return value.map(String);
  const partsOf = (text: unknown) =>
    String(text ?? '')
      .split(',')
      .map((part) => part.trim())
      .filter(Boolean);
  // The commas at both ends make only whole parts match: ",Red," isn't found in ",Reddish,".
  const joined = (text: unknown) => `,${partsOf(text).join()},`;
  // Options "Red, dark" and "Blue" with the value "Red, dark,Green": the value becomes
  // ",Red,dark,Green,", which contains ",Red,dark," but not ",Blue,".
  const offered = options.filter((option) => joined(value).includes(joined(option)));
  const known = offered.flatMap(partsOf);
  // Parts that no matched option accounts for are kept as choices of their own. In the same
  // example "Red" and "dark" are covered, so the result is "Red, dark" and "Green".
  return [...offered, ...partsOf(value).filter((part) => !known.includes(part))];
}
