import type { IncomingMessage } from 'node:http';
import { randomUUID } from 'node:crypto';
import { type Answer, HttpFailure, readBytes } from './http.ts';
import type { Installation } from './installation.ts';

interface Question {
  thread_id?: string;
  message?: string;
  userData?: { name?: string; site_url?: string; token?: string; key?: string };
}

const COUNTED = ['customers', 'invoices', 'estimates', 'projects', 'tasks', 'tickets', 'leads'];

/** The assistant: it looks into the asker's installation, with the asker's own sign-in. */
export async function answerAssistant(
  request: IncomingMessage,
  path: string,
  installationAt: (address: string) => Installation | undefined,
): Promise<Answer> {
  if (path === '/start') return { json: { thread_id: randomUUID() } };
  if (path !== '/chat') throw new HttpFailure(404, 'Nothing is here');
  const { message = '', userData = {} } = JSON.parse(
    (await readBytes(request)).toString(),
  ) as Question;
  const crm = installationAt(userData.site_url ?? '');
  if (!crm?.signedIn(userData.token, userData.key)) {
    return { json: { message: 'I can not reach your CRM with this sign-in.' } };
  }
  const asked = COUNTED.find((kind) => message.toLowerCase().includes(kind.slice(0, -1)));
  const response = asked
    ? `You have ${crm.rows(asked).length} ${asked} at the moment.`
    : `Hello ${userData.name ?? ''}! Ask me about your ${COUNTED.join(', ')}.`;
  return { json: { response } };
}
