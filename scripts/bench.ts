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

/** From opening the address to the first words on the screen. */
async function firstPaint(browser: Browser, address: string): Promise<number> {
  const page = await slowPhone(browser);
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
  await page.context().close();
  return time;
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
      return setTimeout(() => Object.assign(globalThis, { figuresStood: performance.now() }));
    };
    requestAnimationFrame(look);
  }, figures);
  await page.goto(ADDRESS);
  const stood = await page.waitForFunction(() => Reflect.get(globalThis, 'figuresStood') as number);
  const time = await stood.jsonValue();
  await page.context().close();
  return time;
}

/** A list that has been opened before, and its pages down to the two-thousandth row. */
async function longList(browser: Browser) {
  const { page, app } = await signedIn(browser);
  const rows = 'app-stretch';
  await app.chooseInMenu('Customers');
  await page.waitForSelector(rows);
  await page.goto(ADDRESS);
  const menu = await app.openMenu();
  const opened = await untilShown(
    page,
    () => menu.getByRole('button', { name: 'Customers', exact: true }).tap(),
    rows,
  );
  // The server's own first page takes the place of the stored one before anybody scrolls.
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
    pages.push(await untilShown(page, more, rows, count / 20 + 1));
  }
  await page.context().close();
  return { opened, second: median(pages.slice(0, 5)), last: median(pages.slice(-5)) };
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
const ms = (time: number) => `${Math.round(time)} ms`;
const times = (a: number, b: number) => `${(a / b).toFixed(2)} times`;

build('app');
build('floor');
const servers = [await serve('www', 8131), await serve('www-floor', 8132)];
const browser = await chromium.launch({ executablePath: process.env['CHROMIUM'] });
try {
  const [first, dashboard, floor]: [number[], number[], number[]] = [[], [], []];
  for (let round = 0; round < ROUNDS; round++) {
    first.push(await firstPaint(browser, ADDRESS));
    floor.push(await firstPaint(browser, 'http://localhost:8132'));
    dashboard.push(await storedDashboard(browser));
  }
  const empty = median(floor);
  console.log(`empty app: ${ms(empty)}`);
  console.log(`first screen: ${ms(median(first))}, ${times(median(first), empty)} (goal 1.25)`);
  console.log(
    `stored dashboard: ${ms(median(dashboard))}, ${times(median(dashboard), empty)} (goal 1.6)`,
  );
  const { opened, second, last } = await longList(browser);
  console.log(`stored list after the tap: ${ms(opened)}`);
  console.log(`next page at row 2,000: ${ms(last)}, ${times(last, second)} the second (goal 1.5)`);
  console.log(`total of 200 lines after a digit: ${ms(await longInvoice(browser))} (goal 50 ms)`);
} finally {
  await browser.close();
  for (const server of servers) server.kill();
}
