import { isTyping } from '@/renderer/core/isTyping';
import { ABOVE_DIALOGS, findOpenDialog } from './findOpenDialog';

const ABOVE_PAGE =
  '[role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"], [data-sonner-toaster]';

/** What lies above the page or beside it, and only borrows the focus. */
const LAYERS = `${ABOVE_PAGE}, [data-borrows-focus]`;

/** Where the focus was last in each layer, the latest at the end: the control, and what it lay in, as that may go too. */
let places: { layer: Element; around: HTMLElement[] }[] = [];

const isGone = (element: Element) =>
  !element.isConnected || element.closest('[inert], :disabled, [data-closed]') !== null;

const canHaveFocus = (element: HTMLElement) =>
  !isGone(element) && (element.tabIndex >= 0 || element.hasAttribute('tabindex'));

function remember({ target, relatedTarget }: FocusEvent): void {
  // The library's guards at both ends of a dialog hand the focus on at once.
  if (!(target instanceof HTMLElement) || target.matches('[data-base-ui-focus-guard]')) return;
  const layer = target.closest(LAYERS) ?? document.documentElement;
  const around: HTMLElement[] = [];
  for (let box: HTMLElement | null = target; box && layer.contains(box); box = box.parentElement)
    around.push(box);
  places = [...places.filter((place) => place.layer !== layer && place.layer.isConnected), { layer, around }];

  // A dialog keeps the focus off the page below. A call's card and notices can lie above it.
  const dialog = target.closest('#root') && !target.closest(ABOVE_DIALOGS) && findOpenDialog();
  if (!dialog) return;
  const wasInside = relatedTarget instanceof HTMLElement && dialog.contains(relatedTarget);
  (wasInside ? relatedTarget : dialog).focus({ preventScroll: true });
}

/**
 * For whatever closes while it has the focus: leads back to where that was in the layer below or, where the control has gone
 * too, to the area around it. Whoever has gone on elsewhere is left there.
 */
export function returnFocus(closing?: Element | null): void {
  const { activeElement, body } = document;
  if (activeElement !== body && !closing?.contains(activeElement)) return;
  // A dialog that has just opened takes it itself.
  const dialog = findOpenDialog();
  if (dialog && !places.some(({ layer }) => layer === dialog)) return;
  for (const { layer, around } of places.toReversed()) {
    if (layer === closing || isGone(layer)) continue;
    // A radio that wasn't chosen after all leaves it to the one that is.
    const chosen = around[0]
      ?.closest('[role="radiogroup"]')
      ?.querySelector<HTMLElement>('[aria-checked="true"]');
    const place = chosen ?? around.find(canHaveFocus);
    place?.focus({ preventScroll: true });
    if (place && document.activeElement === place) return;
  }
  document.getElementById('main-content')?.focus({ preventScroll: true });
}

/** By somebody who types, fills in a form or chooses something, and has to be left there. */
export const isFocusTaken = (): boolean =>
  isTyping() || !!document.activeElement?.closest(`${ABOVE_PAGE}, form`);

/** For an area that comes by itself, such as a call's card: where the focus is taken, it gets it once that closes. */
export function offerFocus(area: HTMLElement | null): void {
  if (!area || area.contains(document.activeElement)) return;
  if (isFocusTaken()) {
    places = places.filter(({ layer }) => layer !== area);
    places.splice(-1, 0, { layer: area, around: [area] });
  } else area.focus({ preventScroll: true });
}

/** Tells a dialog of the library that the focus is led back from here, once it has gone. */
export function returnFocusLater(): false {
  queueMicrotask(returnFocus);
  return false;
}

/** What has the focus may also go by itself, as a deleted call does, and Tab would start over at the top of the page. */
function rescue(): void {
  const last = places.at(-1)?.around[0];
  if (last && isGone(last)) returnFocus();
}
/** Others return the focus in the next frame. */
const rescueSoon = () => requestAnimationFrame(() => requestAnimationFrame(rescue));

/** From the start of the app on. */
export function rememberFocus(): () => void {
  const onFocusOut = ({ relatedTarget }: FocusEvent) => {
    if (!relatedTarget) rescueSoon();
  };
  // Firefox reports no end of the focus when its control is taken out of the page.
  const removals = new MutationObserver(() => {
    const control = places.at(-1)?.around[0];
    if (control?.isConnected === false && document.activeElement === document.body) rescueSoon();
  });
  document.addEventListener('focusin', remember);
  document.addEventListener('focusout', onFocusOut);
  removals.observe(document, { childList: true, subtree: true });
  return () => {
    document.removeEventListener('focusin', remember);
    document.removeEventListener('focusout', onFocusOut);
    removals.disconnect();
  };
}
