import { expect, type Locator, type Page } from '@playwright/test';
import type { Crm, HeldAnswer, Person } from './crm.ts';
import type { Phone } from './phone.ts';

interface Point {
  x: number;
  y: number;
}

/** Goes on without a new start, as a link within the app does. */
export async function goOn(page: Page, address: string): Promise<void> {
  if (page.url().endsWith(address)) return;
  const screen = page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
  const before = await screen.elementHandle();
  await page.evaluate((path) => {
    history.pushState({}, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
  await before?.waitForElementState('hidden');
}

/** The app on its screen, and the ways through it that many tests take. */
export class App {
  readonly page: Page;
  /** The phone that the app is installed on; none when it runs in a browser. */
  phone?: Phone;

  private connections: object[] = [];
  private preferences: Record<string, string> = {};

  constructor(page: Page) {
    this.page = page;
  }

  /**
   * Saves a test the way through welcome, connect and sign-in screen: the next start finds the
   * installation connected, and `person` signed in there. The last one remembered is the active one.
   */
  async remember(crm: Crm, person?: Person): Promise<void> {
    const others = this.connections.map((other) => ({ ...other, active: false }));
    this.connections = [...others, { ...(await crm.info()), url: crm.address, active: true }];
    this.preferences['TAV-intro-seen'] = 'true';
    if (!person) return;

    const { origin } = new URL(crm.address);
    const signIn = JSON.stringify({ ...(await crm.signIn(person)), origin });
    if (this.phone) this.phone.secrets.set(crm.signInKey, signIn);
    else this.preferences[crm.signInKey] = signIn;
  }

  /** Opens the app, or closes it and opens it again. */
  async start(address = '/'): Promise<void> {
    if (this.page.url().startsWith('http')) await this.page.evaluate(writtenDown, DATABASE);
    const stored = [DATABASE, this.connections, this.preferences] as const;
    [this.connections, this.preferences] = [[], {}];
    const writing = stored[1].length ? await this.page.addInitScript(store, stored) : undefined;
    await this.page.goto(address);
    await writing?.dispose();
  }

  /** From the next start on, screens slide as they do for a user. */
  async showTransitions(): Promise<void> {
    await this.page.addInitScript(() => {
      Object.assign(globalThis, { Ionic: { config: { animated: true } } });
    });
  }

  /** Signed in and ready at the dashboard. */
  async startAs(person: Person, crm: Crm): Promise<void> {
    await this.remember(crm, person);
    await this.start();
    await this.isAtDashboardOf(person);
  }

  async connect(address: string): Promise<void> {
    await this.page.getByLabel('Base Url').fill(address);
    await this.button('Setup').click();
  }

  async signIn({ email, password }: Person): Promise<void> {
    await this.page.getByLabel('Email').fill(email);
    await this.page.getByLabel('Password', { exact: true }).fill(password);
    await this.button('Log in').click();
  }

  async openMenu(): Promise<Locator> {
    await this.button('menu').click();
    return this.page.getByRole('navigation', { name: 'menu' });
  }

  async chooseInMenu(name: string): Promise<void> {
    const menu = await this.openMenu();
    await menu.getByRole('button', { name, exact: true }).click();
  }

  /** By its place in the menu: the installations of a test all go by the same name. */
  async switchInstallation(place = 0): Promise<void> {
    const menu = await this.openMenu();
    await menu.getByRole('button', { name: 'haldenmarsh.com', exact: true }).nth(place).click();
  }

  /** Lets a held answer go, and the app make of it what it will. */
  async receive(answer: HeldAnswer): Promise<void> {
    await answer.release();
    await this.page.evaluate(async () => {
      // Whatever set out before this has arrived before it.
      await fetch('/assets/app-icon.svg');
      // What came of it is drawn in the next frame, or in the one after.
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
    });
  }

  /** A row of the list on the screen. */
  row(text: string): Locator {
    return this.page.locator('app-swipe-row').filter({ hasText: text, visible: true });
  }

  /** What the rows on the screen are called, from A to Z whatever their order. */
  async rowTitles(): Promise<string[]> {
    const titles = await this.row('').locator('.row-title').allTextContents();
    return titles.map((title) => title.trim()).sort();
  }

  /** Pulls a row aside with a finger, to reach what lies behind its start or end. */
  async pull(row: Locator, side: 'start' | 'end'): Promise<void> {
    await isWithinReach(row);
    const { x, y, width, height } = (await row.boundingBox())!;
    const by = side === 'start' ? width / 3 : -width / 3;
    await this.drag({ x: x + width / 2, y: y + height / 2 }, { x: by, y: 0 });
  }

  /**
   * What lies behind a row, by its names. It follows after the row has been painted: whoever looks at once
   * finds nothing behind any.
   */
  async behind(row: Locator): Promise<string[]> {
    await row.waitFor();
    return row.evaluate(async (element) => {
      const frames = () =>
        new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
      await frames();
      await new Promise((done) => setTimeout(done));
      await frames();
      const buttons = element.querySelectorAll(':scope > button');
      return Array.from(buttons, ({ textContent }) => textContent.trim());
    });
  }

  /** Chooses what lies behind a row: Delete is at its start, anything else at its end. */
  async chooseBehind(row: Locator, action: string): Promise<void> {
    await this.pull(row, action === 'Delete' ? 'start' : 'end');
    await row.getByRole('button', { name: action, exact: true }).click();
  }

  /** Deletes what a row stands for, unless the question is answered otherwise. */
  async deleteRow(row: Locator, answer?: 'Cancel'): Promise<void> {
    await this.chooseBehind(row, 'Delete');
    await this.confirmDelete(answer);
  }

  /** Pulls the screen down, which asks for what is new. */
  async pullDown(): Promise<void> {
    await isWithinReach(this.onTop(this.page.locator('ion-content')));
    await this.drag({ x: 195, y: 200 }, { x: 0, y: 300 });
  }

  /** Picks in a field whose choices open as a list to search. */
  async pick(field: string, choice: string): Promise<void> {
    await this.page.getByRole('button', { name: field }).click();
    await this.page.getByRole('searchbox').fill(choice);
    await this.page.getByRole('radio', { name: choice }).first().click();
    await expect(this.page.getByRole('searchbox')).toBeHidden();
  }

  /** Pulls the screen aside from its edge, where text fields have begun already. */
  async swipeBack(): Promise<void> {
    await isWithinReach(this.onTop(this.page.locator('ion-content')));
    await this.drag({ x: 35, y: 300 }, { x: 250, y: 0 });
  }

  /** Chooses in a field with a few options. */
  async choose(field: string, option: string): Promise<void> {
    await this.page.locator('ion-select').filter({ hasText: field }).click();
    await this.page.getByRole('radio', { name: option, exact: true }).click();
    await this.button('OK').click();
  }

  /** Opens a menu and chooses in it. */
  async chooseFrom(menu: string, entry: string): Promise<void> {
    await this.onTop(this.button(menu)).click();
    // The screen below may have a button of the same name, and the menu takes a moment to rise.
    await this.page.getByRole('dialog').getByRole('button', { name: entry, exact: true }).click();
  }

  /** Of the uppermost screen: its tabs may come with its record, and one beneath may have their like. */
  async showTab(name: string): Promise<void> {
    const screen = this.page.locator('ion-split-pane, ion-modal').last();
    await this.onTop(screen.getByRole('tab', { name, exact: true })).click();
  }

  async confirmDelete(answer: 'Cancel' | 'Delete' = 'Delete'): Promise<void> {
    await this.page.getByRole('alertdialog').getByRole('button', { name: answer }).click();
  }

  /** The text in the text editor, once somebody can write there. */
  get writing(): Locator {
    const frame = this.page.locator('div:not([inert]) > editor iframe');
    return this.onTop(frame).contentFrame().locator('body');
  }

  /** What the plate of a record says of it. */
  get status(): Locator {
    return this.onTop(this.page.locator('.plate strong'));
  }

  /**
   * Screens may lie over the one that they were opened from. Nothing waits for the upper one: a tap
   * stays with what it has found first, also when that is covered.
   */
  onTop(found: Locator): Locator {
    return found.filter({ visible: true }).last();
  }

  button(name: string): Locator {
    return this.page.getByRole('button', { name, exact: true });
  }

  link(name: string): Locator {
    return this.page.getByRole('link', { name, exact: true });
  }

  /** A message that passes by at the foot of the screen. One may be on its way out as the next comes in. */
  toast(message: string | RegExp): Locator {
    return this.page.locator('ion-toast').getByText(message).last();
  }

  /**
   * The screen under this title has taken the place of the one before. Worth waiting for where both
   * have a control of the same name: for a moment the old one is still in sight, and the new one has
   * a title, but no buttons yet.
   */
  async isAt(title: string): Promise<void> {
    await expect(this.page.locator('ion-title').filter({ visible: true })).toHaveText([title]);
    const screens = this.page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    await expect(screens).toHaveCount(1);
  }

  async isAtDashboardOf({ name }: Person): Promise<void> {
    const dashboard = this.page.locator('app-dashboard');
    await expect(dashboard.getByText(`Hello, ${name}`)).toBeVisible();
  }

  async isAtSignIn(): Promise<void> {
    await expect(this.button('Log in')).toBeVisible();
  }

  private async drag(from: Point, by: Point): Promise<void> {
    const finger = (share: number) => [{ x: from.x + by.x * share, y: from.y + by.y * share }];
    const screen = await this.page.context().newCDPSession(this.page);
    await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: finger(0) });
    for (const share of [0.25, 0.5, 0.75, 1]) {
      await screen.send('Input.dispatchTouchEvent', {
        type: 'touchMove',
        touchPoints: finger(share),
      });
      // What follows a finger does so from frame to frame.
      await this.page.evaluate(() => new Promise(requestAnimationFrame));
    }
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await screen.detach();
  }
}

/** In sight, at rest and under nothing else: a finger doesn't look what it meets. */
const isWithinReach = (place: Locator): Promise<void> => place.click({ trial: true });

const DATABASE = { name: '__my_orvanecrm_db', table: 'keyvaluepairs' };

/** Runs in the page, and ends when everything has been written that the app has begun to write. */
function writtenDown({ name, table }: typeof DATABASE): Promise<void> {
  return new Promise((done) => {
    const opening = indexedDB.open(name);
    // The app has not made it yet, and this leaves it at that.
    opening.onupgradeneeded = () => opening.transaction!.abort();
    opening.onerror = () => done();
    opening.onsuccess = () => {
      const database = opening.result;
      const leave = () => {
        database.close();
        done();
      };
      if (!database.objectStoreNames.contains(table)) return leave();
      // Whoever wants to write as well has to wait for all who came before.
      const writing = database.transaction(table, 'readwrite');
      writing.oncomplete = leave;
      writing.objectStore(table).count();
    };
  });
}

/**
 * Runs in the page before the app, and writes what the app will find. Whoever opens the same database
 * later waits until this is through.
 */
function store([{ name, table }, connections, preferences]: readonly [
  typeof DATABASE,
  object[],
  Record<string, string>,
]): void {
  if (window !== window.top) return;
  for (const [key, value] of Object.entries(preferences)) {
    localStorage.setItem(`CapacitorStorage.${key}`, value);
  }
  // The app's own library makes it in two steps, and may have been stopped between them.
  const opening = indexedDB.open(name, 2);
  opening.onupgradeneeded = () => opening.result.createObjectStore(table);
  opening.onsuccess = () => {
    const database = opening.result;
    const writing = database.transaction(table, 'readwrite');
    writing.objectStore(table).put(connections, 'base_url-key');
    writing.oncomplete = () => database.close();
  };
}
