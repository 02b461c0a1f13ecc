/*
 * Gives the staff their own lists of news and lets them mark entries as read. The seed draws on
 * the news templates of the other kinds and on records the person may see, so those records have
 * to exist first. Templates are filled in at that time, and show adds the sender and the age of
 * each entry.
 */
import { hoursAgo, timeAgo } from '../dates.ts';
import { escaped } from '../fields.ts';
import { accepted, type Kind, named, seen, switchIn } from '../kind.ts';
import { anybody, numbered, times } from '../past/seeds.ts';
import { fullName, photoOf, titleOf } from '../people.ts';

/** For each member of the staff. */
const COUNT = 40;

/** Leads nowhere. */
const PASSWORD = {
  link: null,
  description: 'not_password_changed',
  text: 'Your password was changed',
  fromuserid: null,
};

export const notifications: Kind = {
  label: 'Notification',
  offers: ['search', 'read'],
  searchPath: 'v1/notifications/',
  isPrivate: true,
  isOwn: (row, { staffid }) => row['touserid'] === staffid,
  seed: (crm, dice) =>
    numbered(
      crm.rows('staffs').flatMap((staff, person) => {
        // Nobody hears of what they may not see.
        const news = Object.entries(crm.kinds).flatMap(([kind, { news = [] }]) => {
          // Only the last 30 records that this person may see are used.
          const records = news.length ? seen(kind, { crm, staff }).slice(-30) : [];
          // A kind without visible records is left out, since there would be nothing to pick from
          // later.
          return records.length ? news.map((told) => ({ kind, told, records })) : [];
        });
        return times(COUNT, (index) => {
          const { kind, told, records } = dice.pick(news);
          const [description, link, text, isByStaff] = told;
          const record = dice.pick(records);
          const name = `<b>${escaped(titleOf(record))}</b>`;
          // The name is put in by a function, so a dollar sign in it is not taken for a
          // replacement pattern.
          const event = {
            link: link + record[crm.keyOf(kind)],
            description,
            text: text.replace('*', () => name),
            fromuserid: isByStaff ? anybody(dice) : null,
          };
          // Entries 5, 18 and 31 become password notices, which overwrite link, text and sender.
          // The first person starts with 7 unread entries and the others with 2. Ages grow with
          // the square of the index: 1 hour, then 3, 9 and 19.
          return {
            touserid: staff['staffid'],
            ...(index % 13 === 5 ? PASSWORD : event),
            isread: index < (person ? 2 : 7) ? 0 : 1,
            date: hoursAgo(index * index * 2 + 1),
          };
        });
      }),
    ),
  show: (crm) => {
    const staff = crm.byId('staffs');
    return ({ text, fromuserid, date, isread, ...row }) => {
      const sender = staff.get(fromuserid);
      // Entries with an even id answer isread as a text, those with an odd id as it is stored.
      return {
        ...row,
        isread: Number(row['id']) % 2 ? isread : String(isread),
        from_fullname: sender ? fullName(sender) : '',
        profile_image: sender ? photoOf(crm, sender) : '',
        formatted_description: text,
        date: timeAgo(date),
      };
    };
  },
  routes: {
    /** A phone that wants to hear of them. */
    'POST v1/notifications': () => accepted('Device registered successfully.'),
    'GET v1/notifications/mark_all_as_read': ({ crm, staff }) => {
      for (const row of crm.rows('notifications')) {
        // Entries of other people stay as they are.
        if (row['touserid'] === staff['staffid']) row['isread'] = 1;
      }
      return accepted('All notifications are read.');
    },
    'GET v1/notifications/mark_as/:id/:status': (call) => {
      named('notifications', call)['isread'] = Number(switchIn(call));
      return accepted('Notification updated successfully.');
    },
  },
};
