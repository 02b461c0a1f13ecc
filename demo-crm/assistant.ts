/*
 * Answers chat questions about a CRM by matching words against its records. `answerAssistant`
 * finds the installation and the signed-in staff member, then hands the message to `answerTo`.
 * That looks for a customer's name first, then for a topic, then for a kind of record to count,
 * and falls back to example questions. Whatever it reads from the records takes the `view` right
 * for the feature.
 */
import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { daysOverdue, isAwaitingPayment } from './billing.ts';
import { currencyOf } from './currencies.ts';
import { day, daysSince, showDate } from './dates.ts';
import { sum } from './figures.ts';
import { type Answer, HttpFailure, readBody } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { isAllowed } from './kind.ts';
import { money } from './money.ts';
import { fullName } from './people.ts';
import { plain } from './query.ts';

interface Question {
  message?: string;
  userData?: { site_url?: string; token?: string; key?: string };
}

/** How long it thinks, unless a test makes it wait for `assistant/chat` differently. */
const THINKING = 1500;

/** It names a few and counts the rest. */
const NAMED = 5;

const COUNTED = ['customers', 'invoices', 'estimates', 'projects', 'tasks', 'tickets', 'leads'];

/**
 * Seven rows give five lines and then "… and 2 more"; five rows or fewer get no such ending.
 */
const list = (rows: Row[], write: (row: Row) => string): string =>
  rows
    .slice(0, NAMED)
    .map((row) => `\n- ${write(row)}`)
    .join('') + (rows.length > NAMED ? `\n… and ${rows.length - NAMED} more` : '');

const left = (crm: Installation, { total_left_to_pay, currency }: Row): string =>
  money(total_left_to_pay, currencyOf(crm, currency));

/** Sums of several currencies stand side by side. */
function amounts(crm: Installation, rows: Row[], field: string): string {
  const perCurrency = Map.groupBy(rows, ({ currency }) => currency);
  const sums = Array.from(perCurrency, ([currency, some]) =>
    money(sum(some, field), currencyOf(crm, currency)),
  );
  return new Intl.ListFormat('en').format(sums);
}

const invoiceLine = (crm: Installation, invoice: Row): string => {
  // An invoice has to point to an existing customer, as taking `company` from undefined would
  // throw.
  const { company } = crm.find('customers', invoice['clientid'])!;
  return `${invoice['invoice_number']}, ${company}: **${left(crm, invoice)}**`;
};

function overdue(crm: Installation): string {
  // `daysOverdue` is the test itself: 0 drops the row. The filter makes a new array, so sorting it
  // leaves the stored invoices in their order.
  const late = crm.rows('invoices').filter(daysOverdue);
  if (!late.length) return 'No invoice is overdue. Well done!';
  late.sort((a, b) => daysOverdue(b) - daysOverdue(a));
  const write = (row: Row) => `${invoiceLine(crm, row)}, ${daysOverdue(row)} days`;
  return `**${late.length} invoices are overdue**, the oldest first:${list(late, write)}`;
}

function dueSoon(crm: Installation): string {
  // Days are written as year, month and day with leading zeros, so comparing texts compares dates.
  // Today is the first of the seven: on the 1st, due dates from the 1st to the 7th get through.
  const due = crm
    .rows('invoices')
    .filter((row) => isAwaitingPayment(row) && row['duedate'] >= day(0) && row['duedate'] < day(7));
  if (!due.length) return 'Nothing is due within the next seven days.';
  due.sort((a, b) => a['duedate'].localeCompare(b['duedate']));
  const write = (row: Row) => `${showDate(crm, row['duedate'], 'date')}: ${invoiceLine(crm, row)}`;
  return `**${due.length} invoices are due** within the next seven days:${list(due, write)}`;
}

function unpaid(crm: Installation): string {
  const open = crm.rows('invoices').filter(isAwaitingPayment).reverse();
  if (!open.length) return 'Every invoice is paid.';
  const total = amounts(crm, open, 'total_left_to_pay');
  const write = (row: Row) => invoiceLine(crm, row);
  return `**${open.length} invoices are open**, ${total} in all:${list(open, write)}`;
}

function debtors(crm: Installation): string {
  const open = crm.rows('invoices').filter(isAwaitingPayment);
  // One customer can owe in several currencies, and each gets its own group: invoices of 200 and
  // 300 in one and 50 in another make debts of 500 and 50.
  const perCustomer = Map.groupBy(open, ({ clientid, currency }) => `${clientid} ${currency}`);
  // Each debt is a copy of the group's first invoice with the sum put over it, so `left` can write
  // it like an invoice. Sorting has to come before the grouping by currency, which takes the first
  // of each group as the largest.
  const debts = Array.from(perCustomer.values(), (rows) => ({
    ...rows[0]!,
    total_left_to_pay: sum(rows, 'total_left_to_pay'),
  })).sort((a, b) => b.total_left_to_pay - a.total_left_to_pay);
  // Amounts in different currencies can't be compared.
  const most = [...Map.groupBy(debts, (debt: Row) => debt['currency']).values()].map(
    ([top]) => top!,
  );
  const write = (debt: Row) =>
    `${crm.find('customers', debt['clientid'])!['company']}: **${left(crm, debt)}**`;
  return `Who owes you the most, in each currency:${list(most, write)}`;
}

