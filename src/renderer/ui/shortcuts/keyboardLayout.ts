import { useEffect, useState } from 'react';

/** The character that each physical key gives on the user's keyboard. */
export type KeyboardLayoutMap = ReadonlyMap<string, string>;

declare global {
  interface Navigator {
    keyboard?: { getLayoutMap?: () => Promise<KeyboardLayoutMap> };
  }
}

let layoutMap: KeyboardLayoutMap | null = null;
let loading: Promise<void> | undefined;

/** Asks the browser once per page; one that can't tell leaves the map empty. */
function loadKeyboardLayoutMap() {
  loading ??= (async () => {
    layoutMap = (await navigator.keyboard?.getLayoutMap?.()) ?? null;
  })().catch(() => {});
  return loading;
}

export function useKeyboardLayoutMap() {
  const [map, setMap] = useState(layoutMap);
  useEffect(() => {
    if (map) return;
    let isMounted = true;
    loadKeyboardLayoutMap().then(() => isMounted && setMap(layoutMap));
    return () => {
      isMounted = false;
    };
  }, [map]);
  return map;
}

/** What the key is labelled on the user's keyboard: a German one has Z where others have Y. */
export function layoutKeyLabel(code: string, label: string, map: KeyboardLayoutMap | null) {
  const character = /^Key[A-Z]$/.test(code) ? map?.get(code) : undefined;
  return character?.length === 1 ? character.toUpperCase() : label;
}
