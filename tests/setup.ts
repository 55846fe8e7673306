import 'fake-indexeddb/auto';
import { cleanup, configure } from '@testing-library/react';
import { afterAll, afterEach, vi } from 'vitest';
import { guardStrayPresses } from '@/renderer/core/guardStrayPresses';
import { rememberFocus } from '@/renderer/ui/focus/focusMemory';

// jsdom has none; checkboxes send one on.
globalThis.PointerEvent ??= globalThis.MouseEvent as typeof PointerEvent;

afterEach(cleanup);

// As in the app, whichever part of it a test shows.
guardStrayPresses();
afterAll(rememberFocus());

// A lazy view is compiled when a test first asks for it, which takes seconds on a busy machine.
configure({ asyncUtilTimeout: 15_000 });

// jsdom draws nothing: no animation runs, nothing lies at any point or changes its size.
Element.prototype.getAnimations ??= () => [];
document.elementFromPoint ??= () => null;
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
};

// jsdom has no media queries: every one counts as not met.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), { media, matches: false, onchange: null }) as MediaQueryList;

// A cloud client that a test has started may still be opening its storage, and fails loudly once the page is gone.
// Requests are answered in order, so after this one it is through.
afterAll(
  () =>
    new Promise((resolve) => {
      indexedDB.open('last').onsuccess = resolve;
    }),
);

// The cloud client probes the storage with this database, and unless it exists deletes it by way of the window,
// which a short test file has lost by then.
indexedDB.open('validate-browser-context-for-indexeddb-analytics-module');

// A view that a test has asked for and not waited for would come when the page is gone, and draw its icons there.
afterAll(vi.dynamicImportSettled);
