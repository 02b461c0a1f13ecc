import { currencyOf } from '../currencies.ts';
import { moment } from '../dates.ts';
import type { Kind } from '../kind.ts';
import { PEOPLE } from '../past/names.ts';
import { numbered, times } from '../past/seeds.ts';

/** A list that a module from elsewhere adds to the CRM. */
const addOn = (module: string, endpoint: string, kind: Kind): Kind => {
  const path = `v3/custom_api/${module}/${endpoint}`;
  return { ...kind, path, searchPath: path, offers: ['search', 'read'] };
};

export const estimate_requests = addOn('field_service', 'estimate_requests', {
  feature: 'estimates',
  search: ['estimate_number'],
  // Requests are estimates that customers have asked for themselves.
  seed: (crm) => crm.rows('estimates').slice(0, 47),
  show: (crm) => (row) => ({ ...row, ...currencyOf(crm, row['currency']) }),
});

export const call_logs = addOn('ai_lead_manager', 'call_logs', {
  feature: 'leads',
  search: ['from_number', 'to_number', 'summary'],
  seed: (crm, dice) =>
    numbered(
      times(33, (index) => ({
        call_id: `call-${1000 + index}`,
        rel_type: 'lead',
        rel_id: String(dice.between(1, 12)),
        direction: dice.pick(['1', '2']),
        from_number: `+49 40 5550 ${dice.between(100, 999)}`,
        to_number: `+44 20 555 ${dice.between(1000, 9999)}`,
        call_ended_by: dice.pick(['customer-ended-call', 'assistant-ended-call', 'voicemail']),
        created_at: moment(-index, dice.between(8, 18), dice.between(0, 59)),
        call_length: dice.between(5, 90) / 10,
        price: dice.between(10, 250) / 100,
        recording_url: '',
        summary: `${dice.pick(PEOPLE)[0]} would like to hear more about our prices.`,
        transcripts: [],
      })),
    ),
});
