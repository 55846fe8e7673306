import { createIcon, type IconComponent } from './createIcon';
import { registerSpriteSymbol } from './sprite';

type Separator = '_' | '-';

/** The key of a glyph: `add_contact` → `AddContact`, `maximize-view` → `MaximizeView`. */
export type IconKey<Name extends string> = Name extends `${infer Word}${Separator}${infer Rest}`
  ? `${Capitalize<Word>}${IconKey<Rest>}`
  : Capitalize<Name>;

/** Registers the symbols of a set and returns its components. */
export function createIconSet<Name extends string>(
  style: 'line' | 'solid' | 'duotone',
  symbols: Readonly<Record<Name, string>>,
): { readonly [N in Name as IconKey<N>]: IconComponent } {
  const icons = Object.entries<string>(symbols).map(([name, markup]) => {
    const symbolId = `icon-${style}-zel-icon-${name}`;
    registerSpriteSymbol(markup, symbolId);
    const key = name.replace(/(?:^|[_-])(\w)/g, (_, letter: string) => letter.toUpperCase());
    return [key, createIcon(symbolId, `zel-icon-${name}`)];
  });
  return Object.fromEntries(icons);
}
