/*
 * Turns the line glyph table into components, registering their symbols on import.
 */
import { createIconSet } from './createIconSet';
import symbols from './line.icons.json';

export const Icons = createIconSet('line', symbols);
