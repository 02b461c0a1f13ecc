import { currencyOf } from '../currencies.ts';
import { day } from '../dates.ts';
import type { Kind } from '../kind.ts';
import { anybody } from '../past/seeds.ts';

/** A list that a module from elsewhere adds to the CRM. */
const addOn = (module: string, endpoint: string, kind: Kind): Kind => {
  const path = `v3/custom_api/${module}/${endpoint}`;
  return { ...kind, path, searchPath: path, offers: ['search', 'read'] };
};

export const estimate_requests = addOn('field_service', 'estimate_requests', {
  feature: 'estimates',
  search: ['estimate_number'],
  // Requests are estimates that customers have asked for themselves.
  seed: (crm, dice) =>
    crm
      .rows('estimates')
      .slice(0, 47)
      .map((estimate) => ({
        ...estimate,
        expirydate: day(dice.between(-10, 50)),
        invoiceid: dice.chance(0.3) ? String(dice.between(1, 240)) : null,
        sale_agent: anybody(dice),
      })),
  show: (crm) => (row) => {
    const currency = crm.find('customers', row['clientid'])?.['default_currency'];
    return { ...row, ...currencyOf(crm, currency) };
  },
});
