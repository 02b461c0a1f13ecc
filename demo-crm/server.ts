/*
 * Serves a built app and a demo CRM from one port. The first segment of a path decides: `crm`,
 * `maker` and `assistant` lead to handlers that give an answer or throw, and other paths lead to
 * the app's folder. An installation comes into being with the first request that names it, and
 * later requests share its state through a map in memory. Thrown refusals and failures become JSON
 * in one place, so handlers need not write to the response themselves.
 */
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { answerAssistant } from './assistant.ts';
import { commonRoutes } from './common.ts';
import { customFieldRoutes } from './custom-fields.ts';
import { dashboardRoutes } from './dashboard.ts';
import {
  type Answer,
  allowEveryOrigin,
  type Body,
  HttpFailure,
  readBody,
  Refusal,
  send,
} from './http.ts';
import { Installation, kinds, type Profile } from './installation.ts';
import type { Call, Routes } from './kind.ts';
import { answerMaker } from './maker.ts';
import { profileOf } from './profiles.ts';
import { customerPage, routesOf } from './protocol.ts';
import { openRoutes, sessionRoutes } from './sign-in.ts';
import { steer } from './steering.ts';
import { uploadAt } from './uploads.ts';

const app = process.env['APP'] ?? join(import.meta.dirname, '..', 'www');
const port = Number(process.env['PORT'] ?? 8100);
/** Others in the same network get in only when somebody wants them to. */
const host = process.env['HOST'] ?? '127.0.0.1';

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
};

/**
 * Where two sources name the same route the later one wins, so the routes of a kind replace those
 * spread before them.
 */
const signedRoutes: Routes = Object.assign(
  {},
  sessionRoutes,
  commonRoutes,
  dashboardRoutes,
  customFieldRoutes,
  ...Object.entries(kinds).map(([name, kind]) => routesOf(name, kind)),
);

const installations = new Map<string, Installation>();
/** What installations of the same profile start from. */
const originals = new Map<Profile, Installation>();

function installation(name: string, host: string): Installation {
  const id = `${host}/${name}`;
  let crm = installations.get(id);
  if (!crm) {
    const profile = profileOf(name);
    // An original is made once for a profile, and further installations of that profile branch
    // from it.
    const original = originals.get(profile) ?? new Installation('original', '', profile);
    originals.set(profile, original);
    crm = original.branch(name, `http://${host}/crm/${name}`);
    installations.set(id, crm);
  }
  return crm;
}

/**
 * Takes the first route that fits, in the order of the record, so a literal route has to stand
 * before a pattern of the same length. `GET v2/staffs/:id` and the path `v2/staffs/7` give `{ id:
 * '7' }`. The number of segments must agree, so `v2/staffs/7/` fits nothing here.
 */
function match(routes: Routes, method: string, path: string) {
  for (const [route, handler] of Object.entries(routes)) {
    const [verb, pattern = ''] = route.split(' ');
    const names = pattern.split('/');
    const given = path.split('/');
    if (verb !== method || names.length !== given.length) continue;
    if (!names.every((name, index) => name.startsWith(':') || name === given[index])) continue;
    // Decoded after the split, so that an escaped slash stays inside its parameter.
    const params = names.flatMap((name, index) =>
      name.startsWith(':') ? [[name.slice(1), decodeURIComponent(given[index]!)]] : [],
    );
    return { handler, params: Object.fromEntries(params) as Call['params'] };
  }
  return undefined;
}

/** The CRM finds nothing in a form that is PUT, nor in JSON that is POSTed. */
const isReadable = (method: string, { parts, values }: Body): boolean =>
  !Object.keys(values).length || !!parts.length === (method === 'POST');

