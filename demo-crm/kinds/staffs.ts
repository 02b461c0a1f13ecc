/*
 * Keeps the people who work in the CRM, their departments and the sample staff with its roles.
 * Other records refer to a person by staffid, so beforeDelete clears those references before the
 * row goes. Rights are stored as a flat list of feature and capability, which seed unfolds from
 * ROLES. The signed-in person is compared with a row by identity, both when deleting an account
 * and when changing a picture.
 */
import { moment } from '../dates.ts';
import { hashed } from '../fields.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { accepted, demand, type Kind } from '../kind.ts';
import { table } from '../table.ts';
import { PORTRAIT, takePicture } from '../uploads.ts';
import { sampleValues } from '../past/custom-values.ts';
import { PEOPLE } from '../past/names.ts';
import { fullName, inAddress, photoOf } from '../people.ts';

/**
 * Used to build the book-keeping role, which may view everything named here. A feature added to
 * the list is thereby opened to that role in the sample data.
 */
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
  'milestones',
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
  ['Administrator', {}],
  [
    'Sales',
    {
      customers: ['view', 'create', 'edit'],
      contacts: ['view', 'create', 'edit'],
      invoices: ['view', 'create', 'edit'],
      items: ['view'],
      invoice_items: ['view'],
      payments: ['view'],
      estimates: ['view', 'create', 'edit'],
      proposals: ['view', 'create', 'edit'],
      leads: ['view', 'create', 'edit'],
      notes: ['view', 'create', 'edit', 'delete'],
      reminders: ['view', 'create', 'edit', 'delete'],
    },
  ],
  [
    'Support',
    {
      customers: ['view'],
      contacts: ['view'],
      tickets: ['view_own', 'create', 'edit'],
      tasks: ['view_own'],
      notes: ['view', 'create'],
      reminders: ['view', 'create'],
    },
  ],
  ['Book-keeping', Object.fromEntries(FEATURES.map((feature) => [feature, ['view']]))],
];

/** Who no longer works there. */
const GONE = ['Sandoval', 'Carvalho'];

/** Everybody signs in with the same password: it is a demonstration. */
const PASSWORD = '20264815';

/**
 * The ids are what the departments field of a staff member holds. The sample data draws from 1 to
 * 5, so a change here has to be made there as well.
 */
export const departments = table(
  ['departmentid', 'name'],
  [
    ['1', 'Sales'],
    ['2', 'Support'],
    ['3', 'Accounts'],
    ['4', 'Warehouse'],
    ['5', 'Marketing'],
  ],
  'v1/tickets/departments',
);

/**
 * Rows are known by staffid instead of id, which is why it is named as the key and why code that
 * compares people has to read that field.
 */
