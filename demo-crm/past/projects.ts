/*
 * Makes up past projects and, from them, their milestones and discussions, as plain rows whose ids
 * number() gives in the order of making. Customers and project statuses must be in the
 * installation before pastProjects runs, and the projects before the other two functions, which
 * read them back through crm.rows. The choices come from dice that are handed in or made here from
 * a fixed text. The days count from today, so the data moves along with the calendar.
 */
import { day, moment } from '../dates.ts';
import { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { FEATURES, RIGHTS } from '../projects.ts';
import { sampleValues } from './custom-values.ts';
import { COMPANIES } from './names.ts';
import { anybody, client, numbered, times } from './seeds.ts';

const WORK = ['Website', 'Refit', 'Catalogue', 'Fair stand', 'New signs', 'Web shop'];

const DESCRIPTIONS = [
  '',
  '<p>Everything as agreed at the first meeting. The customer writes the texts, we take the pictures.</p><p>Guests should find what they look for within a minute, on a small phone, too.</p>',
  '<p>Work only <b>before ten</b> and after the shop has closed.</p>',
];

const NOTES = ['', '<p>Ask Ms Ellery before anything is ordered.</p>'];

/** What a customer may do on a project, unless somebody thinks otherwise. */
const USUAL = RIGHTS.filter((right) => !/^(create|edit)_|^hide/.test(right));

/**
 * The first COMPANIES.length projects go to one customer each, in the order of their ids, so each
 * of these customers has at least one. The ten after them go to whomever client() draws, whose ids
 * reach up to BUYERS, and a customer must exist for each id that comes out.
 */
export function pastProjects(crm: Installation, dice: Dice): Row[] {
  const customers = crm.byId('customers');
  // These dice are apart from the caller's, so a further custom field doesn't shift the names,
  // customers and days below.
  const customValues = sampleValues(crm, 'projects', new Dice('own fields of projects'));
  // What the work is worth has dice of its own: names and days don't depend on it.
  const more = new Dice('work on projects');
  return numbered(
    times(COMPANIES.length + 10, (index) => {
      // Days from today, negative for the past: each project began between 5 and 400 days ago.
      const start = dice.between(-400, -5);
      const clientid = index < COMPANIES.length ? String(index + 1) : client(dice);
      const name = `${dice.pick(WORK)} ${customers.get(clientid)!['company']}`;
      const status = dice.pick(crm.rows('project_statuses'))['id'];
      // Drawn even if the project ends up without a deadline, so that the shared dice move on
      // equally in both cases. A start of -100 and a draw of 150 give day(50), which is still
      // ahead.
      const deadline = day(start + dice.between(20, 200));
      // The type decides which price counts: '1' has a fixed cost from 800.00 to 24000.00, '2' an
      // hourly rate from 50.00 to 120.00, and '3' leaves both at 0.00.
      const billing_type = String(more.between(1, 3));
      return {
        name,
        clientid,
        status,
        start_date: day(start),
        deadline: more.chance(0.85) ? deadline : null,
        project_created: day(start - more.between(0, 20)),
        progress_from_tasks: more.chance(0.7) ? '1' : '0',
        progress: String(more.between(0, 20) * 5),
        billing_type,
        project_cost: billing_type === '1' ? `${more.between(8, 240) * 100}.00` : '0.00',
        project_rate_per_hour: billing_type === '2' ? `${more.between(10, 24) * 5}.00` : '0.00',
        estimated_hours: more.chance(0.6) ? `${more.between(2, 50) * 5}.00` : '0.00',
        members: [...new Set(Array.from({ length: more.between(0, 6) }, () => anybody(more)))],
        description: more.pick(DESCRIPTIONS),
        staff_notes: more.pick(NOTES),
        send_created_email: '0',
        // Nobody was asked whom to write to at first.
        contact_notification: start < -300 ? null : '1',
        settings: { available_features: FEATURES, rights: USUAL },
        custom_fields: customValues(),
      };
    }),
  );
}

/**
 * The order matters: a project gets the first so many stages, never a later one without those
 * before it.
 */
const STAGES = [
  ['Concept approved', 'Three drafts, one of them drawn further after the workshop.'],
  ['Samples chosen', 'Two colours for each room.\nThe customer keeps the boards.'],
  ['First half stands', ''],
  ['Handed over', 'Keys, plans and a list of what is still to be done.'],
] as const;

/**
 * Project 1 has three or four milestones, so there is always one with something to show; the
 * others have none to four.
 */
export const pastMilestones = (crm: Installation, dice: Dice): Row[] =>
  numbered(
    crm.rows('projects').flatMap(({ id: project_id, start_date }) =>
      STAGES.slice(0, dice.between(project_id === '1' ? 3 : 0, 4)).map(
        ([name, description], index) => {
          // Turns the stored date back into the day count that day() takes. From -100 the third
          // stage starts at -100 + 60 = -40 and is due between -19 and -11, before a fourth would
          // start at -10.
          const start = -Math.round((Date.now() - Date.parse(start_date)) / 86_400_000);
          return {
            name,
            description,
            project_id,
            start_date: day(start + index * 30),
            due_date: day(start + (index + 1) * 30 - dice.between(1, 9)),
            milestone_order: String(index + 1),
            description_visible_to_customer: dice.pick([0, '1']),
          };
        },
      ),
    ),
  );

const TOPICS = [
  'Which photographs for the opening page?',
  'Price of the second language',
  'Who has the key at the weekend?',
  'Notes from the first workshop',
];

/**
 * Topics are taken from the front of the list, so none comes twice on one project. Project 1 has
 * at least two, the others may have none.
 */
export const pastDiscussions = (crm: Installation, dice: Dice): Row[] =>
  numbered(
    crm.rows('projects').flatMap(({ id: project_id }) =>
      TOPICS.slice(0, dice.between(project_id === '1' ? 2 : 0, 4)).map((subject) => ({
        subject,
        description: dice.pick(['', 'Please answer until Friday.\nThen it goes to print.']),
        project_id,
        show_to_customer: dice.pick([0, '1']),
        last_activity: moment(-dice.between(0, 40), dice.between(7, 18), dice.between(0, 59)),
        totalComments: dice.pick([0, 3, 9, 14]),
      })),
    ),
  );
