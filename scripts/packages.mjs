import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';

const PROGRESS_MS = 3000;

/** A failure that one sentence explains; nobody needs its stack. */
export class UsageError extends Error {}

/**
 * Runs a script of the package; what one sentence explains ends it with that sentence alone.
 * @param {() => Promise<void>} command
 */
export const runCommand = (command) =>
  command().catch((error) => {
    console.error(error instanceof UsageError ? error.message : error);
    process.exit(1);
  });

/** @type {(file: string) => Record<string, { version: string, optional?: boolean }>} */
const readPackages = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
const listNeededPackages = () =>
  Object.entries(readPackages('package-lock.json')).filter(([path, { optional }]) => path && !optional);

/** npm leaves a copy of the list it installed: whatever differs from ours is missing or has changed. */
function isInstalled() {
  const installed = 'node_modules/.package-lock.json';
  if (!existsSync(installed)) return false;
  const found = readPackages(installed);
  return listNeededPackages().every(([path, { version }]) => found[path]?.version === version);
}

function createProgressReport() {
  const needed = listNeededPackages();
  let reported = -1;
  return () => {
    const arrived = needed.filter(([path]) => existsSync(`${path}/package.json`)).length;
    if (arrived === reported) return;
    reported = arrived;
    console.log(arrived < needed.length ? `  ${arrived} of ${needed.length}` : '  All there, finishing …');
  };
}

export async function installPackages() {
  if (isInstalled()) return;
  console.log('Installing packages …');
  const npm = spawn('npm', ['install', '--no-audit', '--no-fund', '--loglevel=silent'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  const progress = setInterval(createProgressReport(), PROGRESS_MS);
  const [status] = await once(npm, 'exit').finally(() => clearInterval(progress));
  if (status !== 0) throw new UsageError('The packages couldn\'t be installed; "npm install" tells why.');
}
