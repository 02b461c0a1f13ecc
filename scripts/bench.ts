// How fast the app is on an emulated phone at a quarter of this machine's speed, beside an empty app
// on the same framework.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from '@playwright/test';

const root = join(import.meta.dirname, '..');
const ng = join(root, 'node_modules', '.bin', 'ng');
const ROUNDS = 9;
const SLOWED = 4;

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
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  return page;
}

/** From opening the address to the first words or picture on the screen. */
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

const median = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!;
const ms = (time: number) => `${Math.round(time)} ms`;

build('app');
build('floor');
const servers = [await serve('www', 8131), await serve('www-floor', 8132)];
const browser = await chromium.launch({ executablePath: process.env['CHROMIUM'] });
try {
  const app: number[] = [];
  const floor: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    app.push(await firstPaint(browser, 'http://localhost:8131/'));
    floor.push(await firstPaint(browser, 'http://localhost:8132/'));
  }
  const share = median(app) / median(floor);
  console.log(`First screen: ${ms(median(app))}, empty app: ${ms(median(floor))}`);
  console.log(`That is ${share.toFixed(2)} times as long; at most 1.25 is wanted.`);
} finally {
  await browser.close();
  for (const server of servers) server.kill();
}
