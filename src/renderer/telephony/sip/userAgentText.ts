/*
 * Builds one line that names the platform, app version, system and commit.
 */
import type { Platform } from '@/renderer/core/platform';
import { getBuildSettings } from '@/renderer/data';

const systemNames: Record<string, string> = { darwin: 'MacOS', win32: 'Windows' };

/** How the app introduces itself to the PBX. */
export function createUserAgentText({
  platform,
  version,
  os,
  browser,
}: Pick<Platform, 'platform' | 'version' | 'os' | 'browser'>): string {
  // Keeps letters and digits only, 40 at most, so the setting can't bring spaces or line breaks
  // into the text.
  const commit = getBuildSettings()
    .VITE_COMMIT_SHA.replace(/[^a-z\d]/gi, '')
    .slice(0, 40);
  const info = browser();
  const browserName = info ? `${info.browser} ${info.version}` : 'unknown browser';
  // On the web the browser takes the system's place; a system without an entry appears under its
  // raw name.
  const system = platform() === 'web' ? browserName : (systemNames[os()] ?? os());
  return `parlona ${platform()} App Version ${version()} on ${system} with commit ${commit}`;
}
