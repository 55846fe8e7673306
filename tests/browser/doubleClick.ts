import type { Locator } from 'playwright-core';

/** As quick as a hand, though the page may first have to show what the first click does. */
export async function doubleClick(control: Locator, seeFirstClick?: () => Promise<unknown>): Promise<void> {
  await control.hover();
  const { x, y, width, height } = (await control.boundingBox())!;
  const place = { x: x + width / 2, y: y + height / 2, button: 'left' } as const;
  const page = control.page();
  const devTools = await page.context().newCDPSession(page);
  const startedAt = Date.now() / 1000;
  for (const clickCount of [1, 2]) {
    for (const type of ['mousePressed', 'mouseReleased'] as const) {
      const timestamp = startedAt + clickCount / 10;
      await devTools.send('Input.dispatchMouseEvent', { ...place, type, clickCount, timestamp });
    }
    if (clickCount === 1) await seeFirstClick?.();
  }
  await devTools.detach();
}
