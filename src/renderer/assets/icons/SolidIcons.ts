/*
 * Turns the solid glyph table into components, registering their symbols on import.
 */
import { createIconSet } from './createIconSet';
import symbols from './solid.icons.json';

export const SolidIcons = createIconSet('solid', symbols);