async function answerCrm(request: IncomingMessage, url: URL): Promise<Answer | undefined> {
  // `/crm/acme/vandrix/v1/login/auth` gives the name `acme` and, once the prefix is off, the path
  // `v1/login/auth`.
  const [, , name = '', ...rest] = url.pathname.split('/');
  const crm = installation(name, url.host);
  const method = request.method ?? 'GET';
  const path = rest.join('/').replace(/^\/*vandrix\//, '');

  // Orders from tests turn off before the log and the troubles, so they neither show up among the
  // requests nor use up a trouble meant for the app.
  if (rest[0] === '_test') return steer(crm, request, rest[1] ?? '');
  if (path.startsWith('uploads/')) return uploadAt(crm, decodeURIComponent(path));
  if (!rest.includes('vandrix')) return customerPage(crm, rest);

  const body = await readBody(request);
  // Logged ahead of the checks below, so tests can also read requests that end in a failure.
  crm.log(method, `${path}${url.search}`, request.headers, body);

  // A sign-in that ends while an answer takes its time was still good when that was asked for.
  const staff = crm.signedIn(request.headers['authorization'], request.headers['x-api-key']);
  const met = await crm.troubles.meet(method, path);
  // An answer may be undefined here, which means silence, so the object around it is what tells
  // that a trouble was met.
  if (met) return met.answer;

  const open = match(openRoutes, method, path);
  const found = open ?? match(signedRoutes, method, path);
  if (!found) throw new HttpFailure(404, 'Unknown method');
  if (!isReadable(method, body))
    throw new HttpFailure(400, 'POST takes a form, and PUT takes JSON');
  // Comes after the route and the body are checked: an unknown path is a 404 even without a
  // session.
  if (!open && !staff) throw new HttpFailure(401, 'Your session has expired. Please log in again.');
  return found.handler({
    crm,
    staff: staff ?? {},
    params: found.params,
    query: url.searchParams,
    body,
  });
}

/** The built app. Addresses of its own lead to its one page. */
function serveApp(response: ServerResponse, pathname: string): void {
  const file = join(app, normalize(decodeURIComponent(pathname)));
  const isFile = file.startsWith(app) && existsSync(file) && statSync(file).isFile();
  // A missing `/main.js` is a 404 rather than a page that a browser would try to run as a script,
  // while `/settings/account` has no extension and gets `index.html`.
  if (!isFile && extname(pathname)) {
    response.writeHead(404).end();
    return;
  }
  const served = isFile ? file : join(app, 'index.html');
  if (!existsSync(served)) {
    response.writeHead(503).end('The app has not been built yet');
    return;
  }
  response.writeHead(200, { 'Content-Type': TYPES[extname(served)] ?? 'application/octet-stream' });
  createReadStream(served).pipe(response);
}

/** What was asked for; nothing when the address or the host's name makes no sense. */
function addressOf({ url = '/', headers }: IncomingMessage): URL | undefined {
  try {
    const address = new URL(`http://${headers.host ?? `localhost:${port}`}${url}`);
    // The result is thrown away; the call is there to fail on a broken escape such as `%E0%A4`.
    // Serving the app decodes the path outside the `try` of `handle`, where an error would be an
    // unhandled rejection and end the process.
    decodeURIComponent(address.pathname);
    return address;
  } catch {
    return undefined;
  }
}

async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const url = addressOf(request);
  if (!url) {
    response.writeHead(400).end('This address can not be read');
    return;
  }
  const [, world, ...rest] = url.pathname.split('/');
  if (!['crm', 'maker', 'assistant'].includes(world ?? '')) return serveApp(response, url.pathname);

  // Stands before the redirect, the preflight and the failures, since a browser applies its rules
  // about origins to those as well.
  allowEveryOrigin(response);
  if (url.hostname.startsWith('www.')) {
    // As web servers in front of a CRM do: a browser that is led on like this turns every POST into a GET.
    url.hostname = url.hostname.slice('www.'.length);
    response.writeHead(301, { Location: url.href }).end();
    return;
  }
  if (request.method === 'OPTIONS') {
    response.writeHead(204).end();
    return;
  }
  try {
    const path = `/${rest.join('/')}`;
    const answer =
      world === 'maker'
        ? await answerMaker(request, path)
        : world === 'assistant'
          ? await answerAssistant(request, path, (address) => installationAt(address))
          : await answerCrm(request, url);
    // Without an answer nothing is written and the request stays open, which is how a silent
    // server is played.
    if (answer) send(response, answer);
  } catch (error) {
    if (error instanceof Refusal) {
      return send(response, { json: { status: false, message: error.message } });
    }
    if (error instanceof HttpFailure) {
      const json = { status: false, message: error.message };
      return send(response, { status: error.status, json });
    }
    console.error(error);
    send(response, { status: 500, json: { status: false, message: 'The CRM stumbled' } });
  }
}

/**
 * Finds installations that some request has already brought into being, by their exact address,
 * and gives undefined for others.
 */
const installationAt = (address: string) =>
  [...installations.values()].find((crm) => crm.address === address);

createServer((request, response) => void handle(request, response))
  .on('error', ({ message }) => {
    console.error(`Orvane CRM can not start: ${message}`);
    process.exit(1);
  })
  .listen(port, host, () => console.log(`Orvane CRM is ready: http://localhost:${port}`));
