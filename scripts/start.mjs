import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { installPackages, UsageError } from './packages.mjs';

const DEFAULT_PORT = 4300;
const OLDEST_NODE = { major: 20, minor: 19 };

const HELP = `npm start -- [options]
  --port <number>     where the app runs, ${DEFAULT_PORT} unless set
  --keep-in <folder>  keep all changes there; without it the demo data starts afresh
  --no-open           don't open the browser
  --dev               reload when the sources change (npm run dev)`;

function readOptions() {
  try {
    const { values } = parseArgs({
      options: {
        port: { type: 'string', default: String(DEFAULT_PORT) },
        'keep-in': { type: 'string' },
        'no-open': { type: 'boolean' },
        dev: { type: 'boolean' },
        help: { type: 'boolean' },
      },
    });
    if (!/^\d{1,5}$/.test(values.port) || Number(values.port) > 65_535)
      throw new Error(`${values.port} is no port`);
    return values;
  } catch (error) {
    throw new UsageError(`${/** @type {Error} */ (error).message}\n\n${HELP}`);
  }
}

function checkNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > OLDEST_NODE.major || (major === OLDEST_NODE.major && minor >= OLDEST_NODE.minor)) return;
  throw new UsageError(
    `Parlona needs Node.js ${OLDEST_NODE.major}.${OLDEST_NODE.minor} or newer; this is ${process.versions.node}.`,
  );
}

/** @param {ReturnType<typeof readOptions>} options */
async function startService({ port, dev, 'keep-in': keepIn }) {
  const { register } = await import('tsx/esm/api');
  register();
  const service = await import('../src/service/index.ts');
  try {
    return await service.startService({
      port: Number(port),
      frontEnd: dev ? 'live' : 'built',
      keepIn,
      keepSignInsIn: 'node_modules/.cache/parlona',
      recordsRequests: false,
    });
  } catch (error) {
    if (error instanceof service.DamagedStateError) throw new UsageError(error.message);
    if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'EADDRINUSE') throw error;
    throw new UsageError(
      `Port ${port} is taken, perhaps by another Parlona; try: npm start -- --port ${Number(port) + 1}`,
    );
  }
}

/** @param {string} url */
function openBrowser(url) {
  const hasDisplay =
    ['darwin', 'win32'].includes(process.platform) || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (!hasDisplay) {
    console.log('There is no display here: open the address in a browser on this machine.');
    return;
  }
  /** @type {Record<string, [string, ...string[]]>} */
  const openers = { darwin: ['open'], win32: ['cmd', '/c', 'start', ''] };
  const [command, ...options] = openers[process.platform] ?? ['xdg-open'];
  const opener = spawn(command, [...options, url], { stdio: 'ignore', detached: true });
  opener.on('error', () => console.log('No browser could be opened: open the address yourself.'));
  opener.unref();
}

async function start() {
  const options = readOptions();
  if (options.help) {
    console.log(HELP);
    return;
  }
  checkNode();
  process.chdir(fileURLToPath(new URL('..', import.meta.url)));
  installPackages();
  if (!options.dev) {
    const { buildFrontEnd } = await import('./build.mjs');
    await buildFrontEnd().catch(() => {
      throw new UsageError("The front end couldn't be built, for the reason above.");
    });
  }
  const service = await startService(options);
  console.log(`\nParlona runs at ${service.url}\n\nSign in as one of:`);
  for (const { firstName, lastName, company } of service.people) {
    console.log(`  ${`${firstName} ${lastName}`.padEnd(14)} ${company}`);
  }
  console.log('\nCtrl+C ends it.');
  if (!options['no-open']) openBrowser(service.url);
  // Nobody awaits the media library's work; one broken call must not end all others.
  process.on('unhandledRejection', (error) => console.error(error));
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.once(signal, () => service.close().finally(() => process.exit()));
  }
}

start().catch((error) => {
  console.error(error instanceof UsageError ? error.message : error);
  process.exit(1);
});
