import { readDate, showDate } from './dates.ts';
import { isEmpty } from './fields.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { named, type Routes } from './kind.ts';
import { kindCalled } from './relations.ts';

type FieldKind =
  | 'input'
  | 'number'
  | 'textarea'
  | 'select'
  | 'multiselect'
  | 'checkbox'
  | 'date_picker'
  | 'date_picker_time'
  | 'colorpicker';

/**
 * The fields that administrators have added to a kind of record, by their ids: the type, the label
 * (with a star when something has to be entered) and what can be chosen. Records keep values by id,
 * and no two kinds share one.
 */
export type CustomFields = Record<number, [type: FieldKind, label: string, options?: string]>;

export interface CustomField {
  id: string;
  type: FieldKind;
  label: string;
  isRequired: boolean;
  options: string[];
}

export type Values = Record<string, unknown>;

export function fieldsOf(crm: Installation, fieldto: string): CustomField[] {
  const kind = Object.values(crm.kinds).find((kind) => kind.fieldto === fieldto);
  return Object.entries(kind?.customFields ?? {}).map(([id, [type, label, options = '']]) => ({
    id,
    type,
    label: label.replace(' *', ''),
    isRequired: label.endsWith('*'),
    options: options ? options.split(', ') : [],
  }));
}

const isMany = ({ type }: CustomField) => type === 'checkbox' || type === 'multiselect';

function read(crm: Installation, field: CustomField, sent: unknown): unknown {
  const { type } = field;
  if (isMany(field)) {
    // Checkboxes also come as an object: the option's number, and its text or false.
    const given = sent && typeof sent === 'object' ? Object.values(sent) : [sent];
    const isUnticked = (option: unknown) => type === 'checkbox' && String(option) === 'false';
    return given.filter((option) => !isEmpty(option) && !isUnticked(option)).map(String);
  }
  if (type === 'date_picker') return readDate(crm, sent, 'date');
  if (type === 'date_picker_time') return readDate(crm, sent, 'datetime');
  return String(sent ?? '');
}

export function takeCustomFields(crm: Installation, fieldto: string, row: Row, sent: Row): Values {
  const values: Values = { ...row['custom_fields'] };
  const given = sent['custom_fields']?.[fieldto] ?? {};
  for (const field of fieldsOf(crm, fieldto)) {
    if (field.id in given) values[field.id] = read(crm, field, given[field.id]);
    // An unticked box is an answer, too.
    if (field.isRequired && field.type !== 'checkbox' && isEmpty(values[field.id])) {
      throw new Refusal(`The ${field.label} field is required.`);
    }
  }
  return values;
}

/** The values of a record, as people read them. */
export function showCustomFields(crm: Installation, fieldto: string): (row: Row) => Row[] {
  const fields = fieldsOf(crm, fieldto);
  const text = (field: CustomField, value: any): string => {
    if (isEmpty(value)) return '';
    if (isMany(field)) return value.join(', ');
    if (field.type === 'date_picker') return showDate(crm, value, 'date');
    return field.type === 'date_picker_time' ? showDate(crm, value, 'datetime') : value;
  };
  return ({ custom_fields = {} }) =>
    fields.map((field) => ({ label: field.label, value: text(field, custom_fields[field.id]) }));
}

function definitions(crm: Installation, fieldto: string, values: Values = {}) {
  const fields = fieldsOf(crm, fieldto);
  if (!fields.length) throw new Refusal('No data were found');
  return fields.map((field) => {
    const { id, type, label, isRequired } = field;
    // The database holds an empty text for a field without choices.
    const options = field.options.length ? field.options : '';
    const stored = values[id] ?? (isMany(field) ? [] : '');
    // A single ticked box comes as a text, several come as a list.
    const value = type === 'checkbox' && (stored as string[]).length < 2 ? String(stored) : stored;
    return { custom_field_id: id, label, type, options, value, required: isRequired ? 1 : '0' };
  });
}

export const customFieldRoutes: Routes = {
  'GET v1/custom_fields/:fieldto': ({ crm, params }) => ({
    json: definitions(crm, params['fieldto']!),
  }),
  'GET v1/custom_fields/:fieldto/:id': (call) => {
    const fieldto = call.params['fieldto']!;
    const { custom_fields } = named(kindCalled(fieldto), call);
    return { json: definitions(call.crm, fieldto, custom_fields) };
  },
};