function received(crm: Installation): string {
  const invoices = crm.byId('invoices');
  // A payment takes its currency from its invoice, on a copy. Without a matching invoice it stays
  // undefined, and `currencyOf` then gives the company's own.
  const payments = crm
    .rows('payments')
    .filter(({ date }) => daysSince(date) < 7)
    .map((row) => ({ ...row, currency: invoices.get(row['invoiceid'])?.['currency'] }));
  if (!payments.length) return 'No payment has arrived within the last seven days.';
  const total = amounts(crm, payments, 'amount');
  return `${payments.length} payments have arrived within the last seven days: **${total}**.`;
}

/** What can be asked: the words that tell, the right that it takes, and where the answer is. */
const TOPICS: [asked: RegExp, feature: string, answer: (crm: Installation) => string][] = [
  [/overdue|past due|late\b/, 'invoices', overdue],
  [/\bdue\b/, 'invoices', dueSoon],
  [/\bowe|debt/, 'invoices', debtors],
  [/outstanding|unpaid|open/, 'invoices', unpaid],
  [/payment|paid|received|came in/, 'payments', received],
];

/** The customer whose name the question holds, at least the first word of it. */
function customerIn(crm: Installation, question: string): Row | undefined {
  const words = (text: string) => text.split(/[^\p{L}\p{N}]+/u);
  const asked = new Set(words(question).filter((word) => word.length > 3));
  // The first word of the company's name has to be in the question; further shared words only
  // decide between several matches. "Kestrel Coffee Roasters" scores 3 when all three words are
  // found, and beats a customer who shares just the first.
  const matches = crm.rows('customers').flatMap((customer) => {
    const name = words(plain(customer['company']));
    return asked.has(name[0]!)
      ? [{ customer, count: name.filter((word) => asked.has(word)).length }]
      : [];
  });
  return matches.sort((a, b) => b.count - a.count)[0]?.customer;
}

function aboutCustomer(crm: Installation, staff: Row, { userid, company, city }: Row): string {
  const contact = crm
    .rows('contacts')
    .find((row) => row['userid'] === userid && row['is_primary'] === '1');
  const lines = [
    `### ${company}`,
    city,
    contact ? `Talk to **${fullName(contact)}**, ${contact['email']}` : 'Nobody to talk to yet',
  ];
  // The caller has checked the right to customers, not the one to invoices, so these figures need
  // their own check.
  if (isAllowed(staff, 'invoices', 'view')) {
    const invoices = crm.rows('invoices').filter(({ clientid }) => clientid === userid);
    const open = invoices.filter(isAwaitingPayment);
    const owed = open.length ? `: **${amounts(crm, open, 'total_left_to_pay')}**` : '';
    lines.push(`${invoices.length} invoices, ${open.length} of them open${owed}`);
  }
  return lines.join('\n');
}

function answerTo(crm: Installation, staff: Row, message: string): string {
  const question = plain(message);
  const may = (feature: string, answer: () => string) =>
    isAllowed(staff, feature, 'view') ? answer() : `Your rights don't reach as far as ${feature}.`;

  // Names go before topics, so asking what a customer owes brings that customer's summary, not the
  // list of debtors.
  const customer = customerIn(crm, question);
  if (customer) return may('customers', () => aboutCustomer(crm, staff, customer));
  // The first match wins, so the order of the topics matters: "unpaid" also contains "paid" and
  // has to meet the pattern for open invoices before the one for payments.
  const topic = TOPICS.find(([asked]) => asked.test(question));
  if (topic) return may(topic[1], () => topic[2](crm));
  // Cuts off the plural s, so "invoice" and "invoices" both match.
  const counted = COUNTED.find((kind) => question.includes(kind.slice(0, -1)));
  if (counted) return may(counted, () => `You have **${crm.rows(counted).length} ${counted}**.`);
  return (
    `I know your ${COUNTED.join(', ')}. Ask me, for example:` +
    '\n- Which invoices are overdue?\n- What is due this week?\n- Who owes us the most?' +
    '\n- What was paid this week?\n- Tell me about Kestrel Coffee Roasters'
  );
}

/** The assistant: it looks into the asker's installation, with the asker's own sign-in. */
export async function answerAssistant(
  request: IncomingMessage,
  path: string,
  installationAt: (address: string) => Installation | undefined,
): Promise<Answer | undefined> {
  if (path === '/start') return { json: { thread_id: randomUUID() } };
  if (path !== '/chat') throw new HttpFailure(404, 'Nothing is here');
  const { message = '', userData = {} }: Question = (await readBody(request)).values;
  const crm = installationAt((userData.site_url ?? '').replace(/\/$/, ''));
  const staff = crm?.signedIn(userData.token, userData.key);
  // An unknown address and a failed sign-in get the same reply, as an ordinary message rather than
  // an HTTP failure.
  if (!crm || !staff) return { json: { message: 'I can not reach your CRM with this sign-in.' } };
  // When `meet` returns something, its answer goes out and the question isn't looked at.
  const met = await crm.troubles.meet('POST', 'assistant/chat', THINKING);
  return met ? met.answer : { json: { response: answerTo(crm, staff, message) } };
}