export const staffs: Kind = {
  key: 'staffid',
  feature: 'staff',
  isPublic: true,
  label: 'Staff member',
  switchPath: 'v1/staffs/change_status',
  fieldto: 'staff',
  customFields: {
    1: ['input', 'Employee number *'],
    2: ['date_picker', 'Joined on'],
    3: ['checkbox', 'Trained in', 'First aid, Fire safety, Data protection'],
    4: ['colorpicker', 'Colour in the calendar'],
  },
  fields: {
    firstname: 'text',
    lastname: 'text',
    email: 'email',
    phonenumber: 'text',
    hourly_rate: 'decimal',
    facebook: 'text',
    linkedin: 'text',
    skype: 'text',
    default_language: 'text',
    email_signature: 'lines',
    direction: 'text',
    departments: 'ids',
    is_not_staff: 'flag',
    administrator: 'flag',
    password: 'password',
  },
  required: ['firstname', 'email'],
  search: [() => fullName, 'email', 'phonenumber'],
  sorts: { name: () => (row) => row['role'] },
  // Somebody new is active but has no permissions and no role until they are given.
  fresh: () => ({ active: '1', role: '', permissions: [], last_login: null, profile_image: null }),
  beforeDelete: (row, { crm, staff }) => {
    // This works by identity: the call carries the very row from the table, not a copy. It stands
    // first so that a refusal leaves tasks and projects untouched.
    if (row === staff) throw new Refusal('You can not delete your own account.');
    const isGone = ({ staffid }: Row) => staffid === row['staffid'];
    for (const kind of ['task_assignees', 'task_followers']) crm.remove(kind, isGone);
    // Projects look up each member when they are shown and expect to find them. An id left in
    // members would break the list of projects, so it is taken out here.
    for (const project of crm.rows('projects')) {
      project['members'] = project['members'].filter((id: string) => id !== row['staffid']);
    }
  },
  seed: (crm, dice) => {
    // Called once for everybody; the function that it returns is then called for each person.
    const customValues = sampleValues(crm, 'staff', dice);
    // The rights are unfolded for each person: customers with view, create and edit becomes three
    // entries, one per capability. A person's id follows from the place in PEOPLE, so a new name
    // in the middle would shift the ids after it.
    return PEOPLE.map(([firstname, lastname], index) => {
      // The first person is the administrator, and the others take the remaining three roles in
      // turn: index 1 gives 1 + 0, Sales; index 3 gives 1 + 2, Book-keeping; index 4 starts again
      // with Sales. A fifth role would need a larger divisor to be handed out.
      const [role, rights] = ROLES[index === 0 ? 0 : 1 + ((index - 1) % 3)]!;
      const mailbox = `${inAddress(firstname)}.${inAddress(lastname)}`;
      // Stored as a number or a text by chance, so active can be 1 or '1', 0 or '0'. Code that
      // reads it has to cope with both, as '0' is truthy.
      const isActive = !GONE.includes(lastname);
      return {
        staffid: String(index + 1),
        firstname,
        lastname,
        email: `${mailbox}@${crm.profile.domain}`,
        phonenumber: `+49 40 5550 ${100 + index}`,
        role,
        administrator: role === 'Administrator' ? '1' : '0',
        is_not_staff: '0',
        active: dice.chance(0.5) ? Number(isActive) : String(Number(isActive)),
        last_login: moment(-dice.between(0, 30), dice.between(7, 18)),
        hourly_rate: `${dice.between(6, 19) * 5}.00`,
        facebook: dice.chance(0.3) ? mailbox : '',
        linkedin: dice.chance(0.6) ? mailbox : '',
        skype: '',
        default_language: dice.pick(['', '', 'english', 'german']),
        email_signature: `Kind regards\n${firstname} ${lastname}`,
        direction: '',
        departments: ['1', '2', '3', '4', '5'].filter(() => dice.chance(0.3)),
        profile_image: PORTRAIT,
        password: hashed(PASSWORD),
        custom_fields: customValues(),
        permissions: Object.entries(rights).flatMap(([feature, capabilities]) =>
          capabilities.map((capability) => ({ feature, capability })),
        ),
      };
    });
  },
  // The stored ids of departments become whole rows, and an id without a department vanishes
  // because flatMap flattens the empty list. admin is the text '1' or the number 0. One photo
  // serves for all the sizes.
  show: (crm) => (row) => {
    const photo = photoOf(crm, row);
    return {
      ...row,
      full_name: fullName(row),
      admin: row['administrator'] === '1' ? '1' : 0,
      departments: row['departments'].flatMap((id: string) => crm.find('departments', id) ?? []),
      profile_image: photo,
      profile_images: { small: photo, thumb: photo },
    };
  },
  talk: {
    notes: [
      'Has the key of the warehouse.',
      'Wants to work four days a week from autumn on.',
      'Course in first aid is due again in spring.\nAsk in January.',
    ],
  },
  routes: {
    'POST v1/staffs/profile_image/:id': (call) => {
      // The person is looked up first, so an unknown id is refused before rights are asked about.
      const row = call.crm.find('staffs', call.params['id']);
      if (!row) throw new Refusal('Staff member not found');
      // Changing one's own picture needs no right; for somebody else's, the right to edit staff is
      // demanded before the upload is taken.
      if (row !== call.staff) demand(call.staff, 'staff', 'edit');
      takePicture(call, 'staff', row);
      return accepted('Profile image uploaded successfully.');
    },
  },
};
