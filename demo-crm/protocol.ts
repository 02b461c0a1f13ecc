/*
 * Turns the description of a kind into REST routes and the handlers behind them. `routesOf` picks
 * the builders by what the description contains. Creating and updating follow the same course:
 * check the right, fill in and check a copy, store it, call the kind's `written`, then log. So
 * `take` can still refuse a save, while `written` finds it already stored. Apart from the API,
 * `customerPage` shows a single record as plain HTML, found by its hash.
 */
import { historyRoutes, log } from './activity.ts';
import { asSent, page } from './answers.ts';
import { commentRoutes } from './comments.ts';
import { takeCustomFields } from './custom-fields.ts';
import { blank, escaped, isEmpty, labelOf, readField } from './fields.ts';
import { fileRoutes } from './files.ts';
import { type Answer, HttpFailure, Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import {
  accepted,
  type Call,
  demand,
  type Kind,
  named,
  ok,
  type Operation,
  type Routes,
  switchIn,
  visible,
} from './kind.ts';
import { paper } from './paper.ts';
import { aboutRow, isAbout } from './relations.ts';

const labelIn = ({ label = 'Record' }: Kind) => label;

/**
 * Two empty values don't count as the same, so any number of records may go without an email
 * address.
 */
const isSameText = (a: unknown, b: unknown) =>
  !isEmpty(a) && String(a).toLowerCase() === String(b).toLowerCase();

/** The record with what was sent. The old one stays as it is, so a refused save leaves no trace. */
function filledIn(name: string, old: Row, call: Call): Row {
  const { crm, body } = call;
  const kind = crm.kinds[name]!;
  // The copy is shallow: a list or object inside it is still the old record's, so `take` has to
  // replace such values rather than change them in place.
  const row = { ...old };
  for (const [field, type] of Object.entries(kind.fields ?? {})) {
    const sent = body.values[field];
    // A flag that is off is left out, and an empty password means that the old one stays.
    if (type === 'password' ? isEmpty(sent) : sent === undefined && type !== 'flag') continue;
    row[field] = readField(crm, type, sent, field);
    // The record itself is left out by identity, so that saving it with its own address unchanged
    // is not refused.
    const others = type === 'email' ? crm.rows(name).filter((other) => other !== old) : [];
    if (others.some((other) => isSameText(other[field], sent))) {
      throw new Refusal('This email address is already in use.');
    }
  }
  // Checked on the merged record, not on what was sent, so an update may leave out required fields
  // that are already filled.
  const missing = kind.required?.find((field) => isEmpty(row[field]));
  if (missing) throw new Refusal(`The ${labelOf(missing)} field is required.`);
  if (kind.fieldto) {
    row['custom_fields'] = takeCustomFields(crm, kind.fieldto, row, body.values);
  }
  kind.take?.(row, body.values, call);
  return row;
}

/** Writes a new record from what was sent, whoever sent it for what. */
export function add(name: string, call: Call): Row {
  const { crm, staff } = call;
  const kind = crm.kinds[name]!;
  demand(staff, kind.feature, 'create');
  const empty = Object.entries(kind.fields ?? {}).map(([field, type]) => [field, blank(type)]);
  // Later values win: blanks first, then what the kind's `fresh` supplies, and in `filledIn`
  // whatever was sent.
  const fresh = { ...Object.fromEntries(empty), ...kind.fresh?.(call) };
  const row = filledIn(name, { [crm.keyOf(name)]: crm.nextId(name), ...fresh }, call);
  // New records go to the front, and before `written` is called, so that it can find the record in
  // its table.
  crm.rows(name).unshift(row);
  kind.written?.(row, call);
  if (kind.history) log(call, name, row, `created the ${labelIn(kind).toLowerCase()}`);
  return row;
}

export function create(name: string, call: Call): Answer {
  const id = add(name, call)[call.crm.keyOf(name)];
  const label = labelIn(call.crm.kinds[name]!);
  return accepted(`${label} added successfully.`, { insert_id: Number(id) });
}

/** Takes a record away, and what was written on it or attached to it. */
function forget(crm: Installation, name: string, row: Row): void {
  // Invoice 7 is looked for as `invoice` and its id. The record's own table is skipped in the
  // loop, because the last step takes out exactly this one object.
  const { rel_type, rel_id } = aboutRow(crm, name, row);
  for (const table of ['activities', 'attachments', 'comments', 'notes', 'reminders']) {
    if (table !== name) crm.remove(table, isAbout(rel_type, rel_id));
  }
  crm.remove(name, (other) => other === row);
}

/**
 * `search` stands before `read`, or else `/search` could be taken for an `:id`. A kind that lists
 * its own `offers` decides this order itself.
 */
const operations: Record<Operation, (name: string, kind: Kind, path: string) => Routes> = {
  search: (name, { searchPath }, path) => ({
    [`GET ${searchPath ?? `${path}/search`}`]: (call) => page(name, call),
  }),
  read: (name, { readPath }, path) => ({
    [`GET ${readPath ?? path}/:id`]: (call) => ok(asSent(name, call, true)(named(name, call))),
  }),
  create: (name, _, path) => ({ [`POST ${path}`]: (call) => create(name, call) }),
  update: (name, kind, path) => ({
    [`PUT ${path}/:id`]: (call) => {
      demand(call.staff, kind.feature, 'edit');
      const row = named(name, call);
      // The row is changed in place, so its former values have to be copied first. `written` gets
      // them as a third argument, which is absent for a new record and so tells the two cases
      // apart.
      const before = { ...row };
      Object.assign(row, filledIn(name, row, call));
      kind.written?.(row, call, before);
      if (kind.history) log(call, name, row, `changed the ${labelIn(kind).toLowerCase()}`);
      return accepted(`${labelIn(kind)} updated successfully.`);
    },
  }),
  delete: (name, kind, path) => ({
    [`DELETE ${kind.deletePath ?? path}/:id`]: (call) => {
      demand(call.staff, kind.feature, 'delete');
      const row = named(name, call);
      // Runs while the record and all that hangs on it are still there; if it throws, nothing has
      // been removed.
      kind.beforeDelete?.(row, call);
      forget(call.crm, name, row);
      return accepted(`${labelIn(kind)} deleted successfully.`);
    },
  }),
};

function copyRoute(name: string, kind: Kind, path: string): Routes {
  return {
    [`GET ${path}/copy/:id`]: (call) => {
      demand(call.staff, kind.feature, 'create');
      const row = named(name, call);
      const key = call.crm.keyOf(name);
      // The new id comes last, so that neither the source nor `copy` can override it. Nested
      // values stay shared with the source unless `copy` replaces them, and `written` is not
      // called.
      const copy = { ...row, ...kind.copy!(row, call), [key]: call.crm.nextId(name) };
      call.crm.rows(name).unshift(copy);
      return accepted(`${labelIn(kind)} copied successfully.`, { insert_id: Number(copy[key]) });
    },
  };
}

function switchRoute(name: string, kind: Kind): Routes {
  return {
    [`GET ${kind.switchPath}/:id/:status`]: (call) => {
      demand(call.staff, kind.feature, 'edit');
      const active = (named(name, call)['active'] = switchIn(call));
      return accepted(`${labelIn(kind)} is ${active === '1' ? 'active' : 'inactive'} now.`);
    },
  };
}

function actionRoutes(name: string, { actions = {}, feature }: Kind, path: string): Routes {
  // An action's key is a method, one space and the rest of the path: `PUT :id/close` under
  // `v1/tasks` becomes `PUT v1/tasks/:id/close`.
  const routes = Object.entries(actions).map(([route, act]): [string, Routes[string]] => [
    route.replace(' ', ` ${path}/`),
    (call) => {
      demand(call.staff, feature, 'edit');
      const done = act(named(name, call), call);
      // A text becomes the message, an object adds its fields and may override `status`, and
      // undefined adds nothing.
      return ok({ status: true, ...(typeof done === 'string' ? { message: done } : done) });
    },
  ]);
  return Object.fromEntries(routes);
}

/** Everything that the REST API offers for a kind. */
export function routesOf(name: string, kind: Kind): Routes {
  const path = kind.path ?? `v1/${name}`;
  // In the merge below a repeated key keeps its first place but takes the last handler. A kind's
  // own route with the very key of an offered operation is thus replaced by it, unless `offers`
  // leaves that operation out.
  const offers = kind.offers ?? (Object.keys(operations) as Operation[]);
  // Its own words come first: `mark_all_as_read` is no record's id.
  return Object.assign(
    {},
    kind.routes,
    actionRoutes(name, kind, path),
    kind.summary && {
      [`GET v1/common/${name}_summary`]: (call: Call) => {
        // Whoever may see none of them hears nothing of them all either.
        visible(name, call);
        return ok(kind.summary!(call));
      },
    },
    kind.wholePath && { [`GET ${kind.wholePath}`]: ({ crm }: Call) => ok(crm.rows(name)) },
    kind.switchPath && switchRoute(name, kind),
    kind.copy && copyRoute(name, kind, path),
    kind.printed && {
      [`GET ${path}/pdf/:id`]: (call: Call) => {
        const pdf = paper(kind.printed!(named(name, call), call.crm));
        return ok({ status: true, pdf: pdf.toString('base64') });
      },
    },
    kind.history && historyRoutes(name, path),
    kind.files && fileRoutes(name, kind.files),
    kind.comments && commentRoutes(name, kind.comments, path),
    ...[path, kind.olderPath ?? path].flatMap((path) =>
      offers.map((operation) => operations[operation](name, kind, path)),
    ),
  ) as Routes;
}

/** The page that a customer opens with the link from an e-mail: `invoice/<id>/<hash>`. */
export function customerPage(crm: Installation, [word, ...rest]: string[]): Answer {
  const hash = rest.at(-1);
  const entry = Object.entries(crm.kinds).find(([, { page }]) => page === word);
  const [name = '', kind] = entry ?? [];
  const row = hash && kind && crm.rows(name).find((row) => row['hash'] === hash);
  // With the hash alone, that is enough; with an id before it, the id has to belong to the same
  // record.
  const isMeant = row && (rest.length === 1 || String(row[crm.keyOf(name)]) === rest[0]);
  if (!isMeant) throw new HttpFailure(404, 'Nothing is here');
  const lines = kind.printed!(row, crm);
  const head = '<meta charset="utf-8"><meta name="viewport" content="width=device-width">';
  // Names and texts in the record may contain markup, so title and body are both escaped before
  // they go into the page.
  const [title, text] = [lines[0], lines.join('\n')].map(escaped);
  return {
    type: 'text/html',
    bytes: `<!doctype html>${head}<title>${title}</title><pre>${text}</pre>`,
  };
}
