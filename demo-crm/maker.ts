/*
 * Answers two kinds of path: a fixed notice about maintenance and updates, and the notification
 * settings of a single device, which can be stored and read back.
 */
import type { IncomingMessage } from 'node:http';
import { type Answer, HttpFailure, readBody } from './http.ts';

/** The maker's back end: notices for every app, and what each phone wants to be told. */
const notice = {
  app_maintenance_enabled: false,
  app_maintenance_title: 'Back in an hour',
  app_maintenance_msg: 'We are moving to <b>faster servers</b>.',
  app_update_enabled: true,
  current_app_version: '3.9.2',
  major_update_title: 'A new app is here',
  major_update_msg: 'Please update to keep working.',
  major_update_btn: 'Update Now',
  minor_update_title: 'An update is ready',
  minor_update_msg: 'It brings <b>fixes</b>.',
  minor_update_btn: 'Update Now',
};

/**
 * Kept in memory for as long as the process runs. A new POST replaces all that a device had stored
 * and merges nothing.
 */
const preferences = new Map<string, Record<string, unknown>>();

export async function answerMaker(request: IncomingMessage, path: string): Promise<Answer> {
  if (path === '/app-update.json') return { json: notice };
  const device = /^\/settings\/notification\/(.+)$/.exec(path)?.[1];
  if (!device) throw new HttpFailure(404, 'Nothing is here');
  if (request.method === 'POST') {
    preferences.set(device, (await readBody(request)).values);
    return { json: { status: true, message: 'Saved' } };
  }
  // A device that has stored nothing yet gets null, not a 404.
  return { json: { data: preferences.get(device) ?? null } };
}
