// How fast the app is on an emulated phone at a quarter of this machine's speed, beside an empty app
// on the same framework.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from '@playwright/test';
import { App } from '../e2e/support/app.ts';
import { Crm, maren } from '../e2e/support/crm.ts';

const root = join(import.meta.dirname, '..');
const ng = join(root, 'node_modules', '.bin', 'ng');
const ROUNDS = 9;
const SLOWED = 4;
/** Until somebody has taken in the dashboard, and the slow phone has prepared the other screens. */
const LOOKED_AROUND = 5000;
const ADDRESS = 'http://localhost:8131';

function build(project: string): void {
  const { status } = spawnSync(process.execPath, [ng, 'build', project], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  if (status) process.exit(status);
}

async function serve(folder: string, port: number): Promise<ChildProcess> {
  const server = spawn(process.execPath, [join(root, 'demo-crm', 'server.ts')], {
    env: { ...process.env, PORT: String(port), APP: join(root, folder) },
  });
  await new Promise((ready) => server.stdout.once('data', ready));
  return server;
}

async function slowPhone(browser: Browser): Promise<Page> {
  const context = await browser.newContext({
    baseURL: ADDRESS,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  return page;
}

interface Start {
  time: number;
  worked: number;
}

/** From opening the address to the first words on the screen: by the clock, and on the page's own thread. */
async function firstPaint(browser: Browser, address: string): Promise<Start> {
  const page = await slowPhone(browser);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  await page.goto(address);
  const time = await page.evaluate(
    () =>
      new Promise<number>((seen) => {
        new PerformanceObserver((list) => {
          const paint = list.getEntriesByName('first-contentful-paint')[0];
          if (paint) seen(paint.startTime);
        }).observe({ type: 'paint', buffered: true });
      }),
  );
  const { metrics } = await devtools.send('Performance.getMetrics');
  const worked = metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  await page.context().close();
  return { time, worked };
}

/** From what the user does to the frame with the element that this makes the `count`th of its name. */
async function untilShown(page: Page, act: () => Promise<unknown>, name: string, count = 1) {
  const watch = await page.evaluateHandle(
    ([name, count]) => {
      // Kept up to date by the browser: to search a long page in every frame would slow it down.
      const elements = document.getElementsByTagName(name);
      let began = 0;
      const begin = ({ timeStamp }: Event) => (began ||= timeStamp);
      for (const event of ['pointerup', 'input', 'scrolled']) {
        document.addEventListener(event, begin, { capture: true });
      }
      const shown = new Promise<number>((seen) => {
        const look = () => {
          if (!began || elements.length < count) return requestAnimationFrame(look);
          return setTimeout(() => seen(performance.now() - began));
        };
        requestAnimationFrame(look);
      });
      return { shown };
    },
    [name, count] as const,
  );
  await act();
  return watch.evaluate(({ shown }) => shown);
}

async function signedIn(browser: Browser, start = '/'): Promise<{ page: Page; app: App }> {
  const page = await slowPhone(browser);
  const app = new App(page);
  const crm = new Crm(ADDRESS, 'haldenmarsh');
  await app.remember(crm, maren);
  await app.start(start);
  return { page, app };
}

/** From a tap on the app's icon to the figures that were stored yesterday. */
async function storedDashboard(browser: Browser): Promise<number> {
  const { page } = await signedIn(browser);
  const figures = 'app-tiles strong:not(:empty)';
  await page.waitForSelector(figures);
  await page.waitForTimeout(500);
  await page.addInitScript((selector) => {
    const look = () => {
      if (!document.querySelector(selector)) return requestAnimationFrame(look);
      return setTimeout(() => console.log(performance.now()));
    };
    requestAnimationFrame(look);
  }, figures);
  // It tells by itself: whoever asked a page that starts would hold it up.
  const told = page.waitForEvent('console', (message) => message.type() === 'log');
  await page.goto(ADDRESS);
  const time = Number((await told).text());
  await page.context().close();
  return time;
}

const ROWS = 'app-stretch';

/** From a tap on its entry of the menu to the rows of a list that was opened yesterday. */
async function storedList(browser: Browser, name: string): Promise<number> {
  const { page, app } = await signedIn(browser);
  await app.chooseInMenu(name);
  await page.waitForSelector(ROWS);
  await page.goto(ADDRESS);
  await page.waitForTimeout(LOOKED_AROUND);
  const menu = await app.openMenu();
  const entry = menu.getByRole('button', { name, exact: true });
  await entry.tap({ trial: true });
  const { x, y } = (await entry.boundingBox())!;
  // A bare finger: what else a tap looks into would count as the app's time.
  const tap = () => page.touchscreen.tap(x + 1, y + 1);
  const time = await untilShown(page, tap, ROWS);
  await page.context().close();
  return time;
}

/** The pages of a list, down to the two-thousandth row. */
async function longList(browser: Browser, name: string) {
  const { page, app } = await signedIn(browser);
  await app.chooseInMenu(name);
  await page.waitForSelector(ROWS);
  // The placeholders have gone, and nothing else is under way, before anybody scrolls.
  await page.waitForTimeout(1000);
  const pages: number[] = [];
  for (let count = 20; count < 2000; count += 20) {
    const more = () =>
      page
        .locator('app-list ion-content')
        .evaluate((list: HTMLElement & { scrollToBottom(duration: number): Promise<void> }) => {
          // The scroll itself happens in the shadows, where nobody hears it.
          document.dispatchEvent(new Event('scrolled'));
          return list.scrollToBottom(0);
        });
    pages.push(await untilShown(page, more, ROWS, count / 20 + 1));
  }
  await page.context().close();
  return { second: median(pages.slice(0, 5)), last: median(pages.slice(-5)) };
}

/** The tasks of a project, from the tap on their tab, once every tab has been opened. */
async function wholeProject(browser: Browser): Promise<number> {
  const { page, app } = await signedIn(browser, '/admin/projects/list');
  await app.row('').first().tap();
  const tabs = page.locator('app-view').getByRole('tab');
  await tabs.first().waitFor();
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    for (const tab of await tabs.all()) await tab.tap();
    await tabs.first().tap();
    const open = () => app.showTab('Tasks');
    times.push(await untilShown(page, open, 'task-list-card'));
  }
  await page.context().close();
  return median(times);
}

/** A digit typed into an invoice of 200 lines, to the frame with the new total. */
async function longInvoice(browser: Browser): Promise<number> {
  const crm = new Crm(ADDRESS, 'haldenmarsh');
  const invoice = (await crm.rows('invoices')).find(
    ({ items }) => (items as unknown[]).length === 200,
  )!;
  const { page } = await signedIn(browser, `/admin/invoices/edit/${invoice.id}`);
  const line = page.locator('app-lines-editor .line').first();
  await line.scrollIntoViewIfNeeded();
  const rate = line.getByLabel('Rate');
  await rate.selectText();
  const times: number[] = [];
  for (const digit of '1234567') {
    await page.locator('app-totals-card .total dd').evaluate((total) => {
      const mark = new MutationObserver(() => {
        total.append(document.createElement('new-total'));
        mark.disconnect();
      });
      mark.observe(total, { characterData: true, subtree: true });
    });
    const type = () => page.keyboard.type(digit);
    times.push(await untilShown(page, type, 'new-total', times.length + 1));
  }
  await page.context().close();
  return median(times);
}

const median = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!;
/** Whatever else the machine does only adds to a time: of many starts, the fastest tells most. */
const fastest = (times: number[]) => Math.min(...times);
const ms = (time: number) => `${Math.round(time)} ms`;
const times = (a: number, b: number) => `${(a / b).toFixed(2)} times`;

build('app');
build('floor');
const servers = [await serve('www', 8131), await serve('www-floor', 8132)];
const browser = await chromium.launch({ executablePath: process.env['CHROMIUM'] });
try {
  const [first, dashboard, floor]: [Start[], number[], Start[]] = [[], [], []];
  for (let round = 0; round < ROUNDS; round++) {
    first.push(await firstPaint(browser, ADDRESS));
    floor.push(await firstPaint(browser, 'http://localhost:8132'));
    dashboard.push(await storedDashboard(browser));
  }
  const of = (starts: Start[], what: keyof Start) => fastest(starts.map((start) => start[what]));
  const empty = of(floor, 'time');
  console.log(`empty app: ${ms(empty)}, ${ms(of(floor, 'worked'))} of them on the page's thread`);
  console.log(
    `first screen: ${ms(of(first, 'time'))}, ${times(of(first, 'time'), empty)} (goal 1.25),`,
    `and ${times(of(first, 'worked'), of(floor, 'worked'))} the thread's work`,
  );
  console.log(
    `stored dashboard: ${ms(fastest(dashboard))}, ${times(fastest(dashboard), empty)} (goal 1.6)`,
  );
  await new Crm(ADDRESS, 'haldenmarsh').fill('tasks', 2500);
  for (const name of ['Customers', 'Tasks']) {
    const opened: number[] = [];
    for (let round = 0; round < ROUNDS; round++) opened.push(await storedList(browser, name));
    console.log(`${name}, stored, after the tap: ${ms(fastest(opened))} (goal 200 ms)`);
    const { second, last } = await longList(browser, name);
    console.log(
      `${name}, next page at row 2,000: ${ms(last)}, ${times(last, second)} the second (goal 1.5)`,
    );
  }
  console.log(`a project's tasks after the tap on their tab: ${ms(await wholeProject(browser))}`);
  console.log(`total of 200 lines after a digit: ${ms(await longInvoice(browser))} (goal 50 ms)`);
} finally {
  await browser.close();
  for (const server of servers) server.kill();
}
