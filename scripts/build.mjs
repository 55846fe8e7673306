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
import { installPackages } from './packages.mjs';

const PROJECT = fileURLToPath(new URL('..', import.meta.url));
const SETTINGS = ['.env', '.env.local', '.env.production', '.env.production.local'];
const SOURCES = [
  'index.html',
  'pages.html',
  'vite.config.ts',
  'package-lock.json',
  ...SETTINGS,
  'public',
  'src',
];
const NOT_IN_THE_PAGES = /\.test\.tsx?$|[\\/]src[\\/](service|main)[\\/]/;

/** @type {(path: string) => Generator<string>} */
function* listFiles(path) {
  if (!existsSync(path)) return;
  if (statSync(path).isFile()) yield path;
  else for (const name of readdirSync(path).sort()) yield* listFiles(join(path, name));
}

function digestSources() {
  const digest = createHash('sha256');
  for (const source of SOURCES) {
    for (const file of listFiles(join(PROJECT, source))) {
      if (!NOT_IN_THE_PAGES.test(file)) digest.update(file).update(readFileSync(file));
    }
  }
  const variables = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'));
  return digest.update(JSON.stringify(variables.sort())).digest('hex');
}

export const buildFrontEnd = () => buildPage('the front end', 'index.html', 'dist');
/** Apart from the front end, whose chunks would otherwise be split to share code with them. */
export const buildShellPages = () => buildPage("the desktop shell's pages", 'pages.html', 'dist-pages');

/**
 * Builds unless the last build is of the same sources; true when it has built.
 * @type {(name: string, input: string, folder: string) => Promise<boolean>}
 */
async function buildPage(name, input, folder) {
  const built = join(PROJECT, folder);
  // Kept inside the build: it tells which sources that was made from.
  const mark = join(built, '.sources');
  const digest = digestSources();
  if (existsSync(mark) && readFileSync(mark, 'utf8') === digest) return false;
  console.log(`Building ${name} …`);
  // Tests run in an environment of their own, which would make a development build.
  process.env.NODE_ENV = 'production';
  const { build } = await import('vite');
  const fresh = join(PROJECT, 'node_modules/.cache', `build-${process.pid}`);
  await build({
    root: PROJECT,
    logLevel: 'error',
    build: { outDir: fresh, emptyOutDir: true, rolldownOptions: { input: join(PROJECT, input) } },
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

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  process.chdir(PROJECT);
  await installPackages();
  if (!(await buildFrontEnd())) console.log('dist/ is up to date.');
}
