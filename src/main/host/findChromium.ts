/*
 * Gives the first browser that is found; a set `PARLONA_BROWSER` replaces the list, without
 * falling back to it.
 */
import { findProgram } from '../utils/findProgram';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

export function findChromium(): string | undefined {
  const { PARLONA_BROWSER } = process.env;
  return (PARLONA_BROWSER ? [PARLONA_BROWSER] : NAMES).map(findProgram).find(Boolean);
}
