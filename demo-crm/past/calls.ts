/*
 * Makes up past phone calls with leads, from a handful of scripted talks. For each call a script
 * is drawn, the lead's first name is put in, and the times are worked out from the length of what
 * is said. Length and price follow from the same count of seconds, so that transcript and bill
 * agree.
 */
import { moment } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { numbered, times } from './seeds.ts';

type Line = [role: 'bot' | 'user', message: string];

/** How a call went: why it ended, what was said, and what came of it. "*" is the person's name. */
const CALLS: [call_ended_by: string, summary: string, lines: Line[]][] = [
  [
    'customer-ended-call',
    '* asked what a first delivery would cost and how long it takes. Wants a call after the weekend.',
    [
      ['bot', 'Good morning, this is the assistant of Halden Marsh. Am I speaking with *?'],
      ['user', 'Yes, speaking.'],
      ['bot', 'You asked us about our range for your shop. Is now a good time?'],
      ['user', 'I have five minutes. What would a first delivery cost, roughly?'],
      [
        'bot',
        'Most shops of your size begin with about four hundred dollars. We deliver in a week.',
      ],
      ['user', 'That sounds fair. I have to ask my partner first.'],
      ['bot', 'Of course. Shall we call you again on Monday?'],
      ['user', 'Monday is fine. Bye.'],
    ],
  ],
  [
    'assistant-ended-call',
    '* has received the catalogue and would like samples of two items.',
    [
      ['bot', 'Hello *, this is the assistant of Halden Marsh. Has our catalogue arrived?'],
      ['user', 'It has, thank you. Could you send samples of the oak and the slate?'],
      ['bot', 'I have written that down. They leave tomorrow. Is there anything else?'],
      ['user', 'No, that was all.'],
      ['bot', 'Thank you for your time, and have a good day.'],
    ],
  ],
  [
    'assistant-forwarded-call',
    '* wanted to talk about terms of payment and was put through to a colleague.',
    [
      ['bot', 'Hello *, this is the assistant of Halden Marsh. How can I help?'],
      ['user', 'I would like to pay in two parts. Is that possible?'],
      ['bot', 'A colleague can settle that with you. One moment, please.'],
    ],
  ],
  [
    'voicemail',
    'Left a message for * and asked for a call back.',
    [
      [
        'bot',
        'Hello *, this is the assistant of Halden Marsh. Please call us back when it suits you.',
      ],
    ],
  ],
  ['customer-busy', '', []],
  ['customer-did-not-answer', '', []],
  ['twilio-failed-to-connect-call', '', []],
];

const OWN_NUMBER = '+1 555 010 4400';

/** People say about two and a half words in a second, and take a breath before they answer. */
const secondsFor = (message: string): number => Math.ceil(message.split(' ').length / 2.5) + 1;

/**
 * Minutes and seconds with two digits each: 125 becomes 02:05. Minutes are not carried over into
 * hours.
 */
const clock = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** The calls with leads, the latest first. The oldest lead has had more than a page of them. */
export function calls(crm: Installation, dice: Dice): Row[] {
  const rows = crm.rows('leads').flatMap((lead) =>
    times(lead['id'] === '1' ? 23 : dice.pick([0, 0, 1, 2, 4]), () => {
      const [call_ended_by, summary, lines] = dice.pick(CALLS);
      // "Mary Smith" is called Mary in the talk. The name is put in by a function below, so that a
      // dollar sign in it is not read as a replacement pattern.
      const name = String(lead['name']).split(' ')[0]!;
      let seconds = 2;
      // The order matters, since each line takes the time reached so far and then adds its own. In
      // the talk about terms of payment the lines have 13, 11 and 10 words and take 7, 6 and 5
      // seconds. They start at 00:02, 00:09 and 00:15, and the call ends after 20 seconds.
      const transcripts = lines.map(([role, message]) => {
        const timestamp = clock(seconds);
        seconds += secondsFor(message);
        return { role, timestamp, message: message.replace('*', () => name) };
      });
      // A call in which nothing was said is always one that was made, not received.
      const isMade = !lines.length || dice.chance(0.7);
      // Own number first, as for a call that was made. The array is new for each call, so
      // reverse() may turn it round in place.
      const numbers = [OWN_NUMBER, lead['phonenumber']];
      const [from_number, to_number] = isMade ? numbers : numbers.reverse();
      // Calls without a word last 0 minutes, although the count starts at 2 seconds. For 20
      // seconds this is a third of a minute, written as 0.33, at a price of 0.03.
      const minutes = lines.length ? seconds / 60 : 0;
      return {
        call_id: Array.from({ length: 4 }, () => dice.between(4096, 65535).toString(16)).join('-'),
        rel_type: 'lead',
        rel_id: lead['id'],
        direction: isMade ? '1' : '2',
        from_number,
        to_number,
        call_ended_by,
        created_at: moment(-dice.between(0, 60), dice.between(7, 9), dice.between(0, 59)),
        call_length: minutes.toFixed(2),
        price: (minutes * 0.09).toFixed(2),
        summary: summary.replace('*', () => name),
        transcripts,
      };
    }),
  );
  // Sorted before numbered() gets them, with created_at compared as text. The array was made by
  // flatMap above, so sorting it in place changes nothing in the installation.
  return numbered(rows.sort((a, b) => (a['created_at'] < b['created_at'] ? 1 : -1)));
}
