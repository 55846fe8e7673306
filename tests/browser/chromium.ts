import { spawnSync } from 'node:child_process';
import { type Browser, chromium } from 'playwright-core';
import { findChromium } from '@/main/host/findChromium';
import { findProgram } from '@/main/utils/findProgram';

/** Only where that needs no questions. The caller sees what is still missing afterwards. */
function install(packages: string[]) {
  const aptGet = findProgram('apt-get');
  if (process.getuid?.() !== 0 || !aptGet) return;
  console.log(`Installing ${packages.join(', ')} …`);
  const options = { stdio: 'ignore', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } } as const;
  // A machine that has just started may still be updating itself.
  const patience = ['-o', 'DPkg::Lock::Timeout=120'];
  spawnSync(aptGet, ['update', '-qq'], options);
  spawnSync(aptGet, ['install', '-y', '-qq', ...patience, ...packages], options);
}

/** Installs it, or says in one sentence what to do. */
export function ensureChromium(): string {
  if (!findChromium()) install(['chromium', 'fonts-noto-color-emoji']);
  const installed = findChromium();
  if (!installed)
    throw new Error('The browser tests need Chromium on the PATH, e.g. by "apt install chromium".');
  return installed;
}

/** A test's page is closed before what makes a browser quicker later on would pay off; benchmarks run what users run. */
const IS_SHORT_LIVED = !!process.env.VITEST;

const FLAGS = [
  '--no-sandbox',
  // Takes the place of Playwright's own list. The first two are pages behind the address bar, which keep a core busy.
  `--disable-features=${[
    'WebUIOmniboxPopup',
    'WebUIOmniboxAimPopup',
    'AimEnabled',
    // A process of its own takes seconds to start on a busy machine, and the first call waits for it.
    'AudioServiceOutOfProcess',
    'AvoidUnnecessaryBeforeUnloadCheckSync',
    'AvoidCorsURLLoaderRestartOnRedirect',
    'DestroyProfileOnBrowserClose',
    'HttpsFirstBalancedModeAutoEnable',
    'HttpsUpgrades',
    'MediaRouter',
    'NetworkTimeServiceQuerying',
    'OptimizationHints',
    'PaintHolding',
    'PreconnectToSearch',
    'Translate',
    ...(IS_SHORT_LIVED ? ['SpareRendererForSitePerProcess'] : []),
  ]}`,
  '--use-fake-ui-for-media-stream',
  '--use-fake-device-for-media-stream',
  // Without it a machine that has no network at all gathers no ICE candidates.
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
  ...(IS_SHORT_LIVED ? ['--js-flags=--no-maglev --no-turbofan'] : []),
];

/** With a microphone that beeps. Further flags come last and win. */
export const launchBrowser = (flags: string[] = []): Promise<Browser> =>
  chromium.launch({ executablePath: ensureChromium(), args: [...FLAGS, ...flags] });

/** The programs of a small desktop, each with its Debian package. */
const DESKTOP_PROGRAMS = {
  Xvfb: 'xvfb',
  openbox: 'openbox',
  xdotool: 'xdotool',
  xprop: 'x11-utils',
  dunst: 'dunst',
  'dbus-daemon': 'dbus',
  'dbus-send': 'dbus',
  pgrep: 'procps',
  'xdg-open': 'xdg-utils',
};

export const listMissingDesktopPackages = () => [
  ...new Set(
    Object.entries(DESKTOP_PROGRAMS).flatMap(([program, name]) => (findProgram(program) ? [] : [name])),
  ),
];

export function ensureDesktop(): void {
  if (listMissingDesktopPackages().length > 0) install(listMissingDesktopPackages());
  const missing = listMissingDesktopPackages().join(', ');
  if (missing) console.warn(`The desktop shell's tests are skipped: they need Linux with ${missing}.`);
}
