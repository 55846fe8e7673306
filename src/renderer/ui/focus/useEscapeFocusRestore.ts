import { type KeyboardEvent, type RefObject, useCallback, useEffect, useRef } from 'react';

/** Tells whether the last Escape began inside the element that handles it, and not in a layer that has closed since. */
function useEscapeOriginCheck() {
  const origin = useRef<Node>(null);

  useEffect(() => {
    const remember = ({ key, target }: globalThis.KeyboardEvent) => {
      if (key === 'Escape') origin.current = target instanceof Node ? target : null;
    };
    document.addEventListener('keydown', remember, true);
    return () => document.removeEventListener('keydown', remember, true);
  }, []);

  return useCallback(
    (event: KeyboardEvent) => !origin.current || event.currentTarget.contains(origin.current),
    [],
  );
}

interface EscapeFocusRestoreOptions {
  getTrigger: () => HTMLElement | null | undefined;
  fallbackRef: RefObject<HTMLElement | null>;
  /** Runs first, for what has to close before the focus can go back. */
  onEscape?: () => void;
}

/** A keydown handler: Escape gives the focus back to the trigger, or to the fallback when that is gone. */
export function useEscapeFocusRestore({ getTrigger, fallbackRef, onEscape }: EscapeFocusRestoreOptions) {
  const beganInside = useEscapeOriginCheck();
  return (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isTextEntry(event.target) || !beganInside(event)) return;
    onEscape?.();
    const trigger = getTrigger();
    // In a low window the trigger may have been scrolled out of sight meanwhile.
    if (trigger?.isConnected) trigger.focus();
    else fallbackRef.current?.focus({ preventScroll: true });
  };
}

const isTextEntry = (target: EventTarget) =>
  target instanceof Element && target.closest('input, textarea, [contenteditable="true"]') !== null;
