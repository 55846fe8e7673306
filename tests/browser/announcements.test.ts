/*
 * Starts the app with unseen news and checks when its introduction comes back: after a reload as
 * long as a feature isn't marked as read in `localStorage`, and on request from the changelog.
 */
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './harness';

let app: RunningApp;
afterEach(() => app.close());

test('new features are shown after the start until they have been seen, and again on request', async () => {
  app = await startApp({ hasNews: true });
  const { page } = app;
  const dialog = page.getByRole('dialog', { name: 'Introduction' });
  const press = (name: string) => dialog.getByRole('button', { name }).click();
  // Each read feature leaves one key. Show later leaves none, Next marks the feature just shown,
  // and Done marks the last, which makes two.
  const readMarks = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('FA_')));

  await dialog.getByRole('heading', { name: 'Favorites' }).waitFor();
  // A picture that couldn't be loaded has a natural width of 0.
  const isPictureLoaded = () =>
    dialog.locator('img').evaluate((image) => (image as HTMLImageElement).naturalWidth > 0);
  await expect.poll(isPictureLoaded).toBe(true);
  await press('Show later');
  await dialog.waitFor({ state: 'detached' });
  expect(await readMarks()).toEqual([]);

  await page.reload();
  await press('Next');
  await dialog.getByRole('heading', { name: 'Talk before you transfer' }).waitFor();
  expect(await readMarks()).toEqual(['FA_showing-favorites']);
  await press('Done');
  await dialog.waitFor({ state: 'detached' });
  expect(await readMarks()).toHaveLength(2);

  await page.getByTitle('Show changelog').click();
  await page.getByRole('button', { name: 'Show new features' }).click();
  await dialog.getByRole('heading', { name: 'Favorites' }).waitFor();
});
