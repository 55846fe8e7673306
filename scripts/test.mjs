/*
 * Runs the static checks one after another, then the tests, and prints one sum of both. A failed
 * check doesn't stop the later ones, and the exit code is 0 only if nothing failed.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync, rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { installPackages } from './packages.mjs';

const RESULTS = 'node_modules/.cache/test-results.json';
const CHECKS = [
  ['Format and lint', 'biome', 'ci', '--error-on-warnings', '.'],
  ['Order of imports', 'node', 'scripts/checkImports.mjs'],
  ['Unused files, exports and packages', 'knip', '--no-progress'],
  ['Types of the pages', 'tsc', '--project', 'tsconfig.pages.json'],
  ['Types of the Node.js code', 'tsc', '--project', 'tsconfig.node.json'],
  ['Types of the tests', 'tsc', '--project', 'tsconfig.json'],
];

/** @param {string[]} command */
const run = (...command) => spawnSync('npx', ['--no', '--', ...command], { stdio: 'inherit' }).status === 0;

// The checks and the results file are named by paths relative to the project folder.
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
await installPackages();

let passed = 0;
let failed = 0;
for (const [name, ...command] of CHECKS) {
  console.log(`\n${name}`);
  if (run(...command)) passed++;
  else failed++;
}

// `npm test -- --static` stops here, after a few seconds.
if (process.argv.includes('--static')) process.exit(failed === 0 ? 0 : 1);

// Removed first, so that a run which ends without a report can't be counted with the numbers of
// the last one.
rmSync(RESULTS, { force: true });
const areTestsGreen = run(
  'vitest',
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${RESULTS}`,
);
try {
  const results = JSON.parse(readFileSync(RESULTS, 'utf8'));
  // Each check counts as one, like a test: five of six checks and 200 green tests make 205 passed,
  // 1 failed.
  passed += results.numPassedTests;
  failed += results.numFailedTests;
} catch {
  console.error('The tests ended without a result.');
}
// A file that doesn't even load has no failed test in it.
if (!areTestsGreen && failed === 0) failed = 1;

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
