import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { installPackages, runCommand, UsageError } from './packages.mjs';

const PROJECT = fileURLToPath(new URL('..', import.meta.url));
const SOURCES = ['index.html', 'pages.html', 'vite.config.ts', 'package-lock.json', 'public', 'src'];
const NOT_IN_THE_PAGES = /\.test\.tsx?$|[\\/]src[\\/](service|main)[\\/]/;

/** @type {(path: string) => Generator<string>} */
function* listFiles(path) {
  if (!existsSync(path)) return;
  if (statSync(path).isFile()) yield path;
  else for (const name of readdirSync(path).sort()) yield* listFiles(join(path, name));
}

/** @param {Record<string, string>} settings */
function digestSources(settings) {
  const digest = createHash('sha256').update(JSON.stringify(settings));
  for (const source of SOURCES) {
    for (const file of listFiles(join(PROJECT, source))) {
      if (!NOT_IN_THE_PAGES.test(file)) digest.update(file).update(readFileSync(file));
    }
  }
  return digest.digest('hex');
}

/** @typedef {'demo' | 'production'} Mode with the settings of the local service, or of a deployment */

/**
 * Of a deployment only where somebody has set one up.
 * @returns {Promise<Mode>}
 */
export async function findMode() {
  const { loadEnv } = await import('vite');
  return Object.keys(loadEnv('production', PROJECT)).length > 0 ? 'production' : 'demo';
}

/** For all that runs with `.env.demo`: a variable of the shell would win over it. */
export function dropShellSettings() {
  for (const name of Object.keys(process.env)) if (name.startsWith('VITE_')) delete process.env[name];
}

/** @type {(mode?: Mode) => Promise<boolean>} */
export const buildFrontEnd = (mode) => buildPage('the front end', 'index.html', 'dist', mode);
/**
 * Apart from the front end, whose chunks would otherwise be split to share code with them.
 * @type {(mode?: Mode) => Promise<boolean>}
 */
export const buildShellPages = (mode) =>
  buildPage("the desktop shell's pages", 'pages.html', 'dist-pages', mode);

/**
 * Builds unless the last build is of the same sources; true when it has built.
 * @type {(name: string, input: string, folder: string, mode?: Mode) => Promise<boolean>}
 */
async function buildPage(name, input, folder, mode = 'demo') {
  if (mode === 'demo') dropShellSettings();
  const { build, loadEnv } = await import('vite');
  const built = join(PROJECT, folder);
  // Kept inside the build: it tells which sources that was made from.
  const mark = join(built, '.sources');
  const digest = digestSources(loadEnv(mode, PROJECT));
  if (existsSync(mark) && readFileSync(mark, 'utf8') === digest) return false;
  console.log(`Building ${name} …`);
  // Tests run in an environment of their own, which would make a development build.
  process.env.NODE_ENV = 'production';
  const fresh = join(PROJECT, 'node_modules/.cache', `build-${process.pid}`);
  await build({
    root: PROJECT,
    mode,
    logLevel: 'error',
    build: { outDir: fresh, emptyOutDir: true, rolldownOptions: { input: join(PROJECT, input) } },
  }).catch((error) => {
    throw new UsageError(error.message);
  });
  writeFileSync(join(fresh, '.sources'), digest);
  // Swapped in whole, so that nobody ever meets half a build.
  const old = `${fresh}-old`;
  mkdirSync(built, { recursive: true });
  renameSync(built, old);
  renameSync(fresh, built);
  rmSync(old, { recursive: true });
  return true;
}

function hashInlineScript() {
  const page = readFileSync(join(PROJECT, 'dist/index.html'), 'utf8');
  const [, script = ''] = page.match(/<script>(.*?)<\/script>/s) ?? [];
  return `'sha256-${createHash('sha256').update(script).digest('base64')}'`;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  await runCommand(async () => {
    process.chdir(PROJECT);
    await installPackages();
    const mode = process.argv.includes('--demo') ? 'demo' : await findMode();
    if (!(await buildFrontEnd(mode))) console.log('dist/ is up to date.');
    if (mode === 'demo') console.log('dist/ is for the local service; for any other see docs/deploying.md.');
    else console.log(`The script in index.html is ${hashInlineScript()} in a Content-Security-Policy.`);
  });
}
