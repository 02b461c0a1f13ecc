// What the npm scripts do, run by the Node that the project brings along.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, globSync } from 'node:fs';
import { connect } from 'node:net';
import { delimiter, join } from 'node:path';
import { parseArgs } from 'node:util';

const root = join(import.meta.dirname, '..');
const tools = join(root, 'node_modules', '.bin');
const CRM_PORT = Number(process.env['PORT'] ?? 8100);
const [task = '', ...rest] = process.argv.slice(2);
/**
 * Child processes get this object instead of the plain process environment. The project's own
 * tools come first on the path, and a CHROMIUM that bringChromium writes in later reaches whatever
 * is started after that.
 */
const env: NodeJS.ProcessEnv = {
  ...process.env,
  PATH: `${tools}${delimiter}${process.env['PATH']}`,
};

/** Runs one of the project's tools on this Node, whatever their own first line asks for. */
function run(tool: string, ...args: string[]): boolean {
  // The name is joined to node_modules/.bin, so "ng" is found there, while
  // "../../scripts/bench.ts" climbs out again to scripts/bench.ts in the project.
  const command = [join(tools, tool), ...args];
  // Blocks until the tool ends. A tool that can't start or is killed by a signal has the status
  // null, which counts as failed too.
  return spawnSync(process.execPath, command, { cwd: root, stdio: 'inherit', env }).status === 0;
}

function must(done: boolean): void {
  if (!done) process.exit(1);
}

/** Asked before anything is built: a server that runs already would get another app under its feet. */
async function needFreePort(port: number): Promise<void> {
  // A connection that succeeds means somebody listens there; any error counts as a free port.
  const isTaken = await new Promise((answer) => {
    const call = connect({ port, host: 'localhost' }, () => answer(true));
    call.on('error', () => answer(false));
  });
  if (!isTaken) return;
  console.error(`Port ${port} is taken: end what runs there first.`);
  process.exit(1);
}

/** The browser that tests and measurements drive: one that is there, or one that can be brought. */
function findChromium(): string | undefined {
  const names = [
    'chromium-headless-shell',
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
  ];
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  // CHROMIUM wins without a look at the disk. Otherwise the order of names outranks that of
  // folders: a "chromium" in the last folder is taken before a "google-chrome" in the first.
  return (
    process.env['CHROMIUM'] ??
    names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync)
  );
}

function bringChromium(): void {
  const found = findChromium();
  if (found) env['CHROMIUM'] = found;
  if (found) return;
  console.log('Installing Chromium …');
  const system = (...args: string[]) =>
    spawnSync('apt-get', args, { stdio: 'inherit' }).status === 0;
  // Only root on a system with user ids tries apt-get. If any step of this chain fails, Playwright
  // downloads its own browser, and CHROMIUM stays as it was.
  if (
    process.getuid?.() === 0 &&
    system('update', '-qq') &&
    system('install', '-y', '-qq', 'chromium-headless-shell')
  ) {
    env['CHROMIUM'] = findChromium();
  } else {
    must(run('playwright', 'install', 'chromium'));
  }
}

/** The unit and browser tests in files of such a name. */
function testOnly(name: string): void {
  const [units, browser] = ['src/**/', 'e2e/'].map((folder) =>
    globSync(`${folder}*${name}*.spec.ts`, { cwd: root }),
  ) as [string[], string[]];
  if (!units.length && !browser.length) {
    console.error(`No test's file is called "${name}"`);
    process.exit(1);
  }
  // Unit tests go first: when they fail, must ends the process before a browser is fetched or the
  // app is built.
  if (units.length) {
    must(run('ng', 'test', '--watch=false', ...units.flatMap((file) => ['--include', file])));
  }
  if (!browser.length) return;
  bringChromium();
  must(run('ng', 'build'));
  must(run('playwright', 'test', ...browser));
}

function test(): void {
  if (rest[0]) return testOnly(rest[0]);
  bringChromium();
  const checks: [name: string, check: () => boolean][] = [
    ['format', () => run('prettier', '--check', '--log-level=warn', '.')],
    ['lint', () => run('eslint', '.')],
    ['types of tools and tests', () => run('tsc', '-p', 'tsconfig.node.json')],
    ['texts in 24 languages', () => run('../../scripts/check-texts.ts')],
    ['phone shells', () => run('../../scripts/check-shells.ts')],
    ['unit tests', () => run('ng', 'test', '--watch=false')],
    ['build', () => run('ng', 'build')],
    ['browser tests', () => run('playwright', 'test')],
  ];
  // The filter runs the checks one after another in the listed order, and a failed one doesn't
  // stop the rest. The build therefore has to stand before the browser tests.
  const failed = checks.filter(([name, check]) => {
    console.log(`\n— ${name}`);
    return !check();
  });
  for (const [name] of failed) console.log(`FAILED: ${name}`);
  console.log(`\nchecks: ${checks.length - failed.length} passed, ${failed.length} failed`);
  process.exit(failed.length ? 1 : 0);
}

/** The app with live reload, in front of the demo CRM. */
async function develop(): Promise<void> {
  // Not strict, so that options meant for "ng serve" pass without an error. With "--port 4300" the
  // check below asks for 4300, and the whole of rest still goes to "ng serve".
  const { values } = parseArgs({
    args: rest,
    options: { port: { type: 'string' } },
    strict: false,
  });
  await needFreePort(CRM_PORT);
  await needFreePort(Number(values['port'] ?? 4200));
  // Started without waiting, because the call of "ng serve" below blocks this process until it
  // ends. Only then is the demo CRM stopped.
  const crm = spawn(process.execPath, ['--watch', join(root, 'demo-crm', 'server.ts')], {
    cwd: root,
    stdio: 'inherit',
    env,
  });
  run('ng', 'serve', ...rest);
  crm.kill();
}

const tasks: Record<string, () => void | Promise<void>> = {
  start: async () => {
    await needFreePort(CRM_PORT);
    must(run('ng', 'build'));
    run('../../demo-crm/server.ts');
  },
  dev: develop,
  test,
  bench: () => {
    bringChromium();
    must(run('../../scripts/bench.ts', ...rest));
  },
  phone: () => {
    // "cap sync" copies the built web app into the native projects, so a failed build has to end
    // the task before it.
    must(run('ng', 'build'));
    must(run('cap', 'sync'));
  },
};

const chosen = tasks[task];
if (!chosen) {
  console.error(`Unknown task "${task}"; there are ${Object.keys(tasks).join(', ')}`);
  process.exit(1);
}
await chosen();
