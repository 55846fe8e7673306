/*
 * Runs axe over the main views in light and dark, and follows the focus by keyboard to check that
 * it is neither lost nor out of sight. The tests share one signed-in page and run in order, so
 * each one closes what would be in the way of the next and gives the window its size back. Moving
 * between views changes only the hash, which keeps the document and the axe that was put into it.
 */
import axe, { type AxeResults, type RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { type Agent, startAgent } from './callLogging/Agent';
import { zel } from './calls/pbxs';
import { openAvatarMenu, type RunningApp } from './harness';

const OPTIONS: RunOptions = {
  resultTypes: ['violations'],
  // On top of the rules that are on by default.
  rules: { 'label-content-name-mismatch': { enabled: true }, 'target-size': { enabled: true } },
};

let app: RunningApp;
let agent: Agent;
let page: Page;

beforeAll(async () => {
  ({ app, agent } = await startAgent(zel));
  page = app.page;
  // Defines axe as a global of the document. A full reload would remove it, and the later checks
  // would fail for want of it.
  await page.evaluate(axe.source);
});
afterAll(() => app.close());

const visit = (path: string) => page.goto(`${app.service.url}/#/main/${path}`);
/**
 * A string has to match the whole name, whereas a regular expression may match a part of it, since
 * exact has no effect there.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();

/**
 * Gives one text per faulty element, made of the rule and its HTML, so that a failed comparison
 * with the empty list names the culprits. Faults of lesser impact are dropped.
 */
async function findSeriousFaults() {
  const { violations } = await page.evaluate<AxeResults>(`axe.run(${JSON.stringify(OPTIONS)})`);
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
}

/**
 * Checks the page as it stands, so callers first wait for what they want covered. The dark scheme
 * and reduced motion stay in force afterwards.
 */
async function expectAccessible() {
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme, reducedMotion: 'reduce' });
    // What is still fading in has no contrast yet.
    await expect.poll(findSeriousFaults, { message: colorScheme, timeout: 50_000 }).toEqual([]);
  }
}

test('the inbox with a thread and a row’s menu', async () => {
  await visit('channels/beratung/inbox');
  await page.locator('[data-thread-event]').first().waitFor();
  await page.locator('[data-list-item-inbox-event-testid]').first().click({ button: 'right' });
  await page.getByRole('menu').waitFor();
  await expectAccessible();
});

test('the sidebar is folded and unfolded without losing the focus', async () => {
  const toggle = page.getByRole('button', { name: 'Toggle Sidebar' });
  await toggle.focus();
  // Enter folds and Space unfolds, so both keys are tried and the sidebar ends as it began.
  for (const [key, sidebar] of [
    ['Enter', 'aside[data-collapsed]'],
    ['Space', 'aside:not([data-collapsed])'],
  ] as const) {
    await page.keyboard.press(key);
    await page.locator(sidebar).waitFor();
    // Matches only while the toggle itself has the focus. A button that was replaced on folding
    // would have lost it.
    await toggle.and(page.locator(':focus')).waitFor();
  }
});

test('the service level and the avatar menu', async () => {
  await visit('channels/service-hotline/availability');
  await page.getByText('Team AHT').first().waitFor();
  await openAvatarMenu(page);
  await button('Sign out of the app').waitFor();
  await expectAccessible();
  // Opened by key, the dialog has to keep the focus inside: one step back from its first link
  // leads to its own Close button, which the next Enter then presses.
  await button('Settings').press('Enter');
  await page.locator('#settings-dialog').getByRole('link').first().press('Shift+Tab');
  await page
    .locator('#settings-dialog')
    .getByRole('button', { name: 'Close', exact: true })
    .and(page.locator(':focus'))
    .waitFor();
  await page.keyboard.press('Enter');
  // Whoever uses the keyboard goes on from there, not from the top of the page.
  await page.locator('[data-avatarmenu]:focus').waitFor();
});

test('the settings leave nothing hidden from screen readers, however often they were opened', async () => {
  const settings = page.locator('#settings-dialog');
  // The second round meets whatever the first left behind. Roles are not found within aria-hidden
  // parts, so a leftover there could already stop the menu or the dialog from being used.
  for (let visits = 0; visits < 2; visits++) {
    await openAvatarMenu(page);
    await button('Settings').click();
    await settings.locator('[aria-current]:focus').waitFor();
    await settings.getByRole('link', { name: 'Preferences' }).click();
    await page.getByRole('radio', { name: 'Last name', exact: true }).click();
    await button('Cancel').click();
    await settings.getByRole('button', { name: 'Close', exact: true }).click();
    await settings.waitFor({ state: 'detached' });
  }
  // Counts hidden parts that still contain a button. It is polled because the attribute may go a
  // little later than the dialog.
  await expect.poll(() => page.locator('[aria-hidden=true]:has(button)').count()).toBe(0);
});

