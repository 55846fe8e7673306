import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { type Service, type ServiceOptions, startService } from '@/service';
import { ANNOUNCEMENTS } from '@/service/demo/news';
import { launchBrowser } from './chromium';
import { requestLogin } from './requestLogin';
import { setPermissions } from './settings/setPermissions';

export interface AppOptions {
  /** Who signs in: the full name as the login page shows it. */
  user?: string;
  signIn?: boolean;
  theme?: 'light' | 'dark';
  language?: 'EN' | 'DE';
  /** Whether the app still has something new to show, and opens it after the start. */
  hasNews?: boolean;
  /** 0, a free one, unless a test has to find the same address again. */
  port?: number;
  /** Further values of the local storage before the first start. */
  storage?: Record<string, string>;
  /** False starts as a new user does: the browser has granted nothing yet. */
  hasPermissions?: boolean;
  /** Whether the page gets the files of all other views ten seconds after its start, which is as much work as the start. */
  getsLaterFiles?: boolean;
  service?: ServiceOptions;
}

export interface RunningApp {
  service: Service;
  browser: Browser;
  context: BrowserContext;
  page: Page;
  close(): Promise<void>;
}

export const LENA = 'Lena Brandt';
/** Her company still has the classic PBX. */
export const EMILY = 'Emily Carter';

const SEEN_NEWS = Object.fromEntries(ANNOUNCEMENTS.map(({ key }) => [`FA_${key}`, String(Date.now())]));

const LAST_REMOTE_CONFIG = { 'remoteConfig:NEW_ZEL_TRANSFER': '100' };

export const KNOWN_COMPUTER = { audioSetupCompleted: 'true', ...LAST_REMOTE_CONFIG, ...SEEN_NEWS };

/** What the pages of a context find in their local storage. By default neither setup nor news come before the app. */
const fillStorage = (context: BrowserContext, values: Record<string, string> = KNOWN_COMPUTER) =>
  context.addInitScript((entries) => {
    for (const [key, value] of Object.entries(entries)) {
      if (localStorage.getItem(key) === null) localStorage.setItem(key, value);
    }
  }, values);

/** A busy machine may take half a minute for a start. */
const STEP_LIMIT_MS = 60_000;

/** A browser profile of its own, for a second user. */
export async function openProfile(browser: Browser, options?: BrowserContextOptions) {
  const context = await browser.newContext(options);
  context.setDefaultTimeout(STEP_LIMIT_MS);
  await fillStorage(context);
  return context;
}

/** The pages run as on a computer that is so many times slower, and each answer takes so many milliseconds longer. */
const { SLOW_CPU, SLOW_NETWORK } = process.env;

const slowDown = (context: BrowserContext) =>
  context.on('page', async (page) => {
    const devTools = await context.newCDPSession(page);
    await devTools.send('Emulation.setCPUThrottlingRate', { rate: Number(SLOW_CPU) });
  });

/** Launched once for all files of a worker, and closed with its process. Each app has a profile of its own in it. */
let sharedBrowser: Browser | undefined;

/** The built app in a real browser against a service of its own. */
export async function startApp(options: AppOptions = {}): Promise<RunningApp> {
  const { user = LENA, signIn = true, theme = 'light', language = 'EN', port = 0 } = options;
  const service = await startService({ port, ...options.service });
  if (SLOW_NETWORK) service.requests.delay('', Number(SLOW_NETWORK));
  if (!sharedBrowser?.isConnected()) sharedBrowser = await launchBrowser();
  const browser = sharedBrowser;
  const others = browser.contexts();
  const context = await browser.newContext({
    viewport: { width: 1440, height: 900 },
    colorScheme: theme,
    locale: language === 'DE' ? 'de-DE' : 'en-GB',
    permissions:
      options.hasPermissions === false
        ? undefined
        : ['microphone', 'notifications', 'clipboard-read', 'clipboard-write'],
  });
  // The compiler of the tests marks functions with a helper that pages don't have.
  await context.addInitScript('globalThis.__name = (value) => value');
  if (SLOW_CPU) slowDown(context);
  if (!options.getsLaterFiles) {
    await context.addInitScript(() =>
      addEventListener('DOMContentLoaded', () => document.querySelector('#later-files')?.remove()),
    );
  }
  await fillStorage(context, {
    language,
    audioSetupCompleted: 'true',
    ...LAST_REMOTE_CONFIG,
    ...(options.hasNews ? {} : SEEN_NEWS),
    ...options.storage,
  });
  context.setDefaultTimeout(STEP_LIMIT_MS);
  const page = await context.newPage();
  // The flag that answers the browser's question also reports the microphone as granted.
  if (options.hasPermissions === false) await setPermissions({ browser, context, page }, 'prompt');
  if (!signIn) await page.goto(service.url);
  else {
    const tokens = JSON.stringify(await requestLogin(context, service, user));
    const storing = await page.addInitScript((value) => localStorage.setItem('loginTokens', value), tokens);
    await page.goto(service.url);
    // Otherwise each reload would sign in again.
    await storing.dispose();
    await page.waitForURL(SIGNED_IN);
  }
  return {
    service,
    browser,
    context,
    page,
    async close() {
      // With the profiles that the test has opened since.
      const profiles = browser.contexts().filter((each) => !others.includes(each));
      await Promise.all(profiles.map((each) => each.close()));
      await service.close();
    },
  };
}

const SIGNED_IN = /#\/(main|setup|audio-setup)/;

/** From the app's login screen over the login server's page back to the main view, or to the setup. */
export async function signInAs(page: Page, user: string) {
  await page.getByRole('main').getByRole('button').first().click();
  await page.getByRole('button', { name: user }).click();
  await page.waitForURL(SIGNED_IN);
}

/**
 * The login server's answers to requests for tokens, counted once it has done its part. Pages renew their login in a worker
 * whose requests no browser test sees.
 */
export function followTokenAnswers({ login }: Service) {
  const { handle } = login;
  const held: (() => void)[] = [];
  const answers = {
    count: 0,
    areHeld: false,
    release() {
      answers.areHeld = false;
      for (const send of held.splice(0)) send();
    },
  };
  login.handle = async (request, response, address) => {
    if (address.pathname === '/login/token') {
      const end = response.end.bind(response) as (...body: unknown[]) => unknown;
      const answer = (...body: unknown[]) => {
        answers.count++;
        if (answers.areHeld) held.push(() => end(...body));
        else end(...body);
      };
      Object.assign(response, { end: answer });
    }
    return !!(await handle?.(request, response, address));
  };
  return answers;
}

export const openAvatarMenu = (page: Page) => page.locator('[data-avatarmenu]').click();

export async function signOut(page: Page) {
  await openAvatarMenu(page);
  await page.getByRole('button', { name: 'Sign out of the app' }).click();
}
