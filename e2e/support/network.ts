import type { BrowserContext, Route } from '@playwright/test';

const isOutside = (url: URL) => /^\/(crm|maker|assistant)\//.test(url.pathname);

/** The phone's network. Without it the app itself is still there, and only the world outside is gone. */
export class Network {
  private readonly context: BrowserContext;

  constructor(context: BrowserContext) {
    this.context = context;
  }

  async keepApp(): Promise<void> {
    await this.context.route((url) => !isOutside(url), this.serve);
  }

  goAway(): Promise<void> {
    return this.context.setOffline(true);
  }

  comeBack(): Promise<void> {
    return this.context.setOffline(false);
  }

  private readonly serve = async (route: Route) => route.fulfill({ response: await route.fetch() });
}
