import { createIconSet } from './createIconSet';
import symbols from './duotone.icons.json';

/** The keys of the in-call dial pad; `color2` colours the disc behind the characters. */
export const DialpadIcons = createIconSet('duotone', symbols);
