/*
 * Works out where the program is installed, where it keeps its data, and under which addresses it
 * finds the front end. The project folder and the version are fixed on import, while the functions
 * read their sources on each call. For the addresses, settings files are laid over each other with
 * the process's own variables on top, and the login pages are then derived from the resulting app
 * pages.
 */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseEnv } from 'node:util';
import { toPageAddress } from './utils/addresses';
import { readJsonObject } from './utils/readJsonObject';

export const PRODUCT_NAME = 'Parlona';
/**
 * Two levels above this module's folder, so moving the module changes the root that the other
 * paths start from.
 */
export const PROJECT = fileURLToPath(new URL('../..', import.meta.url));
export const APP_VERSION = String(readJsonObject(join(PROJECT, 'package.json')).version);

export type Environment = 'prod' | 'staging' | 'dev';
export type Addresses = {
  app: { prod: string } & Partial<Record<Environment, string>>;
  login: string[];
};

/** Preferences, log and the browser's profile; only the user can enter it. */
export function openDataFolder(): string {
  // `||` instead of `??`, so that a variable that is set but empty also falls back to `.config`.
  const folder = join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), 'parlona');
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  return folder;
}

/** With its country, such as `de-AT`. */
export function getSystemLocale(): string {
  const { locale } = Intl.DateTimeFormat().resolvedOptions();
  // `maximize` adds the likely region where none is given: `de` becomes `de-Latn-DE` and the
  // result is `de-DE`.
  const { language, region } = new Intl.Locale(locale).maximize();
  return `${language}-${region ?? 'US'}`;
}

/** Where the front end and its login are, by the build's own settings files and the variables of the process. */
export function readAddresses(prod: string): Addresses {
  const files = ['.env', '.env.local', process.env.PARLONA_APP_ENV_FILE ?? '.env.production']
    .map((name) => resolve(PROJECT, name))
    .filter(existsSync);
  // Later sources win: `.env`, then `.env.local`, then the third file, then the process. Files
  // that don't exist were filtered out before.
  const settings: NodeJS.Dict<string> = Object.assign(
    {},
    ...files.map((file) => parseEnv(readFileSync(file, 'utf8'))),
    process.env,
  );
  const app = {
    prod: toPageAddress(prod),
    staging: toPageAddress(settings.PARLONA_STAGING_URL ?? '') || undefined,
    dev: toPageAddress(settings.PARLONA_DEV_URL ?? '') || undefined,
  };
  // A relative setting such as `/login` gives one login page on the origin of each app page; an
  // absolute one gives the same address for all of them.
  const login = listAppPages(app).map((page) =>
    new URL(settings.VITE_LOGIN_BASE_URL ?? '/login', page).href.replace(/\/$/, ''),
  );
  return { app, login };
}

export const listAppPages = (app: Addresses['app']): string[] =>
  Object.values(app).filter((page) => page !== undefined);
