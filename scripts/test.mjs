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

/** @param {string[]} files all, unless some are named */
function runTests(...files) {
  rmSync(RESULTS, { force: true });
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${RESULTS}`];
  const isGreen = run('vitest', 'run', ...files, ...reporters);
  try {
    /** @type {{ numPassedTests: number, numFailedTests: number, testResults: { name: string, status: string }[] }} */
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(RESULTS, 'utf8'));
    const failedFiles = testResults.filter(({ status }) => status === 'failed').map(({ name }) => name);
    // A file that doesn't even load has no failed test in it.
    return { passed: numPassedTests, failed: numFailedTests || Number(!isGreen), failedFiles };
  } catch {
    console.error('The tests ended without a result.');
    return { passed: 0, failed: 1, failedFiles: [] };
  }
}

const { failedFiles, ...tests } = runTests();
// Browser tests run in real time. One or two files get a second run, and are named, since that may hide a race.
const getsSecondRun =
  [1, 2].includes(failedFiles.length) && failedFiles.every((file) => /tests.browser/.test(file));
if (getsSecondRun && runTests(...failedFiles).failed === 0) {
  console.warn(`\nUNSTEADY, passed only at a second run:\n${failedFiles.join('\n')}`);
  passed += tests.passed + tests.failed;
} else {
  passed += tests.passed;
  failed += tests.failed;
}

console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
