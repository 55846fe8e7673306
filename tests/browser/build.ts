import { execFileSync } from 'node:child_process';
import { ensureChromium } from './chromium';

/** Runs once before all browser tests. */
export default function setup() {
  ensureChromium();
  execFileSync(process.execPath, ['scripts/build.mjs'], { stdio: 'inherit' });
}
