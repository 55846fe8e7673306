import { useSyncExternalStore } from 'react';

const xlargeScreen = () => window.matchMedia('(min-width: 1099px)');

function followWidth(onChange: () => void) {
  const query = xlargeScreen();
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

/** Whether the window has room for sidebars with labels. */
export const useIsXlargeScreen = () => useSyncExternalStore(followWidth, () => xlargeScreen().matches);
