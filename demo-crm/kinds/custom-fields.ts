/*
 * Supplies the custom fields that the demo starts with and invents answers to them. The seed turns
 * the list into rows whose ids follow from their position. Seeding code calls sampleValues once
 * for a sort of record, and the function it gets back makes the values of one more record at each
 * call. That function decides field by field whether there is an answer and leaves its form to
 * sample. All chance comes from the dice that are passed in, so the order of the draws is part of
 * the result.
 */
import { type CustomField, fieldsOf, type Values } from '../custom-fields.ts';
import type { Dice } from '../dice.ts';
import type { Installation } from '../installation.ts';
import type { Kind } from '../kind.ts';

/** What the administrators have added: the kind, the type, the label and what can be chosen. */
const FIELDS: [fieldto: string, type: CustomField['type'], label: string, options?: string][] = [
  ['staff', 'input', 'Employee number *'],
  ['staff', 'date_picker', 'Joined on'],
  ['staff', 'checkbox', 'Trained in', 'First aid, Fire safety, Data protection'],
  ['staff', 'colorpicker', 'Colour in the calendar'],
  ['customers', 'select', 'Delivery terms *', 'Ex works, Free delivery, Collected'],
  ['customers', 'number', 'Credit limit'],
  ['customers', 'checkbox', 'Label colours', 'Red, Dark Red, Green, Dark Green'],
  ['customers', 'multiselect', 'Interested in', 'Catalogue, Samples, Trade fairs, Web shop'],
  ['customers', 'date_picker', 'Contract since'],
  ['customers', 'date_picker_time', 'Next visit'],
  ['customers', 'textarea', 'How to find them'],
  ['contacts', 'date_picker', 'Birthday'],
  ['contacts', 'multiselect', 'Speaks', 'English, German, French, Arabic, Japanese'],
  ['contacts', 'checkbox', 'Invite to *', 'Summer party, Trade fair, Webinars'],
  ['contacts', 'input', 'Assistant'],
  ['invoice', 'input', 'Purchase order'],
  ['invoice', 'select', 'Cost centre', 'North, South, Abroad'],
  ['items', 'number', 'Weight in kg'],
  ['items', 'input', 'Shelf'],
  ['credit_note', 'select', 'Reason *', 'Damaged, Returned, Wrong price'],
  ['estimate', 'date_picker_time', 'Site visit'],
  ['estimate', 'textarea', 'Conditions on site'],
  ['proposal', 'colorpicker', 'Colour of the cover'],
  ['proposal', 'checkbox', 'Enclose', 'Price list, References, Samples'],
  ['leads', 'number', 'Budget'],
  ['leads', 'multiselect', 'Heard of us through', 'Friends, Trade fair, Web search'],
  ['projects', 'date_picker', 'Hand-over'],
  ['projects', 'input', 'Site'],
  ['tasks', 'checkbox', 'Needs', 'Van, Ladder, Two people'],
  ['tasks', 'date_picker_time', 'Not before'],
  ['tickets', 'input', 'Serial number'],
  ['tickets', 'select', 'Warranty', 'Yes, No, Unknown'],
  ['contracts', 'date_picker', 'Notice by'],
  ['contracts', 'textarea', 'Special terms'],
  ['expenses', 'select', 'Paid by *', 'Company card, Cash, Own money'],
  ['expenses', 'number', 'Kilometres'],
];

/** A star marks what is required. */
export const custom_fields: Kind = {
  // The id is the position in the list, counted from 1: 'Delivery terms *' is the fifth entry and
  // gets the id '5', the label 'Delivery terms', required true and three options. A new entry in
  // the middle shifts the ids after it, while customers.ts repeats 5 to 11 and invoices.ts 16 and
  // 17, so add at the end. Without a list of choices, options stays undefined.
  seed: () =>
    FIELDS.map(([fieldto, type, label, options], index) => ({
      id: String(index + 1),
      fieldto,
      type,
      label: label.replace(' *', ''),
      required: label.endsWith('*'),
      options: options?.split(', '),
    })),
};

/** What somebody has filled in, for records that nobody filled in. */
function sample({ type, options = [] }: CustomField, dice: Dice): unknown {
  // The zero before the month works because it has one digit, and the day has two and stops at 28,
  // which every month has. The three draws are made for every type, also for those that don't use
  // the day.
  const day = `20${dice.between(18, 26)}-0${dice.between(1, 9)}-${dice.between(10, 28)}`;
  switch (type) {
    case 'input':
      return `${dice.pick(['A', 'C', 'K'])}-${dice.between(1000, 9999)}`;
    case 'number':
      // Steps of 250, so 4 becomes '1000' and the highest is '20000', as text.
      return String(dice.between(1, 80) * 250);
    case 'textarea':
      return dice.pick(['Ring twice.\nThe bell is loud.', 'Through the yard', 'Only before noon']);
    case 'select':
      return dice.pick(options);
    case 'multiselect':
    case 'checkbox':
      // Each option is drawn for by itself, so the array keeps the order of the options and can be
      // empty.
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
  // The fields are looked up once, when the maker is made, so they have to be there before that.
  const fields = fieldsOf(crm, fieldto);
  return () => {
    const values: Values = {};
    for (const field of fields) {
      // A required field takes no draw for the chance. A field that is passed over leaves no key
      // at all, rather than an empty value.
      if (field.required || dice.chance(0.3)) values[field.id] = sample(field, dice);
    }
    return values;
  };
}
