// Every kind of record that an installation holds. A kind's file exports tables and nothing else.
export * from './activities.ts';
export * from './add-ons.ts';
export * from './attachments.ts';
export * from './comments.ts';
export * from './contacts.ts';
export * from './customers.ts';
export * from './invoices.ts';
export * from './items.ts';
export * from './lookups.ts';
export * from './notes.ts';
export * from './notifications.ts';
export * from './payments.ts';
export * from './plain.ts';
export * from './projects.ts';
export * from './reminders.ts';
export * from './staffs.ts';
export * from './todos.ts';
