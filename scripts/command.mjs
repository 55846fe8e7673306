/*
 * Groundwork that other scripts share: it reads the command line, makes packages and TypeScript
 * usable, and starts the local service. setUp has to run before startLocalService, which imports
 * TypeScript and names a folder relative to the project. What the user can put right is thrown as
 * a UsageError, which runCommand prints without a stack.
 */
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { buildFrontEnd, dropShellSettings } from './build.mjs';
import { installPackages, UsageError } from './packages.mjs';

export const DEFAULT_PORT = 4300;
const RETENTIONS = /** @type {const} */ (['unlimited', '30-days', 'never']);
const OLDEST_NODE = { major: 20, minor: 19 };

export const COMMON_OPTIONS = /** @type {const} */ ({
  port: { type: 'string', default: String(DEFAULT_PORT) },
  'keep-in': { type: 'string' },
});

/**
 * @template {import('node:util').ParseArgsConfig} Config
 * @param {string} help
 * @param {Config} config
 */
export function readArguments(help, config) {
  // Looked for before parsing, because parseArgs rejects an option that the config doesn't list.
  if (process.argv.includes('--help')) {
    console.log(help);
    process.exit();
  }
  try {
    return parseArgs(config);
  } catch (error) {
    throw new UsageError(`${/** @type {Error} */ (error).message}\n\n${help}`);
  }
}

/** After this, the packages are there and TypeScript can be imported. */
export async function setUp() {
  checkNode();
  process.chdir(fileURLToPath(new URL('..', import.meta.url)));
  await installPackages();
  // tsx is itself one of the packages, so a static import at the top would fail before they are
  // installed.
  const { register } = await import('tsx/esm/api');
  register();
}

function checkNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  // 20.19 and 21.0 pass; 20.18 and 18.20 don't.
  if (major > OLDEST_NODE.major || (major === OLDEST_NODE.major && minor >= OLDEST_NODE.minor)) return;
  throw new UsageError(
    `Parlona needs Node.js ${OLDEST_NODE.major}.${OLDEST_NODE.minor} or newer; this is ${process.versions.node}.`,
  );
}

/**
 * @param {{ port: string, dev?: boolean, retention?: string, 'keep-in'?: string }} options
 * @param {(port: number) => string} adviseOnTakenPort
 */
export async function startLocalService({ port, dev, retention, 'keep-in': keepIn }, adviseOnTakenPort) {
  // The pattern keeps out signs, fractions and blanks, which Number would accept. 65535 passes,
  // 65536 doesn't.
  if (!/^\d{1,5}$/.test(port) || Number(port) > 65_535) throw new UsageError(`${port} is no port.`);
  const period = RETENTIONS.find((name) => name === retention);
  if (retention && !period) throw new UsageError(`${retention} is none of ${RETENTIONS.join(', ')}.`);
  // buildFrontEnd does this too in demo mode, but with dev it isn't called.
  dropShellSettings();
  if (!dev) await buildFrontEnd();
  const { StateError, setEventRetention, startService } = await import('../src/service/index.ts');
  const service = await startService({
    port: Number(port),
    frontEnd: dev ? 'live' : 'built',
    keepIn,
    keepSignInsIn: 'node_modules/.cache/parlona',
    recordsRequests: false,
  }).catch((error) => {
    if (error instanceof StateError) throw new UsageError(error.message);
    // Only a taken port gets advice; any other error goes on unchanged and is printed with its
    // stack.
    if (error.code !== 'EADDRINUSE') throw error;
    throw new UsageError(
      `Port ${port} is taken, perhaps by another Parlona; ${adviseOnTakenPort(Number(port))}`,
    );
  });
  if (period) setEventRetention(service.documents, period);
  console.log(`\nParlona runs at ${service.url}\n\nSign in as one of:`);
  for (const { firstName, lastName, company } of service.people) {
    console.log(`  ${`${firstName} ${lastName}`.padEnd(14)} ${company}`);
  }
  return service;
}
