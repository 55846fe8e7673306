import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAppSelector } from '@/renderer/store';

type ListItem = { key: string; isFocusable: boolean };

/** These have arrow keys of their own, or cover the page. */
const LAYERS = '[role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"], [aria-haspopup]';

function isMeantForList(
  { target, defaultPrevented, altKey, ctrlKey, metaKey }: KeyboardEvent,
  list: Element,
) {
  if (defaultPrevented || altKey || ctrlKey || metaKey) return false;
  if (list.closest('[inert], [aria-hidden="true"]')) return false;
  const layer = target instanceof Element && target.closest(LAYERS);
  return !layer || layer.contains(list);
}

/**
 * ArrowUp and ArrowDown, pressed anywhere on the page, walk through a list and stop at its ends.
 * The row at `focusIndex` takes the focus with `useFocusWhen`. Rows report their focus to `setFocusedKey`
 * and the list its blur to `resetFocusIndex`, so that the keys go on from where Tab or the mouse left off.
 * Without a focused row they begin at `getStartIndex`, which in a long list is the first row in view.
 */
export function useListKeyboardFocus(
  items: readonly ListItem[],
  list: RefObject<Element | null>,
  getStartIndex = () => 0,
) {
  const isSlideOverOpen = useAppSelector((state) => state.slideover.currentSlideover !== null);
  // By key, because rows may arrive above the focused one.
  const [focusedKey, setFocusedKey] = useState<string>();
  const focusIndex = focusedKey === undefined ? -1 : items.findIndex(({ key }) => key === focusedKey);

  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    if (isSlideOverOpen || !list.current || !isMeantForList(event, list.current)) return;
    event.preventDefault();
    const from = focusIndex >= 0 ? focusIndex + 1 : getStartIndex();
    const next =
      event.key === 'ArrowUp' && focusIndex >= 0
        ? items.findLast(({ isFocusable }, index) => isFocusable && index < focusIndex)
        : items.find(({ isFocusable }, index) => isFocusable && index >= from);
    if (next) setFocusedKey(next.key);
  });
  useEffect(() => {
    // A dialog stops arrow keys before they reach the document.
    const scope = list.current?.closest('[role="dialog"]') ?? document;
    const listener = (event: Event) => handleKeyDown(event as KeyboardEvent);
    scope.addEventListener('keydown', listener);
    return () => scope.removeEventListener('keydown', listener);
  }, [list]);

  return { focusIndex, setFocusedKey, resetFocusIndex: () => setFocusedKey(undefined) };
}

/** A ref whose element takes the focus, and scrolls into view by the least movement, when `isFocused` turns true. */
export function useFocusWhen<Target extends HTMLElement>(isFocused: boolean) {
  const ref = useRef<Target>(null);
  useEffect(() => {
    if (!isFocused || ref.current === document.activeElement) return;
    ref.current?.focus({ preventScroll: true });
    ref.current?.scrollIntoView({ block: 'nearest' });
  }, [isFocused]);
  return ref;
}
