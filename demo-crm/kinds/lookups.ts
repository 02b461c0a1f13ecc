import type { Kind } from '../kind.ts';

const table = (columns: string[], ...rows: unknown[][]): Kind => ({
  seed: () =>
    rows.map((row) => Object.fromEntries(columns.map((column, index) => [column, row[index]]))),
});

/** Short lists that records refer to. */
export const lookups: Record<string, Kind> = {
  payment_modes: table(['id', 'name'], ['1', 'Bank'], ['2', 'Credit card'], ['3', 'Cash']),
  taxes: table(
    ['id', 'name', 'taxrate'],
    ['1', 'VAT', '19.00'],
    ['2', 'Reduced VAT', '7.00'],
    ['3', 'City tax', '2.50'],
  ),
  expense_categories: table(
    ['id', 'name'],
    ['1', 'Travel'],
    ['2', 'Office supplies'],
    ['3', 'Software'],
    ['4', 'Meals'],
  ),
  project_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Not Started', '#989898'],
    ['2', 'In Progress', '#03a9f4'],
    ['3', 'On Hold', '#ff6f00'],
    ['5', 'Finished', '#16a34a'],
    ['4', 'Cancelled', '#84c529'],
  ),
  task_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Not Started', '#989898'],
    ['4', 'In Progress', '#03a9f4'],
    ['3', 'Testing', '#c4bebe'],
    ['2', 'Awaiting Feedback', '#adca65'],
    ['5', 'Complete', '#84c529'],
  ),
  ticket_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Open', '#ff2d42'],
    ['2', 'In progress', '#22c55e'],
    ['3', 'Answered', '#2563eb'],
    ['4', 'On Hold', '#64748b'],
    ['5', 'Closed', '#03a9f4'],
  ),
  lead_statuses: table(
    ['id', 'name', 'color'],
    ['2', 'New', '#28b8da'],
    ['3', 'Contacted', '#757575'],
    ['4', 'Qualified', '#84c529'],
    ['1', 'Customer', '#7cb342'],
  ),
  subscription_statuses: table(
    ['id', 'name', 'color'],
    ['active', 'Active', '#84c529'],
    ['future', 'Future', '#84c529'],
    ['past_due', 'Past Due', '#ff6f00'],
    ['unpaid', 'Unpaid', '#fc2d42'],
    ['canceled', 'Canceled', '#777'],
  ),
};
