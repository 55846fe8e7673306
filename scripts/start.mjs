import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { installPackages, Sentence } from './packages.mjs';

const DEFAULT_PORT = 4300;
const OLDEST_NODE = [20, 19];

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
    if (!/^\d{1,5}$/.test(values.port) || values.port > 65_535) throw new Error(`${values.port} is no port`);
    return values;
  } catch (error) {
    throw new Sentence(`${error.message}\n\n${HELP}`);
  }
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > OLDEST_NODE[0] || (major === OLDEST_NODE[0] && minor >= OLDEST_NODE[1])) return;
  throw new Sentence(
    `Parlona needs Node.js ${OLDEST_NODE.join('.')} or newer; this is ${process.versions.node}.`,
  );
}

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
    });
  } catch (error) {
    if (error.code !== 'EADDRINUSE') throw error;
    throw new Sentence(
      `Port ${port} is taken, perhaps by another Parlona; try: npm start -- --port ${Number(port) + 1}`,
    );
  }
}

function openBrowser(url) {
  const hasDisplay =
    ['darwin', 'win32'].includes(process.platform) || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (!hasDisplay) {
    console.log('There is no display here: open the address in a browser on this machine.');
    return;
  }
  const [command, ...options] = {
    darwin: ['open'],
    win32: ['cmd', '/c', 'start', ''],
  }[process.platform] ?? ['xdg-open'];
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
      throw new Sentence("The front end couldn't be built, for the reason above.");
    });
  }
  const service = await startService(options);
  console.log(`\nParlona runs at ${service.url}\n\nSign in as one of:`);
  for (const { firstName, lastName, company } of service.people) {
    console.log(`  ${`${firstName} ${lastName}`.padEnd(14)} ${company}`);
  }
  console.log('\nCtrl+C ends it.');
  if (!options['no-open']) openBrowser(service.url);
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.once(signal, () => service.close().finally(() => process.exit()));
  }
}

start().catch((error) => {
  console.error(error instanceof Sentence ? error.message : error);
  process.exit(1);
});
