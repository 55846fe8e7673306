import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import dbus from 'dbus-native';
import { chromium } from 'playwright-core';
import { ensureChromium } from '../chromium';

export type Desktop = Awaited<ReturnType<typeof startDesktop>>;
export type ShellPages = Awaited<ReturnType<Desktop['connect']>>;

/** For what may include a cold start of shell, browser and app. */
export const START_LIMIT_MS = 60_000;

async function until<Value>(read: () => Value | Promise<Value>): Promise<NonNullable<Value>> {
  for (let tries = 0; tries < START_LIMIT_MS / 100; tries++) {
    const value = await read();
    if (value) return value;
    await wait(100);
  }
  throw new Error(`In vain: ${read}`);
}

/** A user's Linux desktop: X server, window manager, session bus and notification daemon, in a home of its own. */
export async function startDesktop() {
  const home = mkdtempSync(join(tmpdir(), 'parlona-desktop-'));
  const write = (name: string, text: string) => {
    const file = join(home, name);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, text, { mode: 0o700 });
    return file;
  };
  const read = (name: string) => (existsSync(join(home, name)) ? readFileSync(join(home, name), 'utf8') : '');
  const script = (name: string, line: string) => write(name, `#!/bin/sh\n${line}\n`);

  // The user's web browser only notes what it is asked to open.
  const browser = script('browser', `echo "$1" >> ${home}/opened`);
  write(
    '.local/share/applications/browser.desktop',
    `[Desktop Entry]\nType=Application\nExec=${browser} %u\n`,
  );
  const defaults = ['http', 'https'].map((scheme) => `x-scheme-handler/${scheme}=browser.desktop\n`);
  write('.config/mimeapps.list', `[Default Applications]\n${defaults.join('')}`);
  // A notification stays until it is taken away, however late a test looks.
  const chooser = script('choose', `grep -m1 -f ${home}/button`);
  write('.config/dunst/dunstrc', `[global]\ndmenu = ${chooser}\n[urgency_normal]\ntimeout = 0\n`);

  const env: NodeJS.ProcessEnv = {
    PATH: process.env.PATH,
    HOME: home,
    LANG: 'en_GB.UTF-8',
    // The shell opens no debugging port, so the tests' own browser does.
    PARLONA_BROWSER: script(
      'chromium',
      `exec ${ensureChromium()} --remote-debugging-port=0 --use-fake-device-for-media-stream "$@"`,
    ),
  };
  const children: ChildProcess[] = [];
  const start = (program: string, args: string[] = [], ownEnv: NodeJS.ProcessEnv = {}) => {
    const child = spawn(program, args, { env: { ...env, ...ownEnv }, stdio: ['ignore', 'pipe', 'ignore'] });
    children.unshift(child);
    return child;
  };
  const firstLine = async (child: ChildProcess) => String(await once(child.stdout!, 'data')).trim();
  const run = async (program: string, ...args: string[]) =>
    (await promisify(execFile)(program, args, { env }).catch(() => ({ stdout: '' }))).stdout.trim();

  env.DISPLAY = `:${await firstLine(start('Xvfb', ['-displayfd', '1', '-noreset', '-screen', '0', '1600x1000x24']))}`;
  const busAddress = await firstLine(start('dbus-daemon', ['--session', '--print-address']));
  env.DBUS_SESSION_BUS_ADDRESS = busAddress;
  env.DBUS_SYSTEM_BUS_ADDRESS = busAddress;
  start('openbox');
  start('dunst');
  await until(async () => (await run('xprop', '-root', '_NET_SUPPORTED')).includes('='));
  // Asked for notifications before that, the bus would start whichever daemon the machine has.
  const listNames = ['--print-reply', '--dest=org.freedesktop.DBus', '/', 'org.freedesktop.DBus.ListNames'];
  await until(async () => (await run('dbus-send', ...listNames)).includes('org.freedesktop.Notifications'));

  const portFile = '.config/parlona/profile/DevToolsActivePort';
  const listProcesses = async () =>
    (await run('pgrep', '-f', `${home}/.config/parlona`)).split('\n').filter(Boolean);

  return {
    home,
    env,
    busAddress,
    run,
    start,
    read,
    write,
    listProcesses,
    listOpenedAddresses: () => read('opened').split('\n').filter(Boolean),
    countNotifications: async () => Number(await run('dunstctl', 'count', 'displayed')),
    pressNotificationButton(label: string) {
      write('button', `^#${label}`);
      return run('dunstctl', 'context');
    },
    /** Has a place for one tray icon, and its menu. */
    async openPanel() {
      const panel = dbus.sessionBus({ busAddress });
      const name = 'org.kde.StatusNotifierWatcher';
      const registered = new Promise<string>((resolve) => {
        const methods = {
          RegisterStatusNotifierItem: {
            in: { owner: 's' },
            handler: ({ owner }: { owner: string }) => resolve(owner),
          },
        };
        void panel.export('/StatusNotifierWatcher', dbus.defineInterface({ name, methods }));
      });
      await panel.ownName(name);
      const icon = await registered;
      const call = (member: string, ...args: string[]) =>
        run(
          'dbus-send',
          '--print-reply',
          `--dest=${icon}`,
          '/Menu',
          `com.canonical.dbusmenu.${member}`,
          ...args,
        );
      return {
        async readMenu() {
          const reply = await call('GetLayout', 'int32:0', 'int32:-1', 'array:string:label');
          return [...reply.matchAll(/"label"\s+variant\s+string "(.+)"/g)].map(([, label]) => label);
        },
        /** Counts from 1. */
        clickEntry: (id: number) =>
          call('Event', `int32:${id}`, 'string:clicked', 'variant:int32:0', 'uint32:0'),
        close: () => panel.close(),
      };
    },

    /** The X server's id of the shown window with that title; empty when there is none. */
    findWindow: (title: string) => run('xdotool', 'search', '--onlyvisible', '--name', title),

    /** `npm run desktop`, to its end. */
    runShell: (args: string[], ownEnv: NodeJS.ProcessEnv = {}) =>
      new Promise<{ code: unknown; complaint: string }>((resolve) =>
        execFile(
          process.execPath,
          ['scripts/desktop.mjs', ...args],
          { env: { ...env, ...ownEnv } },
          (error, _, stderr) => resolve({ code: error?.code ?? 0, complaint: stderr.trim() }),
        ),
      ),

    /** The pages of the shell, once somebody has started it. */
    async connect() {
      const port = await until(() => read(portFile).split('\n')[0]);
      rmSync(join(home, portFile));
      const connection = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
      const [context] = connection.contexts();
      context!.setDefaultTimeout(START_LIMIT_MS);
      // Without a listener, the tests' client would answer the shell's dialogs.
      context!.on('dialog', () => {});
      const findPage = (address: RegExp) =>
        until(() => context!.pages().find((page) => address.test(page.url())));
      return { findPage, page: await findPage(/^http:|page=offline/), listPages: () => context!.pages() };
    },

    async close() {
      await run('pkill', '-f', `${home}/.config/parlona`);
      await until(async () => (await listProcesses()).length === 0);
      for (const child of children) child.kill();
      rmSync(home, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}
