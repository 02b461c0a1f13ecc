import { currencyOf } from '../currencies.ts';
import type { Kind } from '../kind.ts';

/** A list that a module from elsewhere adds to the CRM. */
const addOn = (module: string, endpoint: string, kind: Kind): Kind => {
  const path = `v3/custom_api/${module}/${endpoint}`;
  return { ...kind, path, searchPath: path, offers: ['search', 'read'] };
};

export const estimate_requests = addOn('field_service', 'estimate_requests', {
  feature: 'estimates',
  search: ['estimate_number'],
  // Requests are estimates that customers have asked for themselves.
  seed: (crm) => crm.rows('estimates').slice(-47),
  show: (crm) => (row) => ({ ...row, ...currencyOf(crm, row['currency']) }),
});
