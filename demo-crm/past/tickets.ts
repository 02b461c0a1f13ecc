/*
 * Makes up support tickets and the replies to them from a few written conversations. A ticket
 * stores only the first letter; the replies find the rest again through the subject and add as
 * many as the status allows. Contacts and projects must be in the installation before the tickets,
 * and the tickets before the replies. No date may lie in the future, so times of today are moved
 * back where needed.
 */
import { hoursAgo, moment, now } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { client, numbered, times } from './seeds.ts';

const COUNT = 90;

/**
 * One conversation, from which many tickets can be made.
 */
interface Case {
  /**
   * Also the key by which caseOf finds the conversation again, so no two cases may share it. One
   * that begins with "Payment" gives the ticket priority '4'.
   */
  subject: string;
  /** Where it belongs: the department and the service. */
  department: string;
  service: string;
  /** The customer writes first, and they take turns. */
  letters: string[];
}

/**
 * The length of the letters matters: a case with a single one has no answer yet, and its tickets
 * stay open however old they are.
 */
const CASES: Case[] = [
  {
    subject: 'Delivery is late',
    department: '4',
    service: '1',
    letters: [
      '<p>Hello,</p><p>the shelves were to come on <b>Tuesday</b>. It is Thursday now, and the shop opens on Saturday.</p>',
      '<p>Good morning,</p><p>I am sorry. The lorry broke down; yours are the first on tomorrow’s tour, between 8 and 10.</p>',
      '<p>That works. Please ring at the yard, the front door is closed.</p>',
      '<p>They will. Have a good opening!</p>',
    ],
  },
  {
    subject: 'Wrong address on the invoice',
    department: '3',
    service: '2',
    letters: [
      '<p>The invoice still has our old address. Our bookkeeper sends it back.</p>',
      '<p>Thank you for telling us. Could you send me the new address and the VAT number?</p>',
      '<p>Everything is in the footer of this mail.</p>',
    ],
  },
  {
    subject: 'A track spot flickers',
    department: '2',
    service: '3',
    letters: [
      '<p>One of the six spots in the window flickers, always in the evening.</p><ul><li>Changed the lamp: no change</li><li>Swapped two spots: it moved along</li></ul>',
      '<p>Then it is the spot itself, and it is under warranty. We send a new one today. Keep the old one until then.</p>',
      '<p>It has come, and it shines. Thanks!</p>',
    ],
  },
  {
    subject: 'Question on the warranty',
    department: '2',
    service: '3',
    letters: [
      '<p>How long is the warranty on the counter? We would like to oil it ourselves.</p>',
      '<p>Five years, and oiling it is the best that you can do. A list of oils is attached.</p>',
    ],
  },
  {
    subject: 'The door plate has a typing error',
    department: '1',
    service: '1',
    letters: [
      '<p>It says "Resturant". We had approved the draft, so perhaps this is our fault.</p>',
      '<p>We should have seen it as well. You pay the material, we cut it anew. Agreed?</p>',
      '<p>Very fair. Agreed.</p>',
    ],
  },
  {
    subject: 'Payment by card does not work',
    department: '2',
    service: '4',
    letters: [
      '<p>Since this morning customers of our web shop can’t pay by card. <b>This is urgent.</b></p>',
      '<p>We are on it. The bank has changed a certificate; give us half an hour.</p>',
      '<p>It works again. What can we do so that it does not happen again?</p>',
      '<p>Nothing: it was on our side, and we now get a warning a week before.</p>',
    ],
  },
  {
    subject: 'Another key for the glass cabinet',
    department: '4',
    service: '1',
    letters: [
      '<p>We have lost one of the two keys. The number on it is 4711. What does a new one cost?</p>',
    ],
  },
];

/** Who writes without being anybody's contact. */
const STRANGERS = [
  { name: 'Rosa Brandt', email: 'rosa@brandt.example' },
  { name: 'Idris Vance', email: 'idris.vance@post.example' },
  { name: 'Noor Dekker', email: 'noor@dekker.example' },
];

/**
 * Works only as long as the ticket's subject is exactly that of a case; a changed one finds
 * nothing, and pastReplies would fail on it.
 */
const caseOf = ({ subject }: Row): Case => CASES.find((one) => one.subject === subject)!;

const [OPEN, IN_PROGRESS, ANSWERED, ON_HOLD, CLOSED] = ['1', '2', '3', '4', '5'];

