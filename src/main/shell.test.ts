/*
 * Checks the parts of the shell that can go wrong without a visible error: damaged preferences,
 * locales, accelerators, log rotation, simultaneous starts and the retry after a lost front end.
 * Files and sockets are real and lie in one temporary folder, which the tests share and which is
 * removed at the end. Only the last test replaces its surroundings, with fake timers, a stubbed
 * fetch and a bare event emitter as the window.
 */
import { EventEmitter } from 'node:events';
import { mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import type { Host, HostWindow } from './host/host';
import { parseAccelerator } from './host/parseAccelerator';
import { LogHandler } from './LogHandler';
import { createPreferencesStore, getDefaultLanguage } from './preferencesStore';
import { claimInstance } from './utils/singleInstance';
import { MainWindow } from './window/MainWindow';

const folder = mkdtempSync(join(tmpdir(), 'parlona-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('a damaged preference costs only itself, and the device id stays', () => {
  const file = join(folder, 'preferences.json');
  writeFileSync(file, JSON.stringify({ theme: 'pink', hasPopoutCallWindow: true }));
  const first = createPreferencesStore(file).get();
  expect(first).toMatchObject({ theme: 'system', hasPopoutCallWindow: true });
  // The first store wrote its new device id on creation; otherwise the second would draw another
  // and differ.
  expect(createPreferencesStore(file).get()).toEqual(first);
  // One that nobody has chosen follows the system's, as the page does.
  expect(first.language).toBeUndefined();
});

// The parts are tried from left to right: EN fits at once, TR doesn't but DE does, and with FR
// twice the fallback EN remains.
test.each([
  ['en-DE', 'EN'],
  ['tr-DE', 'DE'],
  ['fr-FR', 'EN'],
])('the locale %s starts in %s', (locale, language) => expect(getDefaultLanguage(locale)).toBe(language));

// Modifiers add up: Control alone gives 4 and Alt 8, so Shift adds 1 and Command 64. Modifiers
// without a key, or an unknown name, give undefined.
test.each([
  ['Control+Shift+KeyA', { modifiers: 5, keyCode: 38 }],
  ['Command+Alt+F12', { modifiers: 72, keyCode: 96 }],
  ['Control+Slash', { modifiers: 4, keyCode: 61 }],
  ['Alt+NumpadAdd', { modifiers: 8, keyCode: 86 }],
  ['Control+BracketRight', { modifiers: 4, keyCode: 35 }],
  ['Control+Shift', undefined],
  ['Hyper+KeyA', undefined],
])('the accelerator %s', (text, keys) => expect(parseAccelerator(text)).toEqual(keys));

test('the log is rotated, and both files are exported in order, without the lines of another user', () => {
  const log = new LogHandler();
  log.open(folder, {});
  const line = { timestamp: '', level: 'info', process: 'renderer', tag: 'app' } as const;
  log.log('shell', 'info', ['first']);
  // Six records of 1 MiB each are more than the current file may hold by the check below, so a
  // rotation must have happened.
  for (let count = 0; count < 6; count++) log.write({ ...line, msg: 'x'.repeat(2 ** 20) });
  // By its time stamp, the first would be the later one: the clock was ahead.
  for (const userId of ['zoe', 'ben']) {
    log.write({ ...line, timestamp: userId, msg: userId, app: { sessionStartId: userId, userId } });
  }
  log.log('shell', 'info', ['last']);

  expect(statSync(join(folder, 'records.jsonl')).size).toBeLessThan(3 * 2 ** 20);
  expect(log.readShellRecords().map(({ msg }) => msg)).toEqual(['first', 'last']);
  const exported = Buffer.from(unzipSync(log.createZip())['records.jsonl']!).toString();
  // The pattern takes messages of up to five characters, which leaves out the long filler. Finding
  // "first" shows that the rotated file is exported too.
  expect(exported.match(/"msg":"\w{1,5}"/g)).toEqual(['"msg":"first"', '"msg":"ben"', '"msg":"last"']);
  // Nine records, namely first, six fillers, ben and last, and the empty piece after a closing
  // line break.
  expect(exported.split('\n')).toHaveLength(10);
});

test.runIf(process.platform === 'linux')(
  'of starts at the same moment one stays, and hears the others',
  async () => {
    // A file in the socket's place must not block the start; the holder of the lock removes it
    // before listening.
    writeFileSync(join(folder, 'parlona.sock'), 'left behind by a killed program');
    const heard: string[] = [];
    const links = ['tel:1', 'tel:2', 'tel:3'];
    const isFirst = await Promise.all(
      links.map((link) => claimInstance(folder, link, (text) => heard.push(text))),
    );
    expect(isFirst.filter(Boolean)).toHaveLength(1);
    // A hand-over counts as done once the sender has finished writing, so the receiver may hear of
    // it a little later, and in any order.
    await vi.waitFor(() => expect(heard.sort()).toEqual(links.filter((_, index) => !isFirst[index])));
  },
);

test('a lost front end is loaded once, however long its first answer takes', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => ({ ok: true }));
  const app = 'https://app.example.com/';
  const loaded: string[] = [];
  const window = Object.assign(new EventEmitter(), {
    address: app,
    // The front end's load never settles, and the address stays that of the offline page, as on a
    // very slow network.
    async load(address: string) {
      loaded.push(address);
      if (address === app) await new Promise(() => {});
      window.address = address;
    },
    reload: () => window.load(app),
  });
  new MainWindow({} as Host, window as unknown as HostWindow, app);
  window.emit('load-failed');
  // Time for twenty probes at 3 seconds each. The first starts the load, and the others must leave
  // it alone.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(loaded).toEqual([expect.stringContaining('page=offline'), app]);
});
