import { expect, test as base } from '@playwright/test';
import { App } from './app.ts';
import { Crm } from './crm.ts';
import { Network } from './network.ts';
import { Phone } from './phone.ts';

export { expect };
export { jonas, maren, priya, tobias } from './crm.ts';

interface Fixtures {
  app: App;
  /** Installations that only this test knows. */
  crm: Crm;
  otherCrm: Crm;
  /** A test that asks for the phone has the app installed on it; otherwise it runs in a browser. */
  phone: Phone;
  network: Network;
}

export const test = base.extend<Fixtures>({
  app: async ({ page }, use) => {
    // Tests wait for screens, not for their transitions.
    await page.addInitScript(() => {
      Object.assign(globalThis, { Ionic: { config: { animated: false } } });
      // iPhones that get no newer system lack it, which the compiler doesn't know.
      Object.assign(URL, { canParse: undefined });
    });
    const faults: string[] = [];
    page.on('pageerror', ({ message }) => faults.push(message));
    page.on('response', (answer) => {
      const isOwnFile = new URL(answer.url()).pathname.startsWith('/assets/');
      if (isOwnFile && answer.status() === 404) faults.push(`${answer.url()} is missing`);
    });
    await use(new App(page));
    expect(faults, 'what the app stumbled over').toEqual([]);
  },
  crm: async ({ baseURL }, use) => use(new Crm(baseURL!)),
  otherCrm: async ({ baseURL }, use) => use(new Crm(baseURL!)),
  phone: async ({ page, app }, use) => {
    app.phone = new Phone(page);
    await app.phone.wrapAround();
    await use(app.phone);
  },
  network: async ({ page }, use) => use(new Network(page)),
});
