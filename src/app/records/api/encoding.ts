import { readText } from '../../core/php-answers';
import type { Written } from '../../core/values';

/** How a form's value becomes the multipart body that the server reads. The form itself never changes. */
export interface CustomFieldValues {
  custom_fields?: Record<string, Record<string, unknown>>;
}

const isGroup = (value: unknown): value is object => typeof value === 'object' && value !== null;

/**
 * Custom fields travel as `custom_fields[<fieldto>][<field id>]`. Several values of one field take their
 * index along, and unticked options travel as "false".
 */
export function appendCustomFields(form: FormData, { custom_fields }: CustomFieldValues): void {
  for (const [fieldto, values] of Object.entries(custom_fields ?? {})) {
    for (const [id, value] of Object.entries(values)) {
      const key = `custom_fields[${fieldto}][${id}]`;
      if (isGroup(value)) {
        for (const [index, each] of Object.entries(value))
          form.append(`${key}[${index}]`, String(each));
      } else if (value !== null && value !== undefined) {
        form.append(key, String(value));
      }
    }
  }
}

/** Lists travel as one part for each value; what is empty travels as the empty text. */
export function appendValues(form: FormData, values: object): void {
  for (const [key, value] of Object.entries(values)) {
    if (Array.isArray(value)) for (const each of value) form.append(`${key}[]`, String(each));
    else if (value instanceof File) form.append(key, value);
    else form.append(key, value === null || value === undefined ? '' : String(value));
  }
}

/** A new record: its custom fields, then everything else in its order. */
export function formOf(values: object): FormData {
  const form = new FormData();
  const { custom_fields, ...rest } = values as CustomFieldValues;
  appendCustomFields(form, { custom_fields });
  appendValues(form, rest);
  return form;
}

/** An object without some of its keys. */
export function omit<T extends object, K extends keyof T>(object: T, ...keys: K[]): Omit<T, K> {
  const rest = { ...object };
  for (const key of keys) delete rest[key];
  return rest;
}

/** The server's line breaks, as a text area shows them. A text with no other markup is plain without them. */
export function toLineBreaks(text: Written): string {
  const sent = String(text ?? '');
  const lines = sent.replace(/<br\s*\/?>(\r\n|\n|\r)?/gi, '\n');
  return lines === sent ? sent : readText(lines);
}

/** Where nobody wrote a note, some servers keep the word "null". */
export const noteIn = (note: Written): string => (note === 'null' ? '' : String(note ?? ''));
