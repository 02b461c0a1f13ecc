import { moment } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { PEOPLE } from './names.ts';

const FEATURES = [
  'customers',
  'contacts',
  'invoices',
  'invoice_items',
  'items',
  'payments',
  'credit_notes',
  'estimates',
  'proposals',
  'templates',
  'comments',
  'expenses',
  'contracts',
  'projects',
  'tasks',
  'leads',
  'tickets',
  'staff',
  'subscriptions',
  'notes',
  'reminders',
  'attachments',
];

/** What the company's people do there, and the rights that go with it. */
const ROLES: [role: string, rights: Record<string, string[]>][] = [
  ['administrator', {}],
  [
    'sales',
    {
      customers: ['view', 'create', 'edit'],
      contacts: ['view', 'create', 'edit'],
      invoices: ['view', 'create', 'edit'],
      items: ['view'],
      invoice_items: ['view'],
      estimates: ['view', 'create', 'edit'],
      leads: ['view', 'create', 'edit'],
      notes: ['view', 'create', 'edit', 'delete'],
      reminders: ['view', 'create', 'edit', 'delete'],
    },
  ],
  [
    'support',
    {
      customers: ['view'],
      contacts: ['view'],
      tickets: ['view', 'create', 'edit'],
      tasks: ['view_own'],
      notes: ['view', 'create'],
    },
  ],
  ['book-keeping', Object.fromEntries(FEATURES.map((feature) => [feature, ['view']]))],
];

/** Everybody signs in with the same password: it is a demonstration. */
export const PASSWORD = '20264815';

export const staffs: Kind = {
  key: 'staffid',
  feature: 'staff',
  label: 'Staff member',
  search: ['firstname', 'lastname', 'full_name', 'email', 'phonenumber'],
  seed: (crm, dice) =>
    PEOPLE.slice(0, 12).map(([firstname, lastname], index) => {
      const [role, rights] = ROLES[index === 0 ? 0 : 1 + ((index - 1) % 3)]!;
      const mailbox = `${firstname}.${lastname}`
        .normalize('NFD')
        .replace(/[^\w.]/g, '')
        .toLowerCase();
      return {
        staffid: String(index + 1),
        firstname,
        lastname,
        full_name: `${firstname} ${lastname}`,
        email: `${mailbox}@${crm.profile.domain}`,
        phonenumber: `+49 40 5550 ${100 + index}`,
        admin: role === 'administrator' ? '1' : 0,
        active: index === 11 ? '0' : '1',
        last_login: moment(-dice.between(0, 30), dice.between(7, 18)),
        password: PASSWORD,
        permissions: Object.entries(rights).flatMap(([feature, capabilities]) =>
          capabilities.map((capability) => ({ feature, capability })),
        ),
      };
    }),
  show: showStaff,
};

export function showStaff({ password: _, ...row }: Row, crm: Installation): Row {
  const picture = `${crm.address}/uploads/staff/${row['staffid']}.svg`;
  return { ...row, profile_image: picture, profile_images: { small: picture, thumb: picture } };
}
