import { execFile, spawn } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { readJsonObject } from '../utils/readJsonObject';
import { DevToolsPipe } from './DevToolsPipe';
import { type HostOptions, StartError } from './host';

const CLOSE_LIMIT_MS = 5000;
const [ALLOW, BLOCK, ASK] = [1, 2, 3];
const DENIED_PERMISSIONS = ['microphone', 'camera', 'notifications', 'geolocation', 'midi', 'clipboard-read'];
const LOCAL_NETWORK_PERMISSIONS = ['local-network-access', 'local-network', 'loopback-network'];

const FLAGS = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-extensions',
  '--disable-sync',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-features=Translate,BackForwardCache,WebUIOmniboxPopup,WebUIOmniboxAimPopup',
  // The browser's error page would reload itself after a second, and so abort the load of the offline page.
  '--disable-auto-reload',
  // A hidden window has to stay registered, and to ring without ever having been clicked.
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  // The local PBX sends its audio from the loopback address.
  '--allow-loopback-in-peer-connection',
];

export type Chromium = Awaited<ReturnType<typeof startChromium>>;

/** The installed Chromium with a profile of its own and, so far, no window. */
export async function startChromium(program: string, options: HostOptions) {
  const profile = join(options.dataFolder, 'profile');
  const origins = options.appPages.map((page) => new URL(page).origin);
  writeProfileSettings(profile, origins);
  const flags = [
    ...FLAGS,
    `--user-data-dir=${profile}`,
    `--class=${options.productName}`,
    `--ozone-platform=${process.env.WAYLAND_DISPLAY ? 'wayland' : 'x11'}`,
    `--accept-lang=${options.locale},${options.locale.split('-')[0]}`,
    `--user-agent=${await describeBrowser(program)} ${options.userAgentSuffix}`,
    // Chromium doesn't start as root with its sandbox.
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ];
  // In a process group of its own, so that Ctrl+C reaches the shell alone and the profile is closed in order.
  const child = spawn(program, ['--remote-debugging-pipe', '--no-startup-window', ...flags], {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    detached: true,
  });
  let complaints = '';
  child.stderr?.on('data', (chunk) => {
    complaints = (complaints + chunk).slice(-4000);
  });
  const ended = new Promise<void>((resolve) => child.once('exit', resolve).once('error', () => resolve()));
  const pipe = new DevToolsPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
  const { browser } = pipe;

  try {
    await browser.send('Browser.getVersion');
  } catch {
    await ended;
    throw new StartError(
      /display|wayland/i.test(complaints)
        ? "The desktop app can't reach the display."
        : `Chromium didn't start. ${complaints.trim().split('\n').at(-1)}`,
    );
  }
  for (const name of DENIED_PERMISSIONS) {
    await browser.send('Browser.setPermission', { permission: { name }, setting: 'denied' });
  }
  for (const origin of origins) {
    await browser.send('Browser.setPermission', {
      origin,
      permission: { name: 'microphone' },
      setting: 'granted',
    });
  }
  // The popout shows portraits of a front end that may run on this machine. Older browsers know no such permission.
  for (const name of LOCAL_NETWORK_PERMISSIONS) {
    const origin = new URL(options.localPages.address).origin;
    await browser
      .send('Browser.setPermission', { origin, permission: { name }, setting: 'granted' })
      .catch(() => {});
  }

  return {
    pipe,
    ended,
    /** Only a start with `--app` gives a window without tabs. It hands over to the running browser and ends. */
    openAppWindow: (address: string) => promisify(execFile)(program, [...flags, `--app=${address}`]),
    async close() {
      browser.send('Browser.close').catch(() => {});
      const isLate = await Promise.race([ended, wait(CLOSE_LIMIT_MS, true, { ref: false })]);
      if (isLate === true) process.kill(-child.pid!, 'SIGKILL');
      await ended;
    },
  };
}

async function describeBrowser(program: string): Promise<string> {
  const { stdout } = await promisify(execFile)(program, ['--version']).catch(() => ({ stdout: '' }));
  const major = stdout.match(/(\d+)\.\d+\.\d+/)?.[1];
  if (!major) throw new StartError(`${program} doesn't answer like a Chromium.`);
  return `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${major}.0.0.0 Safari/537.36`;
}

/** What no switch and no command can set. The rest of the file, such as paired headsets and the zoom, stays. */
function writeProfileSettings(profile: string, origins: string[]) {
  const file = join(profile, 'Default', 'Preferences');
  const settings = readJsonObject(file);
  const values = {
    credentials_enable_service: false,
    'download.prompt_for_download': true,
    'translate.enabled': false,
    'profile.exit_type': 'Normal',
    'profile.default_content_setting_values': {
      automatic_downloads: ALLOW,
      hid_guard: BLOCK,
      usb_guard: BLOCK,
      serial_guard: BLOCK,
      bluetooth_guard: BLOCK,
    },
    'profile.content_settings.exceptions.hid_guard': Object.fromEntries(
      origins.map((origin) => [`${origin},*`, { setting: ASK }]),
    ),
  };
  for (const [path, value] of Object.entries(values)) {
    const names = path.split('.');
    let parent = settings;
    for (const name of names.slice(0, -1)) {
      parent[name] ??= {};
      parent = parent[name] as typeof settings;
    }
    parent[names.at(-1)!] = value;
  }
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  writeFileSync(file, JSON.stringify(settings));
}
