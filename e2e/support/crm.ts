import { randomUUID } from 'node:crypto';
import { expect } from '@playwright/test';
import type { LoggedRequest, Row } from '../../demo-crm/installation.ts';
import type { Trouble } from '../../demo-crm/troubles.ts';

/** Somebody who works at every installation. */
export interface Person {
  staffid: string;
  name: string;
  email: string;
  password: string;
}

const person = (staffid: string, name: string, mailbox: string): Person => ({
  staffid,
  name,
  email: `${mailbox}@haldenmarsh.com`,
  password: '20264815',
});

/** May do everything. */
export const maren = person('1', 'Maren', 'maren.lindqvist');
/** Sells: sees neither expenses nor projects, for example. */
export const tobias = person('2', 'Tobias', 'tobias.achterberg');
/** Helps customers: sees her own tasks and tickets, and no others. */
export const priya = person('3', 'Priya', 'priya.raman');
/** Keeps the books: sees everything, and changes nothing. */
export const jonas = person('4', 'Jonas', 'jonas.weidemann');

/** An answer that the CRM keeps back until the test lets it go. */
export interface HeldAnswer {
  /** Settles once the request for it has reached the CRM. */
  readonly arrived: Promise<unknown>;
  /** Settles once the answer is on its way. */
  release(): Promise<unknown>;
}

/** One CRM installation with data of its own, and what a test may ask of it. */
export class Crm {
  readonly name: string;
  readonly address: string;

  constructor(origin: string, name = `branch-${randomUUID().slice(0, 8)}`) {
    this.name = name;
    this.address = `${origin}/crm/${name}`;
  }

  /** Where the app keeps a sign-in. Written out, because it lies under this name on people's phones. */
  get signInKey(): string {
    return `${this.name} orvanecrm-auth-token`;
  }

  /** What it tells an app that wants to connect. */
  info(): Promise<Row> {
    return this.send('vandrix/v1/validate_url');
  }

  /** A sign-in, as the app would receive it. */
  async signIn({ email, password }: Person): Promise<Row> {
    const form = new FormData();
    form.append('email', email);
    form.append('password', password);
    const { result } = await this.send<Row>('vandrix/v1/login/auth', form);
    return result;
  }

  /** What its web page shows as a QR code for somebody who wants to sign in on the phone. */
  async codeFor({ staffid }: Person): Promise<string> {
    const { code } = await this.ask<{ code: string }>('code', { staffid });
    return `${this.address}/admin/vandrix/login?qr_code_otp=${code}`;
  }

  /** Requests whose path holds a text, by any method or by one, oldest first. */
  async requests(path = '', method?: string): Promise<LoggedRequest[]> {
    const requests = await this.ask<LoggedRequest[]>('requests');
    return requests.filter(
      (request) => request.path.includes(path) && (!method || request.method === method),
    );
  }

  /** As the menu opens for the first time, it asks who is signed in, as the start did. */
  async hasAnsweredMenu(): Promise<void> {
    await expect.poll(() => this.requests('v2/staffs')).toHaveLength(2);
  }

  /** What a colleague does at their desk, by the CRM's own API: `crm.does(tobias, 'DELETE', 'tasks/5')`. */
  async does(colleague: Person, method: string, path: string, value: object = {}): Promise<Row> {
    const { token, key } = await this.signIn(colleague);
    const form = new FormData();
    for (const [name, part] of Object.entries(value)) form.append(name, String(part));
    // What is new is sent as a form.
    const body = { POST: form, PUT: JSON.stringify(value) }[method];
    const headers = { authorization: token, 'x-api-key': key };
    const answer = await fetch(`${this.address}/vandrix/v1/${path}`, { method, headers, body });
    const done = (await answer.json()) as Row;
    if (!answer.ok || done['status'] === false) throw new Error(`${path}: ${done['message']}`);
    return done;
  }

  /** The records of a kind, as they are stored. */
  rows(kind: string): Promise<Row[]> {
    return this.ask(kind);
  }

  /** Writes into a stored record, also what no editor can, such as somebody's rights. */
  change(kind: string, id: unknown, values: Row): Promise<unknown> {
    return this.ask('change', { kind, id, values });
  }

  /** Copies records of a kind until there are so many. */
  fill(kind: string, count: number): Promise<unknown> {
    return this.ask('fill', { kind, count });
  }

  trouble(trouble: Trouble): Promise<unknown> {
    return this.ask('trouble', trouble);
  }

  /** Holds the answer to the next request whose path holds `on`: a sound one, or what `then` says. */
  async hold(on: string, then: Omit<Trouble, 'on' | 'times'> = {}): Promise<HeldAnswer> {
    const held = await this.ask<object>('hold', { on, ...then });
    const ask = (what: string) => this.ask(what, held);
    return {
      get arrived() {
        return ask('arrival');
      },
      release: () => ask('release'),
    };
  }

  calm(): Promise<unknown> {
    return this.ask('calm', {});
  }

  changeSettings(settings: Row): Promise<unknown> {
    return this.ask('settings', settings);
  }

  /** Writes dates as 31.12.2026, which no other installation does. */
  writeGermanDates(): Promise<unknown> {
    const localization = { dateformat: 'd.m.Y|%d.%m.%Y', time_format: '24' };
    return this.changeSettings({ localization });
  }

  /** Takes back every sign-in that somebody has here. */
  expire({ staffid }: Person): Promise<unknown> {
    return this.ask('expire', { staffid });
  }

  private ask<T>(what: string, values?: object): Promise<T> {
    return this.send(`_test/${what}`, values && JSON.stringify(values));
  }

  private async send<T>(path: string, body?: BodyInit): Promise<T> {
    const method = body ? 'POST' : 'GET';
    const answer = await fetch(`${this.address}/${path}`, { method, body });
    if (!answer.ok) throw new Error(`${path}: HTTP ${answer.status}`);
    return (await answer.json()) as T;
  }
}
