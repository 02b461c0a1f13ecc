import { type CDPSession, expect, type Page } from '@playwright/test';

const OUTSIDE = ['crm', 'maker', 'assistant'].map((world) => `http://*:*/${world}/*`);
const UNLIMITED = { latency: 0, downloadThroughput: -1, uploadThroughput: -1 };

/** Runs in the page. Any answer will do. */
const reachesOutside = () =>
  fetch('/maker/anything').then(
    () => true,
    () => false,
  );

/** The phone's network. Without it the app itself is still there, and only the world outside is gone. */
export class Network {
  private readonly page: Page;
  private session?: Promise<CDPSession>;

  constructor(page: Page) {
    this.page = page;
  }

  goAway = () => this.set(true);
  comeBack = () => this.set(false);

  /** Lets the next request by this method reach its server, which does what it is asked to, and loses the answer. */
  async loseAnswer(method: string, address: string): Promise<void> {
    let isLost = false;
    await this.page.route(`**/crm/**/${address}`, async (route) => {
      if (isLost || route.request().method() !== method) return route.fallback();
      isLost = true;
      await route.fetch();
      await route.abort('connectionreset');
    });
  }

  private async set(offline: boolean): Promise<void> {
    const browser = await (this.session ??= this.page.context().newCDPSession(this.page));
    await browser.send('Network.enable');
    await browser.send('Network.emulateNetworkConditionsByRule', {
      matchedNetworkConditions: OUTSIDE.map((urlPattern) => ({
        urlPattern,
        offline,
        ...UNLIMITED,
      })),
    });
    // A busy browser follows the rule some time after it has agreed to. Told of a network that isn't there yet,
    // the app would ask in vain.
    if (!offline) await expect.poll(() => this.page.evaluate(reachesOutside)).toBe(true);
    await browser.send('Network.overrideNetworkState', { offline, ...UNLIMITED });
    // What the app says to it comes before what it says to anything that follows.
    await this.page.waitForFunction((offline) => navigator.onLine !== offline, offline);
  }
}
