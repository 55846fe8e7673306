import 'fake-indexeddb/auto';
import { cleanup } from '@testing-library/react';
import { afterEach } from 'vitest';

// jsdom has none; checkboxes send one on.
globalThis.PointerEvent ??= globalThis.MouseEvent as typeof PointerEvent;

afterEach(cleanup);

// jsdom has no media queries: every one counts as not met.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), { media, matches: false, onchange: null }) as MediaQueryList;
