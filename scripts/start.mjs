/*
 * Starts the local service, opens its address in the browser unless told not to, and closes the
 * service when a signal ends the process. The arguments are read before setUp, so --help and
 * mistyped options are answered without installing anything.
 */
import { spawn } from 'node:child_process';
import { COMMON_OPTIONS, DEFAULT_PORT, readArguments, setUp, startLocalService } from './command.mjs';
import { runCommand } from './packages.mjs';

const HELP = `npm start -- [options]
  --port <number>     where the app runs, ${DEFAULT_PORT} unless set
  --keep-in <folder>  keep all changes there; without it the demo data starts afresh
  --retention <time>  how long Nordhaus keeps its calls: unlimited, 30-days or never
  --no-open           don't open the browser
  --dev               reload when the sources change (npm run dev)`;

/** @param {string} url */
function openBrowser(url) {
  // macOS and Windows count as having a display; elsewhere one of the variables of X11 or Wayland
  // must be set.
  const hasDisplay =
    ['darwin', 'win32'].includes(process.platform) || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (!hasDisplay) {
    console.log('There is no display here: open the address in a browser on this machine.');
    return;
  }
  /** @type {Record<string, [string, ...string[]]>} */
  const openers = { darwin: ['open'], win32: ['cmd', '/c', 'start', ''] };
  // On Windows, start is a command within cmd and no program of its own, so cmd has to run it.
  const [command, ...options] = openers[process.platform] ?? ['xdg-open'];
  const opener = spawn(command, [...options, url], { stdio: 'ignore', detached: true });
  // spawn reports a missing program by this event, which would be an uncaught exception without a
  // listener.
  opener.on('error', () => console.log('No browser could be opened: open the address yourself.'));
  opener.unref();
}

await runCommand(async () => {
  const { values } = readArguments(HELP, {
    options: {
      ...COMMON_OPTIONS,
      retention: { type: 'string' },
      'no-open': { type: 'boolean' },
      dev: { type: 'boolean' },
    },
  });
  await setUp();
  // With 4300 taken, the advice is to try 4301.
  const service = await startLocalService(values, (port) => `try it with: -- --port ${port + 1}`);
  // A fault that one user's call runs into must not end the service for everybody.
  process.on('uncaughtException', (error) => console.error('Unexpected error:', error));
  console.log('\nCtrl+C ends it.');
  if (!values['no-open']) openBrowser(service.url);
  for (const signal of ['SIGINT', 'SIGTERM']) {
    // Exits even if closing fails. The listener works once, so a second Ctrl+C ends a process that
    // hangs while closing.
    process.once(signal, () => service.close().finally(() => process.exit()));
  }
  // The terminal was closed, and without one a regular exit crashes.
  process.once('SIGHUP', () => service.close().finally(() => process.kill(process.pid, 'SIGKILL')));
});
