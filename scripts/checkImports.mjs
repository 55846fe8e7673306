import { readdirSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The folders of `src/renderer`. Each imports only those before it. */
const ROW = [
  ...['data', 'assets', 'core', 'workers', 'store', 'ui', 'telephony', 'contacts', 'calling'],
  ...['ai', 'integrations', 'inbox', 'channels', 'settings', 'app', 'pages'],
];
const BEFORE_THE_ROW = ['shared', 'i18n', 'bridge'];
const ORDER = [...BEFORE_THE_ROW, ...ROW];
/** What stands beside the row, with what it may import. Nothing imports these. */
const BESIDE_THE_ROW = {
  main: BEFORE_THE_ROW,
  service: [...BEFORE_THE_ROW, 'data'],
  gallery: ORDER,
  'main.tsx': ORDER,
};

/**
 * Any path in quotes or brackets counts, so types, lazy imports, worker addresses and style sheets are all seen,
 * and so does any package for React.
 */
const PATH_OR_REACT =
  /['"`(]((?:@|\.\.?|\/src)\/[^'"`?\s)]*|(?:@[\w-]+\/)?react(?:[-/][\w/-]+)?)(?:\?[^'"`\s)]*)?['"`)]/g;

/** @param {string} path */
const folderOf = (path) => path.replace(/^src\/(renderer\/)?/, '').split('/')[0] ?? '';

/**
 * The rule that an import breaks, if any.
 * @param {string} file below the project, with forward slashes
 * @param {string} specifier
 */
function findBrokenRule(file, specifier) {
  const isPackage = !/^(@|\.\.?|\/src)\//.test(specifier);
  const target = /^[@/]/.test(specifier)
    ? posix.normalize(specifier.replace(/^(@|\/src)/, 'src'))
    : posix.join(posix.dirname(file), specifier);
  const [from, to] = [folderOf(file), folderOf(target)];

  const isEngine = from === 'telephony' && !file.includes('/telephony/react/');
  if (isEngine && (isPackage || to === 'ui' || /\/telephony\/react(\/|$)/.test(target))) {
    return 'the call engine imports neither React nor ui; telephony/react is its face to the screens';
  }
  if (isPackage || !/^src\/./.test(target)) return;
  if (from === to) {
    return specifier.startsWith('.') ? undefined : "a folder's own files are imported by a relative path";
  }

  const [, beside] = Object.entries(BESIDE_THE_ROW).find(([name]) => name === from) ?? [];
  if (!beside && !ORDER.includes(from)) return `${from} has no place in the row of folders`;
  const allowed = beside ?? ORDER.slice(0, ORDER.indexOf(from));
  if (!allowed.includes(to)) return `a folder imports only those before it, and ${to} isn't before ${from}`;
  if (to === 'store' && target !== 'src/renderer/store' && !/Fixtures?$/.test(target)) {
    return "the store is imported as '@/renderer/store'";
  }
}

/**
 * One message for each import of a source file that runs against the order.
 * @param {string} file
 * @param {string} source
 */
export function checkImports(file, source) {
  return [...source.matchAll(PATH_OR_REACT)].flatMap(({ 1: specifier = '', index }) => {
    const rule = findBrokenRule(file, specifier);
    if (!rule) return [];
    const line = source.slice(0, index).split('\n').length;
    return `${file}:${line} imports ${specifier}: ${rule} (docs/architecture.md)`;
  });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const messages = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.([cm]?[jt]sx?|css)$/.test(name))
    .map((name) => `src/${name.replaceAll('\\', '/')}`)
    .flatMap((file) => checkImports(file, readFileSync(file, 'utf8')));
  for (const message of messages) console.error(message);
  process.exitCode = messages.length === 0 ? 0 : 1;
}
