import { appLogger } from './logging';
import { keepListening } from './waiting';

/**
 * An update of the server takes away the files of the build that this page began with, and a phone stays open for days.
 * So the page gets the files of all views that it hasn't shown yet, one after the other, until the returned function
 * stops it.
 */
export function keepLaterFiles(): () => void {
  return keepListening((_succeed, fail) => {
    const stopping = new AbortController();
    loadFiles(stopping.signal).catch((error) => {
      if (stopping.signal.aborted) return;
      appLogger.warn('Could not load the files of later views', error);
      fail();
    });
    return () => stopping.abort();
  });
}

/** `index.html` lists them, as links that do nothing until they are in the document. */
async function loadFiles(signal: AbortSignal): Promise<void> {
  const links = document.querySelector<HTMLTemplateElement>('#later-files')?.content.children ?? [];
  for (const link of [...links]) {
    const address = link.getAttribute('href')!;
    // Some browsers remember a module that failed to load, so the link only follows once the browser has the file.
    const response = await fetch(address, { signal, priority: 'low' });
    await response.arrayBuffer();
    if (!response.ok) continue;
    // The link of a view that was shown, or couldn't be without the network, stays alone: a style sheet that came once
    // more would override those after it.
    if (document.head.querySelector(`link[href$="${address}"]`)) link.remove();
    else document.head.append(link);
  }
}
