import { execFile } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { PRODUCT_SCHEMES } from '../utils/addresses';

const ENTRY = 'parlona.desktop';

const toMimeType = (scheme: string) => `x-scheme-handler/${scheme}`;

/** Quoted only where needed: outside a desktop session, xdg-open can't run a quoted program. */
function quote(argument: string): string {
  if (/^[\w@+=:,./-]+$/.test(argument)) return argument;
  const escaped = argument.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%');
  return `"${escaped.replaceAll('\\', '\\\\').replaceAll('\n', '\\n')}"`;
}

/** Puts the app into the user's menu and takes its own links. For `tel:` it only offers itself. */
export async function registerDesktopEntry(name: string, command: string[], iconFile: string): Promise<void> {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${command.map(quote).join(' ')} %u`,
    `Icon=${iconFile}`,
    'Categories=Network;Telephony;',
    `StartupWMClass=${name}`,
    `MimeType=${[...PRODUCT_SCHEMES, 'tel'].map(toMimeType).join(';')};`,
  ];
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, ENTRY), `${lines.join('\n')}\n`);
  const run = promisify(execFile);
  await run('xdg-mime', ['default', ENTRY, ...PRODUCT_SCHEMES.map(toMimeType)]);
  // Only lists of programs to choose from need it, and not every desktop has it.
  await run('update-desktop-database', [folder]).catch(() => {});
}
