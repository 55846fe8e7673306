import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

/** A failure that one sentence explains; nobody needs its stack. */
export class UsageError extends Error {}

/** npm leaves a copy of the list it installed: whatever differs from ours is missing or has changed. */
function isInstalled() {
  const installed = 'node_modules/.package-lock.json';
  if (!existsSync(installed)) return false;
  /** @type {(file: string) => Record<string, { version: string, optional?: boolean }>} */
  const read = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
  const found = read(installed);
  return Object.entries(read('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || found[path]?.version === version,
  );
}

export function installPackages() {
  if (isInstalled()) return;
  console.log('Installing packages …');
  const { status } = spawnSync('npm', ['install', '--no-audit', '--no-fund', '--loglevel=silent'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) throw new UsageError('The packages couldn\'t be installed; "npm install" tells why.');
}
