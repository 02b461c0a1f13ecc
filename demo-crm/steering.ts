import type { IncomingMessage } from 'node:http';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { type Answer, HttpFailure, readBody } from './http.ts';
import type { Installation, Row } from './installation.ts';
import type { Trouble } from './troubles.ts';

type Steering = (crm: Installation, values: Row) => unknown;

/** What tests may tell an installation, beside its API. */
const ORDERS: Record<string, Steering> = {
  trouble: (crm, values) => crm.troubles.add(values as Trouble),
  hold: (crm, values) => ({ hold: crm.troubles.hold(values as Trouble) }),
  arrival: (crm, { hold }) => crm.troubles.arrivalOf(hold),
  release: async (crm, { hold }) => {
    crm.troubles.release(hold);
    // By then the answer is on its way.
    await nextTurn();
  },
  calm: (crm) => crm.troubles.end(),
  settings: (crm, values) => void Object.assign(crm.settings, values),
  change: (crm, { kind, id, values }) => void Object.assign(crm.find(kind, id)!, values),
  fill: (crm, { kind, count }) => crm.fill(String(kind), Number(count)),
  code: (crm, { staffid }) => ({ code: crm.issueCode(String(staffid)) }),
  expire: (crm, { staffid }) => crm.closeSessions(String(staffid)),
};

/** Tests also read what was received, and the records of a kind as they are stored. */
export async function steer(
  crm: Installation,
  request: IncomingMessage,
  what: string,
): Promise<Answer> {
  if (request.method === 'GET')
    return { json: what === 'requests' ? crm.requests : crm.rows(what) };
  const order = ORDERS[what];
  if (!order) throw new HttpFailure(404, 'Nothing is here');
  const { values } = await readBody(request);
  return { json: (await order(crm, values)) ?? { status: true } };
}
