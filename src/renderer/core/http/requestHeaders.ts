import { getBuildSettings } from '@/renderer/data';
import { getAppVersion, isDesktopApp } from '../platform/environment';

/** Tells the service which client of which version asks. */
export function addClientHeaders(headers: Headers): Headers {
  const commit = getBuildSettings().VITE_COMMIT_SHA;
  headers.set('x-parlona-client', isDesktopApp() ? 'parlona-app' : 'workspace');
  headers.set('x-parlona-version', isDesktopApp() ? `${getAppVersion()}.${commit}` : commit);
  return headers;
}

/** Each request begins a trace of its own, which the service's logs carry on (W3C trace context). */
export function addTraceContext(headers: Headers): Headers {
  headers.set('traceparent', `00-${randomHex(16)}-${randomHex(8)}-01`);
  return headers;
}

const randomHex = (bytes: number) =>
  Array.from(crypto.getRandomValues(new Uint8Array(bytes)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');
