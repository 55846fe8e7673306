import { z } from 'zod';
import { createHttpClient } from '@/renderer/core/http/httpClient';
import { isLoginServerAddress, PlatformBridge } from '@/renderer/core/platform';
import { getGatewayBaseUrl, getWorkspaceBaseUrl } from '@/renderer/data';
import { getFirebaseIdToken } from './cloudSignIn';
import { SessionError, SessionErrorCode } from './sessionError';
import { createSignInAddress } from './signIn';

/** The web page on which users sign in for the desktop app. */
export const HAND_OVER_PATH = '/desktop-login';
const STARTED_KEY = 'desktopSignIn';

/** Desktop app: lets the user sign in in the system's browser, where they may be signed in already. */
export function startDesktopSignIn(): void {
  sessionStorage.setItem(STARTED_KEY, 'true');
  PlatformBridge.openInBrowser(`${getWorkspaceBaseUrl()}/#${HAND_OVER_PATH}`);
}

/** Browser: hands the sign-in over to the desktop app by a link that works once. */
export async function handSignInOver(): Promise<void> {
  const gateway = createHttpClient({ baseURL: getGatewayBaseUrl(), token: await getFirebaseIdToken() });
  const { data } = await gateway.post('/auth/sign-in-link');
  const { url } = z.object({ url: z.url() }).parse(data);
  window.location.assign(`parlona:magicLink/${encodeURIComponent(url)}`);
}

/**
 * Desktop app: follows that link with a request of its own, so that the answer is checked like any other. Only a
 * sign-in that was started here is taken; otherwise a foreign link could sign the user in as somebody else.
 */
export async function followMagicLink(link: string): Promise<void> {
  if (!sessionStorage.getItem(STARTED_KEY) || !isLoginServerAddress(link)) {
    throw new SessionError(SessionErrorCode.INVALID_ANSWER, 'No sign-in was started here');
  }
  sessionStorage.removeItem(STARTED_KEY);
  const address = await createSignInAddress();
  for (const [name, value] of new URL(link).searchParams) {
    if (!address.searchParams.has(name)) address.searchParams.set(name, value);
  }
  window.location.assign(address);
}
