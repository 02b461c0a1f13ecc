import axe from 'axe-core';
import type { Page } from '@playwright/test';
import { expect, maren, test } from './support/test.ts';

const KINDS = {
  credit_notes: 1,
  customers: 1,
  estimates: 1,
  invoice_items: 0,
  invoices: 1,
  leads: 1,
  payments: 1,
  projects: 1,
  staffs: 1,
  subscriptions: 1,
  tasks: 1,
};

const addresses = Object.entries(KINDS).map(([kind, id]) => ({
  kind,
  screens: [`${kind}/list`, ...(id ? [`${kind}/view/${id}`] : []), `${kind}/create`],
}));

/** What somebody who can't see well, or at all, would stumble over on the screen. */
async function obstacles(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in globalThis))) await page.evaluate(axe.source);
  return page.evaluate(async () => {
    const { violations } = await (globalThis as unknown as { axe: typeof axe }).axe.run(document, {
      resultTypes: ['violations'],
    });
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary}`),
    );
  });
}

for (const { kind, screens } of addresses) {
  test(`${kind} are within everybody's reach`, async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    await app.start(`/admin/${screens[0]}`);
    const found: Record<string, string[]> = {};
    for (const [index, address] of screens.entries()) {
      if (index) {
        await page.evaluate((path) => {
          history.pushState({}, '', path);
          dispatchEvent(new PopStateEvent('popstate'));
        }, `/admin/${address}`);
      }
      await page.waitForLoadState('networkidle');
      await page.waitForTimeout(400);
      for (const colorScheme of ['light', 'dark'] as const) {
        await page.emulateMedia({ colorScheme, contrast: 'more' });
        await page.waitForTimeout(300);
        found[`${address} ${colorScheme}`] = await obstacles(page);
      }
    }
    console.log(JSON.stringify(found));
  });
}
