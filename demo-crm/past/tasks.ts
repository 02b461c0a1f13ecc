/*
 * Makes up tasks and what hangs on them: people, checklists and timesheets. Tasks come from three
 * sources, standing alone, on records of other kinds and on projects, and are then joined and
 * filled in alike. The order of calls matters: tasks need the projects and the other records,
 * people and checklists need the tasks, and timesheets need the assignees, since only somebody
 * assigned has booked time.
 */
import { day, moment } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, numbered, talkedOf, times } from './seeds.ts';

const ALONE = [
  'Call the carrier about Thursday',
  'Order packaging for the autumn',
  'Tidy the sample shelf',
  'Prepare the offer for the town hall',
  'Renew the parking permits',
  'Check the fire extinguishers',
  'Write to the customers of last year',
  'Plan the summer party',
];

const ON_PROJECTS = [
  'Measure the rooms',
  'Agree on the colours',
  'Build the booking form',
  'Photograph the old signs',
  'Order the timber',
  'Proofread the texts',
  'Mount the shelves',
  'Hand over the keys',
];

const DESCRIPTIONS = [
  '',
  'Guests pick a room and two dates, see the price at once and pay the deposit.\nThe form must work on small phones.',
  'As agreed on the phone.\n\nBring the <b>long ladder</b>.',
];

const STEPS = [
  'Ask who has the plans',
  'Confirmation by e-mail, with a calendar file',
  'Test on a small phone with large text, in both looks, and with a slow connection',
  'Price follows the choice of dates',
  'Two samples of each colour',
  'Tell the neighbours',
];

const NOTES = ['', 'Two calls and a drawing', 'Waited for the parts.\nCorrections after that.'];

/** Those that repeat themselves. */
const REPETITIONS: Row[] = [
  { repeat_every: '1', recurring_type: 'month', custom_recurring: '0', cycles: '0' },
  { repeat_every: '3', recurring_type: 'week', custom_recurring: 1, cycles: '5' },
  { repeat_every: '4', recurring_type: 'week', custom_recurring: '0', cycles: 2 },
];

/** What was there to do: on its own, on projects, and on the records that others speak of. */
export function pastTasks(crm: Installation, dice: Dice): Row[] {
  const customValues = sampleValues(crm, 'tasks', dice);
  const statuses = crm.rows('task_statuses').map(({ id }) => id);
  // One to five for each project, so no project is without a task.
  const onProjects = crm.rows('projects').flatMap(({ id }) =>
    times(dice.between(1, 5), () => ({
      name: dice.pick(ON_PROJECTS),
      rel_type: 'project',
      rel_id: id,
    })),
  );
  // The inner dice are those that talkedOf makes for each kind and hide the outer ones, so these
  // tasks don't change the draws of the rest. Beyond the first record, about one in ten has a
  // single task, as Number turns the yes or no into 1 or 0.
  const onOthers = talkedOf(crm, 'tasks', (texts, dice, { id }) =>
    // The first record of each kind always has some.
    times(id === '1' ? 3 : Number(dice.chance(0.1)), () => ({ name: dice.pick(texts) })),
  );
  // These come first in the joined list and so have the ids 1 to 40, however many projects there
  // are.
  const alone = times(40, () => ({ name: dice.pick(ALONE), rel_type: '', rel_id: '' }));
  // The id is set again after the task's own fields because talkedOf has numbered its rows
  // already: numbered lets a row's own id win, and two tasks would share one. Every twentieth
  // task, starting with id 8, may repeat itself; its values stand after the plain ones to replace
  // them, and for the others the spread of false adds nothing.
  return numbered(
    [...alone, ...onOthers, ...onProjects].map((task, index) => {
      // From 90 days ago to 20 days ahead. A task is added before it starts and never in the
      // future: a start of -30 gives 31 to 36 days ago, a start of 12 gives 1 to 6 days ago. Some
      // fields below come now as a number, now as a text, so whoever compares them must allow for
      // both.
      const start = dice.between(-90, 20);
      return {
        ...task,
        id: String(index + 1),
        status: dice.pick(statuses),
        priority: dice.chance(0.5) ? dice.between(1, 4) : String(dice.between(1, 4)),
        startdate: day(start),
        duedate: dice.chance(0.7) ? day(start + dice.between(3, 40)) : null,
        dateadded: moment(Math.min(0, start) - dice.between(1, 6), dice.between(7, 17), 20),
        addedfrom: anybody(dice),
        hourly_rate: `${dice.between(0, 10) * 10}.00`,
        billable: dice.chance(0.7) ? 1 : '0',
        billed: dice.chance(0.2) ? '1' : 0,
        is_public: dice.pick(['0', '1']),
        visible_to_client: dice.pick([0, '1']),
        milestone: '0',
        description: dice.pick(DESCRIPTIONS),
        tags: dice.pick(['', '', 'urgent', 'frontend,phase 2']),
        repeat_every: '0',
        recurring_type: null,
        custom_recurring: '0',
        cycles: '0',
        ...(index % 20 === 7 && dice.pick(REPETITIONS)),
        custom_fields: customValues(),
      };
    }),
  );
}

/** Some of the staff for each task. */
export const pastPeople = (crm: Installation, dice: Dice, most: number): Row[] =>
  numbered(
    crm.rows('tasks').flatMap(({ id: taskid }) => {
      // The set drops whoever is drawn twice: 3, 3 and 5 make two people. So a task has at most as
      // many as asked for, and it may have nobody.
      const people = new Set(
        times(dice.between(0, most), () => ({ staffid: anybody(dice) })).map(
          ({ staffid }) => staffid,
        ),
      );
      return [...people].map((staffid) => ({ taskid, staffid }));
    }),
  );

/**
 * Takes the steps from the front, so a list never repeats one. An open step has '0' in
 * finished_from, and one that nobody is to do has null in assigned.
 */
export const pastChecklists = (crm: Installation, dice: Dice): Row[] =>
  numbered(
    crm.rows('tasks').flatMap(({ id: taskid }) =>
      STEPS.slice(0, dice.pick([0, 0, 2, 3, 5])).map((description) => ({
        taskid,
        description,
        addedfrom: anybody(dice),
        finished_from: dice.chance(0.4) ? anybody(dice) : '0',
        assigned: dice.chance(0.3) ? anybody(dice) : null,
      })),
    ),
  );

/**
 * None, one or two entries for each person on a task.
 */
export const pastTimesheets = (crm: Installation, dice: Dice): Row[] =>
  numbered(
    crm.rows('task_assignees').flatMap(({ taskid: task_id, staffid: staff_id }) =>
      times(dice.pick([0, 0, 1, 2]), () => {
        // Drawn once for both ends, so that they fall on the same day. The shortest entry runs
        // from 7:30 to 8:30, for example, and the latest ends at 17:55, so none crosses midnight
        // or ends before it starts.
        const [date, hour] = [-dice.between(1, 60), dice.between(7, 14)];
        return {
          task_id,
          staff_id,
          start_time: moment(date, hour, dice.pick([0, 15, 30])),
          end_time: moment(date, hour + dice.between(1, 3), dice.pick([30, 45, 55])),
          note: dice.pick(NOTES),
        };
      }),
    ),
  );
