import { useEffect } from 'react';
import { tabbable } from 'tabbable';
import { ABOVE_DIALOGS, findOpenDialog } from './findOpenDialog';

/**
 * A dialog keeps the focus inside. Notices and a call's card can lie above it, and Tab leads to them after its last control,
 * and after theirs back to its first. Shift+Tab goes the other way.
 */
export function useTabAboveDialog(): void {
  useEffect(() => {
    document.addEventListener('keydown', leadOn);
    return () => document.removeEventListener('keydown', leadOn);
  }, []);
}

function leadOn(event: KeyboardEvent) {
  const dialog = findOpenDialog();
  const focused = document.activeElement;
  if (event.key !== 'Tab' || event.defaultPrevented || !dialog || !focused) return;
  const areas = [dialog, ...document.querySelectorAll<HTMLElement>(ABOVE_DIALOGS)]
    .map((element) => ({ element, stops: tabbable(element) }))
    .filter(({ stops }) => stops.length > 0);
  const index = areas.findIndex(({ element }) => element.contains(focused));
  const area = areas[index];
  if (!area || areas.length === 1) return;

  const ahead = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  if (area.stops.some((stop) => focused.compareDocumentPosition(stop) & ahead)) return;
  event.preventDefault();
  const next = areas.at((index + (event.shiftKey ? -1 : 1)) % areas.length);
  const stop = next?.stops.at(event.shiftKey ? -1 : 0);
  stop?.focus();
  // The stack of notices gives the focus back to where it came from as soon as it loses it.
  if (document.activeElement !== stop) stop?.focus();
}
