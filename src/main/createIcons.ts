import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { PROJECT } from './environment';

export type Icons = Record<'plain' | 'badged', { svg: string; file: string }>;

/** The app's icon, without and with the dot for open calls. Panels and menus want them as files. */
export function createIcons(folder: string): Icons {
  const plain = readFileSync(join(PROJECT, 'public/icon.svg'), 'utf8');
  const dot = '<circle cx="76%" cy="24%" r="21%" fill="#e5372b" stroke="#fff" stroke-width="5%"/>';
  const save = (name: string, svg: string) => {
    const file = join(folder, name);
    writeFileSync(file, svg);
    return { svg, file };
  };
  return {
    plain: save('icon.svg', plain),
    badged: save('icon-badged.svg', plain.replace('</svg>', `${dot}</svg>`)),
  };
}
