/*
 * Invents values for custom fields, so that the other generators can fill their records.
 * sampleValues() looks up the fields of one kind of record once and returns a function; each call
 * of it draws a fresh set, with sample() choosing a value that fits the type of the field.
 */
import { type CustomField, fieldsOf, type Values } from '../custom-fields.ts';
import type { Dice } from '../dice.ts';
import type { Installation } from '../installation.ts';

/** What somebody has filled in, for records that nobody filled in. */
function sample({ type, options }: CustomField, dice: Dice): unknown {
  // Months stay below 10 and days between 10 and 28, so one fixed zero is enough padding and the
  // day exists in each month, as in 2021-04-17.
  const day = `20${dice.between(18, 26)}-0${dice.between(1, 9)}-${dice.between(10, 28)}`;
  switch (type) {
    case 'input':
      return `${dice.pick(['A', 'C', 'K'])}-${dice.between(1000, 9999)}`;
    case 'number':
      return String(dice.between(1, 80) * 250);
    case 'textarea':
      return dice.pick(['Ring twice.\nThe bell is loud.', 'Through the yard', 'Only before noon']);
    case 'select':
      return dice.pick(options);
    // Each option is drawn by itself, so the list keeps the order of the options and can be empty,
    // even for a required field.
    case 'multiselect':
    case 'checkbox':
      return options.filter(() => dice.chance(0.4));
    case 'date_picker':
      return day;
    case 'date_picker_time':
      return `${day} ${dice.between(10, 16)}:30:00`;
    case 'colorpicker':
      return dice.pick(['#24506b', '#c98d3f', '#2f6b4a']);
  }
}

/** Makes the values of one record at each call: required fields always, others now and then. */
export function sampleValues(crm: Installation, fieldto: string, dice: Dice): () => Values {
  const fields = fieldsOf(crm, fieldto);
  return () => {
    const values: Values = {};
    for (const field of fields) {
      // A field that is left out has no key at all, rather than an empty value.
      if (field.isRequired || dice.chance(0.3)) values[field.id] = sample(field, dice);
    }
    return values;
  };
}
