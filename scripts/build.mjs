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

const PROJECT = fileURLToPath(new URL('..', import.meta.url));
const BUILT = join(PROJECT, 'dist');
/** Kept inside the build: it tells which sources that was made from. */
const MARK = join(BUILT, '.sources');
const SETTINGS = ['.env', '.env.local', '.env.production', '.env.production.local'];
const SOURCES = ['index.html', 'vite.config.ts', 'package-lock.json', ...SETTINGS, 'public', 'src'];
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

/** Builds the front end unless the last build is of the same sources. */
export async function buildFrontEnd(log = console.log) {
  const digest = digestSources();
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === digest) return;
  log('Building the front end …');
  // Tests run in an environment of their own, which would make a development build.
  process.env.NODE_ENV = 'production';
  const { build } = await import('vite');
  const fresh = join(PROJECT, 'node_modules/.cache', `build-${process.pid}`);
  await build({ root: PROJECT, logLevel: 'error', build: { outDir: fresh, emptyOutDir: true } });
  writeFileSync(join(fresh, '.sources'), digest);
  // Swapped in whole, so that nobody ever meets half a build.
  const old = `${fresh}-old`;
  mkdirSync(BUILT, { recursive: true });
  renameSync(BUILT, old);
  renameSync(fresh, BUILT);
  rmSync(old, { recursive: true });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildFrontEnd();