/** What customers have written about, the oldest first. */
export function pastTickets(crm: Installation, dice: Dice): Row[] {
  // Customers without contacts have no entry here. The draw below then falls back on customer 1,
  // who must have at least one.
  const contacts = Map.groupBy(crm.rows('contacts'), ({ userid }) => userid);
  const projects = Map.groupBy(crm.rows('projects'), ({ clientid }) => clientid);
  const customValues = sampleValues(crm, 'tickets', dice);
  const rows = times(COUNT, () => {
    const { subject, department, service, letters } = dice.pick(CASES);
    // Squaring the roll makes recent tickets more frequent: 0.1 gives 2 days, 0.5 gives 45, and
    // only rolls near 1 come close to 180.
    const age = Math.round(180 * dice.roll() ** 2);
    // Some customers have nobody who could write.
    const contact = dice.pick(contacts.get(client(dice)) ?? contacts.get('1')!);
    // Taken from the contact and not from the draw of the customer, as the fallback may have led
    // to another one.
    const { userid } = contact;
    // A stranger has '0' as contact, customer and project, and a name and email on the ticket
    // instead. For a known contact those two are null.
    const isStranger = dice.chance(0.08);
    // After two weeks a ticket is closed. Below, a ticket from today or one with a single letter
    // is open regardless of this.
    const status = age > 14 ? CLOSED : dice.pick([OPEN, IN_PROGRESS, ANSWERED, ON_HOLD]);
    return {
      subject,
      date: writtenAt(age, dice),
      contactid: isStranger ? '0' : contact['id'],
      userid: isStranger ? '0' : userid,
      ...(isStranger ? dice.pick(STRANGERS) : { name: null, email: null }),
      cc: dice.chance(0.1) ? `office@brandt.example` : '',
      project_id: isStranger ? '0' : (projects.get(userid)?.[0]?.['id'] ?? '0'),
      department,
      service,
      status: letters.length === 1 || !age ? OPEN : status,
      priority: subject.startsWith('Payment') ? '4' : dice.pick(['1', '2', '2', '3']),
      assigned: dice.chance(0.85) ? dice.pick(['2', '3', '5', '6']) : '0',
      message: letters[0],
      admin: null,
      tags: dice.pick(['', '', '', 'warranty', 'van']),
      custom_fields: customValues(),
    };
  });
  // Numbered only after sorting, so that the ids follow the dates. The key is ticketid, which is
  // why numbered() doesn't serve here.
  return rows
    .sort((a, b) => a['date'].localeCompare(b['date']))
    .map((row, index) => ({ ticketid: String(index + 1), ...row }));
}

/** The letters that went to and fro after the first one. */
export function pastReplies(crm: Installation, dice: Dice): Row[] {
  return numbered(
    crm.rows('tickets').flatMap((ticket) => {
      const { ticketid, status, assigned, date } = ticket;
      const { letters } = caseOf(ticket);
      // Who waits for an answer has not got the whole story yet.
      const count = status === CLOSED ? letters.length : status === OPEN ? 1 : 2;
      // A closed ticket gets all letters after the first, an open one none, and the others just
      // the first answer. Even places are the staff's, with '3' answering where nobody is
      // assigned; odd ones are the customer's and have null. The wait grows with the place: 2 to
      // 20 hours for the first reply, 4 to 40 for the second.
      return letters.slice(1, count).map((message, index) => ({
        ticketid,
        message,
        admin: index % 2 ? null : assigned === '0' ? '3' : assigned,
        date: later(date, (index + 1) * dice.between(2, 20)),
      }));
    }),
  );
}

/** So many hours after a moment, but not after this one. */
function later(date: string, hours: number): string {
  // Counted back from now, since hoursAgo writes the result. A ticket of 48 hours ago and a wait
  // of 12 give 36 hours ago; one of 5 hours ago would give -7, which becomes 0 and so means now.
  const time = new Date(date).getTime() + hours * 3_600_000;
  return hoursAgo(Math.max(0, (Date.now() - time) / 3_600_000));
}

/** Some time on the working day so many days ago, or in the last hours when today has not got so far. */
function writtenAt(age: number, dice: Dice): string {
  const time = moment(-age, dice.between(8, 17), dice.between(0, 59));
  // Rolled even when it isn't needed. Otherwise the hour at which this runs would decide how many
  // rolls are used up, and all later tickets would change with it.
  const hours = dice.roll() * 6;
  return time < now() ? time : hoursAgo(hours);
}
