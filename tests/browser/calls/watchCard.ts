import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/**
 * For what the call card shows only for a moment, such as how a call ended: a slow machine would miss it between
 * two looks. Gives the function that waits until a text has been shown since the last one that it found.
 */
export async function watchCard(page: Page): Promise<(text: string) => Promise<void>> {
  const shown = await page.evaluateHandle(() => {
    const texts: string[] = [];
    new MutationObserver(() => {
      const text = document.querySelector('#content')?.textContent ?? '';
      if (text !== texts.at(-1)) texts.push(text);
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
    return texts;
  });
  return async (text) => {
    await expect.poll(() => shown.evaluate((texts) => texts.join('\n'))).toContain(text);
    await shown.evaluate((texts, found) => {
      texts.splice(0, texts.findIndex((each) => each.includes(found)) + 1);
    }, text);
  };
}
