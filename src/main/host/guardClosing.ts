import type { DevToolsSession } from './DevToolsPipe';

/** The guard only counts in a document that has seen a user gesture. */
const GUARD = {
  expression: `addEventListener('beforeunload', (event) => event.preventDefault())`,
  userGesture: true,
};

type ClosingOptions = {
  /** Whether the shell itself is loading a page into the window. */
  isLoading(): boolean;
  onCloseRequested(): void;
};

/**
 * Chromium can't be told to keep a window, but it asks before it closes a page with a `beforeunload` guard, and the
 * shell answers. Reloads and redirects ask too, once each; unlike closing, they announce themselves. The page's own
 * go "requested, question, started", the browser's "started, question". Route changes and the end of an earlier load
 * can be told in between.
 */
export function guardClosing(session: DevToolsSession, topFrameId: string, options: ClosingOptions): void {
  let isAnnounced = false;
  let requestedAddress: string | undefined;

  session.on('Page.frameRequestedNavigation', ({ frameId, url, disposition }) => {
    if (frameId !== topFrameId || disposition !== 'currentTab') return;
    isAnnounced = true;
    requestedAddress = url;
  });
  session.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
    if (frameId !== topFrameId || /sameDocument/i.test(navigationType)) return;
    isAnnounced = url !== requestedAddress;
    requestedAddress = undefined;
  });
  session.on('Page.javascriptDialogOpening', async ({ type }) => {
    if (type !== 'beforeunload') return;
    const accept = isAnnounced || options.isLoading();
    isAnnounced = false;
    await session.send('Page.handleJavaScriptDialog', { accept }).catch(() => {});
    if (!accept) options.onCloseRequested();
  });
  session.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== topFrameId) return;
    isAnnounced = false;
    requestedAddress = undefined;
    session.send('Runtime.evaluate', GUARD).catch(() => {});
  });
}
