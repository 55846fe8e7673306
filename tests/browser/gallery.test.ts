/*
 * Builds the gallery page into a temporary directory, serves it from there and checks its controls
 * in a real browser. The build, the server and the browser are made once and shared by the tests,
 * while openGallery gives each test a context and page of its own with the wanted theme. The
 * checks cover accessibility in both themes, keyboard use of a menu, and whether icons keep to
 * their boxes.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import axe, { type AxeResults } from 'axe-core';
import type { Browser, Page } from 'playwright-core';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBrowser } from './chromium';
import { openProfile } from './harness';

let outDir: string;
let server: PreviewServer;
let browser: Browser;

// The gallery isn't part of the shipped build, so it gets one of its own.
beforeAll(async () => {
  outDir = await mkdtemp(join(tmpdir(), 'gallery-'));
  await build({
    build: { outDir, minify: false, rolldownOptions: { input: 'gallery.html' } },
    logLevel: 'error',
  });
  // Port 0 takes whichever port is free, so openGallery has to ask the server for its address.
  server = await preview({ build: { outDir }, preview: { port: 0, host: '127.0.0.1' }, logLevel: 'error' });
  browser = await launchBrowser();
});
afterAll(async () => {
  // If the setup fails halfway, browser or server may still be unset, and the directory has to be
  // removed all the same.
  await browser?.close();
  await server?.close();
  await rm(outDir, { recursive: true, force: true });
});

async function openGallery(theme: 'light' | 'dark'): Promise<Page> {
  const context = await openProfile(browser, {
    viewport: { width: 1440, height: 900 },
    reducedMotion: 'reduce',
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  // Runs before the page's own scripts, so the theme is already stored when they first read it.
  await context.addInitScript((chosen) => localStorage.setItem('theme', chosen), theme);
  const page = await context.newPage();
  await page.goto(`${server.resolvedUrls!.local[0]}gallery.html`);
  await page.getByRole('heading', { name: 'Buttons', exact: true }).waitFor();
  return page;
}

test.each(['light', 'dark'] as const)('the controls are accessible in the %s theme', async (theme) => {
  const page = await openGallery(theme);
  // Defines the global axe in the page, which the next call needs.
  await page.evaluate(axe.source);
  const { violations } = (await page.evaluate(`axe.run(
    // The avatars of absent colleagues are dimmed; their names stand beside them.
    { exclude: '[class*="_away_"]' },
    { rules: { 'label-content-name-mismatch': { enabled: true } } },
  )`)) as AxeResults;
  // Violations of lesser impact don't fail the test.
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  // Turned into one string per element, so that a failure prints the rule together with the HTML
  // that breaks it.
  expect(serious.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))).toEqual([]);
});

test('a menu works by keyboard, confirms a copy by a blink and gives the focus back', async () => {
  const page = await openGallery('light');
  const trigger = page.getByRole('button', { name: 'Context menu', exact: true }).first();
  await trigger.focus();
  await page.keyboard.press('Enter');
  await page.getByRole('menuitem', { name: 'Copy phone number' }).waitFor();
  // Focus may move only after the menu has appeared, and Enter would otherwise go to another
  // element.
  await expect.poll(() => page.evaluate('document.activeElement.textContent')).toBe('Copy phone number');
  await page.keyboard.press('Enter');
  await page.getByRole('menu').waitFor({ state: 'detached' });
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('0221 4710284');
  expect(await trigger.evaluate((element) => element === document.activeElement)).toBe(true);
});

test('every icon and illustration is drawn inside its own box', async () => {
  const page = await openGallery('light');
  // Without a minimum, a page whose icons haven't been drawn yet would pass with an empty list.
  await expect.poll(() => page.locator('use').count()).toBeGreaterThan(142);
  const faulty = await page.evaluate(() =>
    Array.from(document.querySelectorAll('use')).flatMap((use) => {
      const id = use.getAttribute('href')!.slice(1);
      const symbol = document.getElementById(id) as SVGSymbolElement | null;
      const grid = symbol?.viewBox.baseVal.width ?? 0;
      // A symbol isn't rendered where it is defined, so it has no box to measure. Its content is
      // drawn in a temporary svg for that.
      const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
      svg.innerHTML = symbol?.innerHTML ?? '';
      document.body.append(svg);
      const { x, y, width, height } = svg.getBBox();
      svg.remove();
      // With a grid of 24, a drawing may reach from just above -0.1 to just below 24.1. An id
      // without a symbol yields a grid and box of 0 and is reported too.
      const fits = Math.min(x, y) > -0.1 && Math.max(x + width, y + height) < grid + 0.1;
      return width && height && fits ? [] : [id];
    }),
  );
  expect(faulty).toEqual([]);
});
