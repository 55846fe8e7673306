import { z } from 'zod';
import { getGatewayBaseUrl, getWorkspaceBaseUrl } from '@/renderer/data';
import { createHttpClient } from '../http/httpClient';
import { isLoginServerAddress, PlatformBridge } from '../platform';
import { getFirebaseIdToken } from './cloudSignIn';
import { SessionError, SessionErrorCode } from './sessionError';
import { asksForPassword, createSignInAddress, PASSWORD_MARK } from './signIn';

/** The web page on which users sign in for the desktop app. */
export const HAND_OVER_PATH = '/desktop-login';
const STARTED_KEY = 'desktopSignIn';
/** A nonce that travels from the desktop app through the browser and back in the link. */
const NONCE_PARAMETER = 'desktop_nonce';

/** Desktop app: lets the user sign in in the system's browser, where they may be signed in already. */
export function startDesktopSignIn(): void {
  // A second click must not void the browser tab of the first.
  const nonce = sessionStorage.getItem(STARTED_KEY) ?? crypto.randomUUID();
  sessionStorage.setItem(STARTED_KEY, nonce);
  const query = `${NONCE_PARAMETER}=${nonce}${asksForPassword() ? PASSWORD_MARK : ''}`;
  PlatformBridge.openInBrowser(`${getWorkspaceBaseUrl()}/#${HAND_OVER_PATH}?${query}`);
}

/** Browser: hands the sign-in over to the desktop app by a link that works once. */
export async function handSignInOver(): Promise<void> {
  const gateway = createHttpClient({ baseURL: getGatewayBaseUrl(), token: await getFirebaseIdToken() });
  const { data } = await gateway.post('/auth/sign-in-link');
  const { url } = z.object({ url: z.url() }).parse(data);
  const link = new URL(url);
  const nonce = new URLSearchParams(window.location.hash.split('?')[1]).get(NONCE_PARAMETER);
  if (nonce) link.searchParams.set(NONCE_PARAMETER, nonce);
  window.location.assign(`parlona:magicLink/${encodeURIComponent(link.href)}`);
}

/**
 * Desktop app: follows that link with a request of its own, so that the answer is checked like any other. Only the
 * sign-in that was started here is taken; otherwise a foreign link could sign the user in as somebody else.
 */
export async function followMagicLink(link: string): Promise<void> {
  const nonce = sessionStorage.getItem(STARTED_KEY);
  if (!nonce || !isLoginServerAddress(link) || new URL(link).searchParams.get(NONCE_PARAMETER) !== nonce) {
    throw new SessionError(SessionErrorCode.INVALID_ANSWER, 'No sign-in was started here');
  }
  sessionStorage.removeItem(STARTED_KEY);
  const address = await createSignInAddress();
  for (const [name, value] of new URL(link).searchParams) {
    if (name !== NONCE_PARAMETER && !address.searchParams.has(name)) address.searchParams.set(name, value);
  }
  window.location.assign(address);
}
