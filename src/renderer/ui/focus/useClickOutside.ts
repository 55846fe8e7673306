/*
 * Tells clicks inside an element from those outside it with one listener on the document. The
 * listener reads the callbacks from a ref, so callers can pass new functions on each render
 * without it being attached anew.
 */
import { useEffect, useRef } from 'react';

/** Listens while the element is set. Clicks inside one of the ignored elements count as neither. */
export function useClickOutside(
  element: HTMLElement | null | undefined,
  onOutside?: () => void,
  onInside?: () => void,
  ignoreElements: (HTMLElement | null | undefined)[] = [],
) {
  const latest = useRef({ onOutside, onInside, ignoreElements });
  useEffect(() => {
    // Without a dependency list this runs after every render, which keeps the callbacks current.
    latest.current = { onOutside, onInside, ignoreElements };
  });

  useEffect(() => {
    if (!element) return;
    const handleClick = ({ target }: MouseEvent) => {
      const { onOutside, onInside, ignoreElements } = latest.current;
      if (!(target instanceof Element) || ignoreElements.some((ignored) => ignored?.contains(target))) return;
      if (element.contains(target)) onInside?.();
      else onOutside?.();
    };
    document.addEventListener('click', handleClick);
    return () => document.removeEventListener('click', handleClick);
  }, [element]);
}
