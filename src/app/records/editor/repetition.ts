import type { TextKey, Texts } from '../../core/texts';
import { type Flag, type Id, isOn } from '../../core/values';
import type { Choice } from '../fields/choice';

/** How often a record comes again, as the CRM keeps it: every 2 weeks, 5 times in all. */
export interface Repeating {
  repeat_every?: Id | null;
  recurring_type?: string | null;
  custom_recurring?: Flag;
  /** 0 for no end. */
  cycles?: Id | null;
}

const OFFERED = ['1-week', '2-week', '1-month', '2-month', '3-month', '6-month', '1-year'];

const UNITS: Record<string, [one: TextKey, several: TextKey]> = {
  day: ['task_recurring_days', 'task_recurring_days'],
  week: ['week', 'weeks'],
  month: ['month_unit', 'months'],
  year: ['year', 'task_recurring_years'],
};

/** What "Repeat every" offers, and what a record already holds. */
export function repetitionChoices(texts: Texts, stored = ''): Choice[] {
  const isOffered = !/^\d+-/.test(stored) || OFFERED.includes(stored);
  const choices = (isOffered ? OFFERED : [...OFFERED, stored]).map((value) => {
    const [count, unit = ''] = value.split('-');
    const [one, several] = UNITS[unit] ?? [];
    const name = count === '1' ? one : several;
    return { value, text: `${count} ${name ? texts.of(name) : unit}` };
  });
  return [
    { value: '', text: texts.of('no') },
    ...choices,
    { value: 'custom', text: texts.of('recurring_custom') },
  ];
}

/** The same as an editor's form holds it. */
export function storedRepetition(record: Repeating) {
  const { repeat_every: count, recurring_type: unit, cycles } = record;
  const isCustom = isOn(record.custom_recurring);
  return {
    repeat_every: isCustom ? 'custom' : Number(count) && unit ? `${count}-${unit}` : '',
    repeat_every_custom: isCustom ? (count ?? '') : '',
    repeat_type_custom: isCustom ? (unit ?? '') : '',
    cycles: cycles ?? 0,
  };
}
