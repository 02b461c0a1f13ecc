/*
 * Plants made-up answers in the CRM, opens a screen and checks that the app prints the figures
 * beside the right labels. The answers go in through crm.trouble before the app starts, so that
 * they are there when the screen asks. The dashboard has a test of its own, while the tables
 * SUMMARIES and RECORDS yield one test per entry. Texts are compared as ordered lists, so a figure
 * that slips under a neighbour's name fails the test.
 */
import type { Row } from '../demo-crm/installation.ts';
import { expect, maren, test } from './support/test.ts';

// The figures are made up here: no two on a screen are the same, so none can pass for another.

/** A name and its figure stand in lines of their own, which are read as one. */
const AS_READ = { useInnerText: true };

const EURO = { symbol: '€', decimal_separator: ',', thousand_separator: '.', placement: 'after' };

test('the figures of the dashboard stand under their own names', async ({ app, page, crm }) => {
  // The same share goes out as a percentage and as a fraction: 25 comes with a percent_decimal of
  // 0.25.
  const share = (total: number, status: string, percent: number) => ({
    total,
    status,
    percent,
    percent_decimal: percent / 100,
  });
  const json = {
    invoices: {
      total_invoices_awaiting_payment: 4,
      total_invoices: 40,
      percent_total_invoices_awaiting_payment: 10,
      invoice_stats: { formatted_due: '$700', formatted_paid: '$900', formatted_overdue: '$200' },
    },
    leads: { total_leads_converted: 6, total_leads: 30, percent_total_leads_converted: 20 },
    tasks: { total_not_finished_tasks: 15, total_tasks: 50, percent_not_finished_tasks: 30 },
    projects: {
      total_projects_in_progress: 8,
      total_projects: 20,
      percent_in_progress_projects: 40,
    },
    finance_overview: {
      invoices: { xAxis: { data: ['Unpaid', 'Paid'] }, series: [{ data: [4, 36] }] },
      estimates: [share(3, 'Sent', 25), share(9, 'Accepted', 75)],
      proposals: [share(2, 'Open', 40), share(3, 'Declined', 60)],
    },
    weekly_payment_stats: {
      xAxis: { data: ['Monday', 'Tuesday'] },
      series: [{ name: 'Cash', type: 'bar', data: [12000.5, 8000] }],
    },
  };
  await crm.trouble({ on: 'v2/dashboard', json });
  await crm.changeSettings({ sales: EURO });
  await app.startAs(maren, crm);

  const rings = page.locator('app-ring-card');
  await expect
    .soft(rings)
    .toHaveText(
      [
        '4 of 40 Invoices Awaiting Payment',
        '6 of 30 Converted Leads',
        '15 of 50 Not Completed',
        '8 of 20 Projects In Progress',
      ],
      AS_READ,
    );
  // What is missing to a full ring.
  for (const [index, gap] of ['90px', '80px', '70px', '60px'].entries()) {
    // The gap is 100 less the percentage that was sent: 4 of 40 is 10 percent and leaves 90px, 8
    // of 20 is 40 percent and leaves 60px.
    await expect.soft(rings.nth(index).locator('.arc')).toHaveCSS('stroke-dashoffset', gap);
  }
  await expect
    .soft(page.locator('app-tiles li'))
    .toHaveText(['Outstanding $700', 'Paid $900', 'Past Due $200'], AS_READ);
  await expect
    .soft(page.locator('app-status-slides section'))
    .toHaveText(
      ['Estimates 3 Sent 25% 9 Accepted 75%', 'Proposals 2 Open 40% 3 Declined 60%'],
      AS_READ,
    );
  const chart = 'app-chart > [role=img]';
  const payments = page.locator('section', { hasText: 'Weekly Payment Records' }).locator(chart);
  await expect.soft(page.locator(chart).first()).toHaveAccessibleName('Unpaid 4, Paid 36');
  await expect.soft(payments).toHaveAccessibleName('Cash: Monday 12000.5, Tuesday 8000');
  // The accessible name keeps the plain number 12000.5, but the drawn labels follow the sales
  // currency, which parts thousands with a point.
  await expect.soft(payments).toContainText('10.000');
});

/**
 * Task rows carry a status id without a name, so the app has to supply In Progress for 4 and
 * Awaiting Feedback for 2. Ticket rows bring their own names, which must show as they were sent.
 * For tasks, the own count stands before the total: 2 of 11 reads 2/11.
 */
const SUMMARIES: [kind: string, counts: Row[], tiles: string[]][] = [
  [
    'tasks',
    [
      { status_id: '4', total_my_tasks: 2, total_tasks: 11 },
      { status_id: '2', total_my_tasks: 5, total_tasks: 7 },
    ],
    ['In Progress 2/11', 'Awaiting Feedback 5/7'],
  ],
  [
    'tickets',
    [
      { id: '3', name: 'Answered', total: 9 },
      { id: '6', name: 'With the supplier', total: 14 },
    ],
    ['Answered 9', 'With the supplier 14'],
  ],
];

for (const [kind, json, tiles] of SUMMARIES) {
  test(`the summary of ${kind} counts each status under its own name`, async ({
    app,
    page,
    crm,
  }) => {
    await crm.trouble({ on: `${kind}_summary`, json });
    await app.remember(crm, maren);
    await app.start(`/admin/${kind}/list`);
    await page.getByText('Summary').click();
    await expect(page.locator('app-tiles li')).toHaveText(tiles, AS_READ);
  });
}

