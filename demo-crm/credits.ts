import type { Installation, Row } from './installation.ts';
import { Decimal } from './money.ts';

/** The books of credit notes: what invoices have taken, what was paid back, and what is left. */

export const OPEN = '1';
export const CLOSED = '2';
export const VOID = '3';

const sumOf = (entries: Row[]): Decimal =>
  entries.reduce<Decimal>((sum, { amount }) => sum.plus(Decimal.of(amount)), Decimal.of(0));

export const usedOf = ({ applied }: Row): Decimal => sumOf(applied);

export const remainingOf = ({ total, applied, refunds }: Row): Decimal =>
  Decimal.of(total).minus(sumOf([...applied, ...refunds]));

/** Has to follow every change of a credit note. What is used up is closed, until some of it comes back. */
export function close(note: Row): void {
  if (note['status'] === VOID) return;
  note['status'] = Number(remainingOf(note).toCents()) > 0 ? OPEN : CLOSED;
}

/** What every invoice has taken, by the invoices' ids. */
export const creditsByInvoice = (crm: Installation): Map<string, Row[]> =>
  Map.groupBy(
    crm
      .rows('credit_notes')
      .flatMap(({ id: credit_id, credit_note_number, applied }) =>
        applied.map((credit: Row) => ({ ...credit, credit_id, credit_note_number })),
      ),
    ({ invoice_id }) => invoice_id,
  );
