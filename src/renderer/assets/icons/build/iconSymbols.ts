import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, dirname, join } from 'node:path';
import type { Plugin } from 'vite';

const require = createRequire(import.meta.url);
const drawingsFolder = join(dirname(require.resolve('@fluentui/svg-icons/package.json')), 'icons');

/**
 * The `<set>.icons.json` tables name a drawing of the icon package for each glyph ("add_16_regular").
 * On loading a table, every name becomes the finished sprite symbol, so that only the glyphs in use are shipped.
 *
 * All glyphs share one 24-unit grid; "name@16" keeps the drawing on a grid of its own.
 * A text that begins with "<" is a drawing of ours on the 24-unit grid.
 */
export function iconSymbols(): Plugin {
  return {
    name: 'icon-symbols',
    enforce: 'pre',
    transform(code, id) {
      const file = basename(id);
      if (!file.endsWith('.icons.json')) return;
      const set = file.slice(0, -'.icons.json'.length);
      const glyphs = Object.entries(JSON.parse(code) as Record<string, string>);
      const symbols = glyphs.map(([name, drawing]) => [
        name,
        toSymbol(`icon-${set}-zel-icon-${name}`, drawing),
      ]);
      return { code: JSON.stringify(Object.fromEntries(symbols)), map: null };
    },
  };
}

function toSymbol(id: string, drawing: string): string {
  const [source = '', ownGrid] = drawing.startsWith('<') ? [drawing] : drawing.split('@');
  const grid = Number(ownGrid ?? 24);
  return `<symbol id="${id}" aria-hidden="true" viewBox="0 0 ${grid} ${grid}" fill="none" xmlns="http://www.w3.org/2000/svg">${
    source.startsWith('<') ? source : readShapes(source, grid)
  }</symbol>`;
}

function readShapes(name: string, grid: number): string {
  const svg = readFileSync(join(drawingsFolder, `${name}.svg`), 'utf8');
  const [, width] = svg.match(/viewBox="0 0 (\d+) \1"/) ?? [];
  const paths = svg.match(/<path [^>]*>/g);
  if (!width || !paths) throw new Error(`The drawing ${name} isn't a square of plain paths`);
  const transform = placeOnGrid(Number(width), grid);
  return paths.map((path) => path.replace('<path ', `<path fill="currentColor"${transform} `)).join('');
}

/** A drawing for 12 px keeps that size, in the middle of a glyph that is shown at 16. */
function placeOnGrid(width: number, grid: number): string {
  const scale = grid / Math.max(width, 16);
  const margin = (grid - width * scale) / 2;
  if (margin) return ` transform="translate(${margin} ${margin}) scale(${scale})"`;
  return scale === 1 ? '' : ` transform="scale(${scale})"`;
}
