import type { Id } from '../core/values';
import { type CustomFieldValues, formOf, omit, toLineBreaks } from '../records/api/encoding';

export interface LineTax {
  id?: Id;
  /** A tax that is called "19" may arrive as a number. */
  name: number | string;
  taxrate: number | string;
}

/** A line of a sales document. One that the server sent keeps the server's other fields, too. */
export interface Line {
  id?: Id;
  description: string;
  long_description: string;
  qty: number | string | null;
  rate: number | string | null;
  unit: string;
  taxrate?: LineTax[] | null;
}

export const emptyLine = (): Line => ({
  description: '',
  long_description: '',
  qty: 1,
  rate: 0,
  unit: '',
  taxrate: [],
});

/** A line that the server sent, as an editor holds it. */
export const editableLine = (line: Line): Line => ({
  ...line,
  long_description: toLineBreaks(line.long_description),
});

/** Taxes are told apart by name and rate: VAT at 7 and VAT at 19 are two. */
export const taxKey = ({ name, taxrate }: LineTax): string => `${name}|${Number(taxrate)}`;

/** How the server reads a line's taxes: name and rate in one text. */
const taxNames = ({ taxrate }: Line): string[] =>
  (taxrate ?? []).map((tax) => `${tax.name}|${tax.taxrate}`);

/** The lines of a new document, part by part. */
function appendLines(form: FormData, lines: readonly Line[]): void {
  lines.forEach((line, order) => {
    const append = (field: string, value: unknown) =>
      form.append(`newitems[${order}]${field}`, String(value ?? ''));
    for (const name of taxNames(line)) append('[taxname][]', name);
    append('[order]', order);
    append('[description]', line.description);
    append('[long_description]', line.long_description);
    append('[qty]', line.qty);
    append('[rate]', line.rate);
    append('[unit]', line.unit);
  });
}

/** What an editor hands over: the form's values in the order in which they are sent, and the lines. */
export interface DocumentValues extends CustomFieldValues {
  lines: readonly Line[];
  /** The lines that the document had; those that are sent replace them all. */
  removed_items: readonly Id[];
  project_id?: Id | null;
}

/**
 * A new document: its custom fields, everything else in its order, and the lines. There is
 * nothing to remove yet.
 */
export function documentForm({ lines, ...value }: DocumentValues): FormData {
  const form = formOf(omit(value, 'removed_items'));
  appendLines(form, lines);
  return form;
}

/** Where the server wants to hear of a project only if there is one. */
export const newDocument = (value: DocumentValues): FormData =>
  documentForm(value.project_id ? value : omit(value, 'project_id'));

/**
 * A changed document travels whole. A project that was never chosen is left out; one that was taken away
 * travels as null.
 */
export const changedDocument = ({ lines, ...value }: DocumentValues): object => ({
  ...(value.project_id === '' ? omit(value, 'project_id') : value),
  newitems: lines.map((line, order) => {
    const { taxrate: _, ...rest } = line;
    return { ...rest, taxname: taxNames(line), order: String(order) };
  }),
  items: [],
});
