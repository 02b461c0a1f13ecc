import type { Id } from '../core/values';

export interface LineTax {
  id?: Id;
  name: string;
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

/** How the server tells a line's taxes apart: by name and rate in one text. */
const taxNames = ({ taxrate }: Line): string[] =>
  (taxrate ?? []).map((tax) => `${tax.name}|${tax.taxrate}`);

/** The lines of a new document, part by part. */
export function appendLines(form: FormData, lines: readonly Line[]): void {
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

/** The lines of a changed document: whole, because they replace all that the server had. */
export const lineObjects = (lines: readonly Line[]): object[] =>
  lines.map((line, order) => {
    const { taxrate: _, ...rest } = line;
    return { ...rest, taxname: taxNames(line), order: String(order) };
  });
