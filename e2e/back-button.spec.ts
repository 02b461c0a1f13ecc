/*
 * Checks what a step back closes, be it a step in the browser's history, the back button of a
 * phone or a swipe. One walk through stacked layers takes the way of going back as a function, so
 * browser and phone have to behave alike on the same screens. The other tests deal with the edges:
 * no screen left behind, a modal or menu that is still on its way in, and an editor with text in
 * it.
 */
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test } from './support/test.ts';

/** What lies over a screen goes first, the uppermost before the others, and then the screen. */
async function goesBackStepByStep(app: App, crm: Crm, goBack: () => Promise<unknown>) {
  const { page } = app;
  await app.startAs(maren, crm);
  await app.chooseInMenu('Projects');
  await app.row('#').first().click();
  const project = page.getByText('Project Progress');
  await expect(project).toBeVisible();

  await app.button('New Task').click();
  const subject = page.getByLabel('Subject');
  await subject.fill('Sand the door');
  // Three layers now lie over one another: project, task editor and the search for assignees. The
  // first step back may close only the search, and the subject that is still filled in shows that
  // the editor beneath was left alone.
  await app.button('Assignees').click();
  await expect(page.getByRole('searchbox')).toBeVisible();
  await goBack();
  await expect(page.getByRole('searchbox')).toBeHidden();
  await expect(subject).toHaveValue('Sand the door');
  // An editor that somebody has written in closes as by its own arrow.
  await goBack();
  await expect(subject).toBeHidden();
  // Exactly one project view may be there. Going back has to uncover the old one, not put a second
  // on top.
  await expect(project).toHaveCount(1);

  // Its editor leaves nothing behind that one would have to go back through.
  await app.button('Edit Project').click();
  await app.button('Update').click();
  await app.isAt('View Project');

  await app.button('More').click();
  await expect(app.button('Copy Project')).toBeVisible();
  await goBack();
  await expect(app.button('Copy Project')).toBeHidden();
  await expect(project).toBeVisible();

  // This single step has to reach the list. Had saving the project left its editor in the history,
  // the step would end there instead.
  await goBack();
  await app.isAt('Projects');
  const menu = await app.openMenu();
  await expect(menu).toBeVisible();
  await goBack();
  await expect(menu).toBeHidden();
  await app.isAt('Projects');
}

test('the way back in a browser closes what is open', ({ app, crm, page }) =>
  goesBackStepByStep(app, crm, () => page.evaluate(() => history.back())));

test.describe('on a phone', () => {
  // Playwright sets up a fixture only when a test or hook asks for it, so naming `phone` here is
  // what turns the group into one on a phone.
  test.beforeEach(({ phone }) => void phone);

  test('the back button closes what is open', ({ app, crm, page }) =>
    goesBackStepByStep(app, crm, () =>
      page.evaluate(() => document.dispatchEvent(new Event('backbutton'))),
    ));

  test('the back button leaves the app where no screen lies behind', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('Projects');
    await app.row('#').first().click();
    await app.isAt('View Project');
    await phone.goBack();
    await app.isAt('Projects');
    expect(phone.isAppInSight).toBe(true);
    await phone.goBack();
    // `isAppInSight` is a plain property that a normal `expect` would read just once, so it is
    // polled until the app has gone.
    await expect.poll(() => phone.isAppInSight).toBe(false);
    await expect(page).toHaveURL('/admin/projects/list');
  });

  test('the back button also closes what is only about to show', async ({ app, crm, page }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('Projects');
    await app.row('#').first().click();
    await app.isAt('View Project');
    const address = page.url();
    // Not awaited here: the promise resolves only after the press, and the press waits for the
    // modal that the click below opens. Awaiting it at once would hang the test.
    const pressed = page.evaluate(() => {
      const { promise, resolve } = Promise.withResolvers<void>();
      const watch = new MutationObserver(() => {
        if (!document.querySelector('ion-modal')) return;
        watch.disconnect();
        // The kit takes some time to draw it, and a slow phone much more.
        setTimeout(() => {
          document.dispatchEvent(new Event('backbutton'));
          resolve();
        }, 30);
      });
      watch.observe(document.querySelector('ion-app')!, { childList: true });
      return promise;
    });
    await app.button('New Task').click();
    await pressed;
    await expect(page.locator('ion-modal')).toHaveCount(0);
    // The press must be used up by the modal. If it fell through to the screen beneath, the
    // address would change to that of the list.
    await expect(page).toHaveURL(address);
  });
});

test('a menu that is closed while it rises opens again', async ({ app, page, crm }) => {
  await app.showTransitions();
  await app.remember(crm, maren);
  await app.start('/admin/invoices/list');
  await app.row('INV').first().click();
  const menu = page.locator('ion-action-sheet');
  // The menu is caught while still rising, which needs the transitions switched on above. After
  // two such closings a third opening must still run to its end.
  for (let time = 0; time < 2; time++) {
    await app.button('More').click();
    await expect(menu).toHaveClass(/rising/);
    await page.goBack();
    await expect(menu).toHaveCount(0);
  }
  await app.button('More').click();
  await expect(menu).toBeVisible();
});

test('the swipe back leaves nothing that somebody is writing, nor brings the menu over it', async ({
  app,
  page,
  crm,
}) => {
  await app.showTransitions();
  await app.startAs(maren, crm);
  await app.chooseInMenu('Items');
  await app.button('New Item').click();
  await app.isAt('New Item');
  await app.swipeBack();
  await app.isAt('Items');

  await app.button('New Item').click();
  await app.isAt('New Item');
  const description = page.getByLabel('Description').first();
  await description.fill('Aftercare');
  await app.swipeBack();
  // What a swipe has begun is through before the screen can be pulled again.
  await app.swipeBack();
  // The second swipe meets a screen that stays where it is, and must not pull in the side menu
  // instead.
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
  await app.isAt('New Item');
  await expect(description).toHaveValue('Aftercare');

  // Settings are saved as they change.
  await app.start('/settings/list');
  await page.getByText('Notification settings').click();
  await page.getByRole('switch').first().click();
  await app.swipeBack();
  await expect(page).toHaveURL('/settings/list');
});
