import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Protocol } from 'devtools-protocol';
import { getMimeType } from 'hono/utils/mime';
import { toEmptyPage, toPageAddress } from '../utils/addresses';
import type { DevToolsSession } from './DevToolsPipe';
import type { HostOptions } from './host';

/** Keeps a window on the app's pages and its login, and answers the shell's own pages from their folder. */
export async function guardRequests(
  session: DevToolsSession,
  topFrameId: string,
  { appPages, localPages, loginAddresses }: HostOptions,
  openExternal: (address: string) => void,
): Promise<void> {
  const localOrigin = new URL(localPages.address).origin;

  async function answer(paused: Protocol.Fetch.RequestPausedEvent) {
    const { requestId, request, frameId, resourceType, responseStatusCode = 0 } = paused;
    const page = toPageAddress(request.url);
    const isTopDocument = frameId === topFrameId && resourceType === 'Document';
    // A proxy's error page would stay for good; as a failed load it leads to the offline page.
    if (isTopDocument && responseStatusCode >= 500) {
      return session.send('Fetch.failRequest', { requestId, errorReason: 'ConnectionFailed' });
    }
    if (page.startsWith(`${localOrigin}/`)) {
      // The parser has taken every ".." out of the path, and nothing is decoded afterwards.
      const path = new URL(page).pathname;
      const body = await readFile(join(localPages.folder, path), 'base64').catch(() => undefined);
      const responseHeaders = [{ name: 'content-type', value: getMimeType(path) ?? 'text/plain' }];
      const responseCode = body === undefined ? 404 : 200;
      return session.send('Fetch.fulfillRequest', { requestId, responseCode, responseHeaders, body });
    }
    if (appPages.some((appPage) => page === toEmptyPage(appPage))) {
      return session.send('Fetch.fulfillRequest', { requestId, responseCode: 200 });
    }
    const isAllowed = appPages.includes(page) || loginAddresses.some((login) => page.startsWith(`${login}/`));
    if (isAllowed || !isTopDocument) return session.send('Fetch.continueRequest', { requestId });
    openExternal(request.url + (request.urlFragment ?? ''));
    return session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
  }

  // A request can't be answered any more once its page has moved on.
  session.on('Fetch.requestPaused', (paused) => void answer(paused).catch(() => {}));
  await session.send('Fetch.enable', {
    patterns: [
      { urlPattern: '*', resourceType: 'Document' },
      { urlPattern: `${localOrigin}/*` },
      ...appPages.map((page) => ({
        urlPattern: `${page}*`,
        resourceType: 'Document' as const,
        requestStage: 'Response' as const,
      })),
    ],
  });
}