interface Figures {
  kind: string;
  /** What the CRM says of the record. */
  sent: Row;
  /** From top to bottom. */
  onScreen: string[];
  /**
   * What the list says of the record before it is opened. Without it the row is tapped unchecked;
   * beside is a further text in the same row.
   */
  inRow?: { amount: string; beside?: string };
}

/**
 * Both projects are sent a total and an hourly price, so billing_type has to decide what is told:
 * 2 calls for 85,50€ per hour, 1 for the total of 4.800,00€.
 */
const PRICES = { project_cost: '4800.00', project_rate_per_hour: '85.50', currency: EURO };

/**
 * The keys end up in the test titles. Some expected figures are sums of what is sent: an expense
 * of 200 with 19 and 2.5 percent tax makes 200 + 38 + 5 = 243, and refunds of 30 and 15 make 45.
 * Amounts that are sent must agree with each other: 476 less 120 and 45 leaves 311 of the credit
 * note.
 */
const RECORDS: Record<string, Figures> = {
  'a project that is billed by the hour': {
    kind: 'projects',
    sent: {
      ...PRICES,
      billing_type: '2',
      hours: { logged: '24:30', billable: '18:00', billed: '11:50', unbilled: '06:10' },
      expenses: { total: '900€', billable: '700€', billed: '400€', unbilled: '300€' },
    },
    onScreen: [
      ...['Logged 24:30', 'Billable 18:00', 'Billed 11:50', 'Unbilled 06:10'],
      ...['Total 900€', 'Billable 700€', 'Billed 400€', 'Unbilled 300€'],
      'Rate Per Hour 85,50€',
    ],
  },
  'a project at a fixed rate': {
    kind: 'projects',
    sent: { ...PRICES, billing_type: '1' },
    onScreen: ['Total Rate 4.800,00€'],
  },
  'an expense': {
    kind: 'expenses',
    sent: {
      ...EURO,
      amount: '200.00',
      taxrate: '19.00',
      tax_name: 'VAT',
      taxrate2: '2.50',
      tax_name2: 'City tax',
    },
    onScreen: [
      'Amount 200,00€',
      'Tax 1 19.00%(VAT)',
      'Tax 2 2.50%(City tax)',
      'Total with tax 243,00€',
    ],
    inRow: { amount: '243,00€' },
  },
  'a contract': {
    kind: 'contracts',
    sent: { ...EURO, contract_value: '7250.00' },
    onScreen: ['Contract Value 7.250,00€'],
    inRow: { amount: '7.250,00€' },
  },
  'a credit note': {
    kind: 'credit_notes',
    sent: {
      ...EURO,
      subtotal: '400.00',
      total: '476.00',
      credits_used: '120.00',
      refunds: [
        { id: '1', amount: '30.00' },
        { id: '2', amount: '15.00' },
      ],
      remaining_credits: '311.00',
      formatted_remaining_credits: '311,00€',
    },
    onScreen: [
      'Total: 476,00€',
      'Credits Used: -120,00€',
      'Refund: -45,00€',
      'Remaining Amount: 311,00€',
    ],
    inRow: { amount: '476,00€', beside: 'Remaining 311,00€' },
  },
  'somebody on the staff': {
    kind: 'staffs',
    sent: { hourly_rate: '85.50' },
    onScreen: ['Hourly Rate 85,50€'],
  },
  'a payment in another currency': {
    kind: 'payments',
    sent: {
      currency: EURO,
      amount: '1250.00',
      invoice_total: '2000.00',
      invoice_status: '3',
      invoice_amount_due: '750,00€',
    },
    onScreen: ['Total Amount 1.250,00€', '2.000,00€ 1.250,00€ 750,00€'],
    inRow: { amount: '1.250,00€' },
  },
};

for (const [name, { kind, sent, onScreen, inRow }] of Object.entries(RECORDS)) {
  test(`the figures of ${name} stand under their own names`, async ({ app, page, crm }) => {
    // The later spread wins, so the made-up fields replace those of a real record, and whatever
    // else the screen reads still comes from the CRM.
    const record = { ...(await crm.does(maren, 'GET', `${kind}/1`)), ...sent };
    // Currencies other than the euro lose the default mark. The hourly rate of the staff is sent
    // without a currency, yet is expected as 85,50€.
    for (const { id, symbol } of await crm.rows('currencies')) {
      await crm.change('currencies', id, { isdefault: symbol === EURO.symbol ? '1' : '0' });
    }
    await crm.trouble({ on: `v1/${kind}/1`, json: record });
    // List and view get the same record, so the row and the opened screen speak of the same
    // figures. It is alone in the list, which leaves one row to tap.
    await crm.trouble({ on: `${kind}/search`, json: [record] });
    await app.remember(crm, maren);
    await app.start(`/admin/${kind}/list`);
    const row = app.row('');
    if (inRow) await expect.soft(row.locator('.row-amount')).toHaveText(inRow.amount);
    if (inRow?.beside) await expect.soft(row).toContainText(inRow.beside);
    await row.click();
    const figures = page.locator('app-view').locator('app-tiles li, app-fact, dl > div, tbody tr');
    // Given a list, toContainText wants the texts in this order but lets other lines stand between
    // them, so a record may show more than is named here.
    await expect(figures).toContainText(onScreen, AS_READ);
  });
}
