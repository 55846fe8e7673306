/*
 * Checks what opens above the main page: the problem report, the changelog, menus and dialogs, and
 * what a double-click hits when they appear or go. Each test starts an app of its own through
 * `start`, which leaves it in `app` for `afterEach` to close. The tests work the page by its
 * accessible names and, for the report, then look at what the service has received.
 */
import type { Locator } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { doubleClick } from './doubleClick';
import { type AppOptions, openAvatarMenu, type RunningApp, startApp } from './harness';

let app: RunningApp;
/**
 * `app` is set before the wait for the title bar, so the app is closed even when that wait fails.
 */
const start = async (options?: AppOptions) => {
  app = await startApp(options);
  await app.page.locator('#titlebar').waitFor();
  return app;
};
afterEach(() => app.close());

/**
 * The buffer repeats the name until `size` bytes are full: "one" with 8 bytes becomes "oneoneon".
 * So each file can be told by its content after the upload, though it is no real image.
 */
const png = (name: string, size = 8) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.alloc(size, name),
});

test('a problem report reaches the service with its own screenshots and the log', async () => {
  const { page, service } = await start();
  await page.goto(`${service.url}/#/main/dialogs/feedback`);
  const dialog = page.getByRole('dialog', { name: 'Report a problem' });
  const files = dialog.locator('input[type=file]');
  await files.setInputFiles([png('one'), png('two'), png('three')]);
  // Three files and two more would make five, over the limit of four. The second batch is turned
  // away as a whole: only the first three are in the report below.
  await files.setInputFiles([png('four'), png('five')]);
  await dialog.getByText('Please select max. 4 files').waitFor();

  const text = dialog.getByRole('textbox', { name: 'Problem description' });
  await text.fill('Too short');
  await dialog.getByRole('button', { name: 'Submit' }).click();
  await dialog.getByText('Please enter at least 10 characters').waitFor();
  await text.fill('The ringtone stops after two rings.');
  // Refuses this request until the returned function is called, so the first submission fails and
  // the later one gets through.
  const accept = service.requests.refuse('POST /gateway/feedback');
  await dialog.getByRole('button', { name: 'Submit' }).click();
  await page.getByText('Could not send feedback').waitFor();
  accept();
  // Nothing has to be written again.
  await page.goto(`${service.url}/#/main/dialogs/feedback`);
  await dialog.getByRole('button', { name: 'Submit' }).click();
  await page.getByText('Thank you for your feedback!').waitFor();

  const [report] = service.gateway.feedback as { subject: string; imageUrls: string[]; logfileUrl: string }[];
  // The subject is the first 20 characters of the description, followed by three dots.
  expect(report).toMatchObject({ subject: 'The ringtone stops a...', platform: 'Web', isZelPBX: true });
  const pictures = await Promise.all(report!.imageUrls.map(async (url) => (await fetch(url)).text()));
  expect(pictures).toEqual(['oneoneon', 'twotwotw', 'threethr']);
  expect(await (await fetch(report!.logfileUrl)).text()).toContain('"tag"');
});

test.each(['Control+Alt+KeyK', 'Control+Alt+Comma', 'Control+Alt+Digit2'])(
  'a half-written problem report is still there after %s',
  async (shortcut) => {
    const { page } = await start();
    const open = async () => {
      await openAvatarMenu(page);
      await page.getByRole('button', { name: 'Report a problem' }).click();
    };
    const text = page.getByRole('textbox', { name: 'Problem description' });
    await open();
    await text.fill('The ringtone stops');
    // The shortcut is pressed on a checkbox, so the focus has already left the text field.
    await page.getByRole('checkbox', { name: 'Attach log files' }).press(shortcut);
    // The form has to be gone for a moment, or the last check would prove nothing. Escape then
    // closes whatever dialog the shortcut has opened.
    await text.waitFor({ state: 'detached' });
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await open();
    await expect.poll(() => text.inputValue()).toBe('The ringtone stops');
  },
);

test('the changelog shows what is new until it has been read', async () => {
  const { page } = await start({ language: 'DE' });
  const button = page.getByTitle('Changelog anzeigen');
  const dot = button.locator('span');
  await dot.waitFor();
  await button.click();
  const panel = page.getByRole('dialog', { name: 'Aktuelle Verbesserungen' });
  await panel.getByText('Zusammenfassungen kommen schneller').waitFor();
  await panel.getByText('Favoriten').waitFor();

  // The wait begins before the reload, or the response could arrive unnoticed.
  const loaded = page.waitForResponse(/changelog-2_0/);
  await page.reload();
  await (await loaded).finished();
  // A missing dot means something only after the page has had time to draw it. So the check waits
  // for the whole changelog and then for an idle moment.
  await page.evaluate('new Promise((resolve) => requestIdleCallback(resolve))');
  expect(await dot.count()).toBe(0);
});

test.each(['Lena Brandt, account menu', 'Select speaker'])(
  'a dialog that a shortcut opens is not covered by the open menu of "%s"',
  async (name) => {
    const { page } = await start();
    const opener = page.getByRole('button', { name });
    await opener.press('Enter');
    await page.locator('[aria-expanded="true"]').waitFor();
    await page.keyboard.press('Control+Alt+Comma');
    await page.getByRole('dialog', { name: 'Settings' }).waitFor();
    // The menu has to close as well, not just lie behind the dialog.
    await expect.poll(() => page.locator('[aria-expanded="true"]').count()).toBe(0);
    await page.keyboard.press('Escape');
    // With the dialog closed, the focus is back on the button that opened the menu.
    await expect.poll(() => opener.evaluate((button) => button === document.activeElement)).toBe(true);
  },
);

test('a double-click presses nothing that has taken the place of the first button', async () => {
  const { page, service } = await start();
  async function doubleClickAway(control: Locator) {
    // A handle sticks to this very element, whereas a locator would search again and might find
    // its successor. The wait it is used for ends when the element is hidden or has left the page.
    const pressed = (await control.elementHandle())!;
    await doubleClick(control, () => pressed.waitForElementState('hidden'));
  }
  await page.goto(`${service.url}/#/main/channels/werkstatt/inbox`);
  await page.locator('[aria-label="Inbox list"][aria-busy=false]').waitFor({ state: 'attached' });
  // "Start call" moves there, and would open above the list.
  await doubleClickAway(page.getByRole('button', { name: 'Toggle Sidebar' }));
  await page
    .getByRole('region', { name: 'Inbox list' })
    .getByText('Suppressed')
    .first()
    .click({ button: 'right' });
  // Below the menu lies the row, which would close the form again.
  await doubleClickAway(page.getByRole('menuitem', { name: 'Create new contact' }));
  // This is the actual check: the field can be filled only if the second click has left the form
  // open.
  await page.getByRole('textbox', { name: 'First Name' }).fill('Ada');
});
