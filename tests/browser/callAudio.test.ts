/*
 * Runs the app's audio code in a real browser, on a page of its own that the service delivers, and
 * judges it by measured numbers. That page exposes `window.callAudio`, so a test calls into it and
 * compares the plain results here. All tests share the one page, which is loaded once.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Service, startService } from '@/service';
import { launchBrowser } from './chromium';
import { openProfile } from './harness';
import { servePage } from './servePage';

let service: Service;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  service = await startService({
    port: 0,
    frontEnd: await servePage(new URL('callAudio/page.ts', import.meta.url)),
  });
  browser = await launchBrowser();
  page = await (await openProfile(browser, { permissions: ['microphone'] })).newPage();
  // Functions handed to `evaluate` reach the page as source text and may call a `__name` helper
  // that exists only on this side, so the page gets one that hands back its argument.
  await page.addInitScript('globalThis.__name = (value) => value');
  await page.goto(service.url);
  await page.waitForFunction(() => window.callAudio);
});

afterAll(async () => {
  await browser?.close();
  await service?.close();
});

test('a call rings on the chosen outputs, follows a change and leaves nothing playing', async () => {
  const devices = await page.evaluate(() => window.callAudio.listAudioDevices());
  const outputs = devices.filter(({ type, default: isDefault }) => type === 'output' && !isDefault);
  expect(devices.some(({ type }) => type === 'input')).toBe(true);
  expect(outputs.length).toBeGreaterThan(1);
  const [first, second] = outputs.map(({ id }) => id) as [string, string];
  const playing = await page.evaluate(
    async ([output, additional]) => {
      const { createSounds, elements } = window.callAudio;
      const getRinging = () =>
        elements
          .filter(({ paused, src }) => !paused && src.includes('ringtones'))
          .map(({ sinkId }) => sinkId);
      const sounds = createSounds(output, additional);
      await sounds.playRingtone();
      // Polls inside the page for at most 20 seconds; after that the short list is returned, and
      // the comparison below fails.
      for (const end = Date.now() + 20_000; getRinging().length < 2 && Date.now() < end; ) {
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
      const ringing = getRinging();
      await sounds.changeOutputDevice(additional);
      const afterChange = getRinging();
      await sounds.playBusyTone();
      sounds.shutdown();
      const atTheEnd = elements.filter(({ paused }) => !paused).map(({ src }) => src.split('/').at(-1));
      return { ringing, afterChange, atTheEnd };
    },
    [first, second] as const,
  );
  expect(playing.ringing.sort()).toEqual([first, second].sort());
  // Two elements ring, both on the second device: the main output has moved there, and the
  // additional one was there already.
  expect(playing.afterChange).toEqual([second, second]);
  // By then both ringtones have stopped, and the busy tone is the only thing that still plays.
  expect(playing.atTheEnd).toEqual(['busytone-new.mp3']);
});

test('every ringtone can be heard', async () => {
  const ringtones = await page.evaluate(() => window.callAudio.measureRingtones());
  expect(ringtones).toHaveLength(8);
  for (const { level, duration } of ringtones) {
    expect(level).toBeGreaterThan(0.05);
    expect(duration).toBeGreaterThan(2);
  }
});

test('a noisy microphone is cleaned, also after it was changed', async () => {
  const { before, after, swapped } = await page.evaluate(() => window.callAudio.cleanNoisyVoice());
  // Speech may lose up to 30 percent of its loudest level, while the pauses, which hold only hiss,
  // have to fall below a fifth.
  expect(after.loudest).toBeGreaterThan(0.7 * before.loudest);
  expect(after.quietest).toBeLessThan(0.2 * before.quietest);
  expect(swapped.loudest).toBeGreaterThan(0.7 * before.loudest);
});
