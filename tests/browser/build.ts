import { execFileSync } from 'node:child_process';
import { ensureChromium, ensureDesktop } from './chromium';

/** Runs once before all browser tests. */
export default function setup() {
  ensureChromium();
  ensureDesktop();
  execFileSync(process.execPath, ['scripts/build.mjs', '--demo'], { stdio: 'inherit' });
}