test('in a low window the news fit in, and take the focus from the open account menu', async () => {
  await page.setViewportSize({ width: 640, height: 400 });
  // Runs even if the test fails, because the following tests use the same page and expect the
  // large window.
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
  await openAvatarMenu(page);
  await page.getByTitle('Show changelog').click();
  const news = page.getByRole('dialog', { name: 'Recent Improvements' });
  await news.locator(':focus').waitFor();
  // Measured from the top of the window, which is 400 high here: a panel that ends at 400 or below
  // fails.
  const bottom = () => news.evaluate((panel) => panel.getBoundingClientRect().bottom);
  await expect.poll(bottom).toBeLessThan(400);
  await page.keyboard.press('Escape');
  await news.waitFor({ state: 'detached' });
});

test('the contacts with the form for a new one', async () => {
  await visit('contacts');
  await button(/Georg Winkler/).waitFor();
  await button('Create contact').click();
  await button('Save').waitFor();
  await expectAccessible();
  await button('Cancel').click();
});

test('in a low window that was scrolled down, the next page shows what has the focus', async () => {
  await page.setViewportSize({ width: 640, height: 400 });
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
  await visit('contacts');
  const lastRow = page.getByRole('list', { name: 'Contacts' }).getByRole('button').last();
  await lastRow.evaluate((element) => element.scrollIntoView({ block: 'end' }));
  await page.getByRole('link', { name: 'Beratung' }).press('Enter');
  const focused = page.locator('[data-channel-header] :focus');
  await focused.waitFor();
  // Looks up what is drawn at the middle of the focused element. Outside the window that is null,
  // and under something else it is a foreign element; contains gives false for both.
  const isInSight = await focused.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isInSight).toBe(true);
});

test('in a low window a control that has the focus shows its beginning, also beside a slide-over', async () => {
  await page.setViewportSize({ width: 640, height: 400 });
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
  await visit('channels/own-w101/inbox');
  await button(/^Spencer Kitchens/).click();
  await page.locator('[data-thread-event]').getByRole('button', { name: 'Invoice' }).first().click();
  await page.locator('[data-slide-over=open]').focus();
  // Goes back eight controls from the slide-over, so that controls of the page beside it get their
  // turn too.
  for (let index = 0; index < 8; index++) {
    await page.keyboard.press('Shift+Tab');
    const showsBeginning = () =>
      page.locator(':focus').evaluate((element) => {
        const { x, y } = element.getBoundingClientRect();
        // Tests a point 8 pixels inside the top left corner. A control that starts at x = -20 is
        // probed at -12, outside the window, and fails although its end may be visible.
        return element.contains(document.elementFromPoint(x + 8, y + 8));
      });
    await expect.poll(showsBeginning, { message: await page.locator(':focus').innerHTML() }).toBe(true);
  }
  await page.keyboard.press('Escape');
});

test('a page that has moved aside for a control beside a slide-over comes back', async () => {
  await page.setViewportSize({ width: 1280, height: 800 });
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
  await visit('contacts');
  await page.getByRole('list', { name: 'Contacts' }).getByRole('button').first().click();
  const inSlideOver = page.locator('[data-slide-over=open]').getByRole('button', { name: 'Dial' }).first();
  await inSlideOver.waitFor();
  // The heading's left edge stands for the place of the whole page: it shrinks when the page moves
  // aside.
  const getPlace = async () => (await page.getByRole('heading', { name: 'Contacts' }).boundingBox())!.x;
  const place = await getPlace();
  // Pressing a key on the search field focuses it first, so each poll starts from the same control
  // and repeating it does not wander further back.
  const showCreateButton = async () => {
    await page.getByRole('textbox', { name: 'Search contact' }).press('Shift+Tab');
    return getPlace();
  };
  // Not before the slide-over lies there.
  await expect.poll(showCreateButton).toBeLessThan(place);
  // With the focus back in the slide-over nothing needs the room any more, so the page must return
  // to exactly the place it had before.
  await inSlideOver.focus();
  await expect.poll(getPlace).toBe(place);
  await page.keyboard.press('Escape');
});

test.each(['Audio', 'Shortcuts'])('the settings for %s', async (name) => {
  await visit(`contacts/dialogs/settings/${name.toLowerCase()}`);
  const dialog = page.locator('#settings-dialog');
  await dialog.getByRole('heading', { level: 2, name }).first().waitFor();
  await expectAccessible();
  await dialog.getByRole('button', { name: 'Close', exact: true }).click();
  await dialog.waitFor({ state: 'detached' });
});

// Takes a call and does not hang up, so a test placed after this one would start with the call
// still running.
test('a running call with its log, and the omnibar for a transfer', async () => {
  await agent.openLog(await agent.takeCall());
  await expectAccessible();
  await agent.card.getByRole('button', { name: 'Transfer', exact: true }).click();
  await page.getByRole('option', { name: /Mats Olsen/ }).waitFor();
  await expectAccessible();
});
