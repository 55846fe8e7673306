import { isTextField, isTyping } from '@/renderer/core/isTyping';
import { ABOVE_DIALOGS, findOpenDialog } from './findOpenDialog';
import { focusFirstFocusable } from './focusFirstFocusable';

const ABOVE_PAGE =
  '[role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"], [data-sonner-toaster]';

/** What lies above the page or beside it, and only borrows the focus. */
const LAYERS = `${ABOVE_PAGE}, [data-borrows-focus]`;

const DIALOG = '[data-keeps-page-out]';

/** Such an item of a list can be deleted, and then leaves the focus to the one that takes its place. */
const ITEM = '[data-leaves-focus]';
const listItems = (list: Element) => [...list.querySelectorAll(`:scope > ${ITEM}`)];

interface Place {
  layer: Element;
  /** The control, and what it lay in, as that may go too. */
  around: HTMLElement[];
  /** With the positions of the item in its list and of the control in the item. */
  item?: { list: Element; position: number; control: number };
}

/** Where the focus was last in each layer, the latest at the end. */
let places: Place[] = [];

const isGone = (element: Element) =>
  !element.isConnected || element.closest('[inert], :disabled, [data-closed]') !== null;

const canHaveFocus = (element: HTMLElement) =>
  !isGone(element) && (element.tabIndex >= 0 || element.hasAttribute('tabindex'));

/** A click beside all controls of a dialog puts the focus on the whole of it too. */
let isClicking = false;
function onMouseDown(): void {
  isClicking = true;
  setTimeout(() => {
    isClicking = false;
  });
}

function findItem(control: Element): Place['item'] {
  const item = control.closest(ITEM);
  const list = item?.parentElement;
  if (!list) return undefined;
  const controls = [...item.querySelectorAll('*')];
  return { list, position: listItems(list).indexOf(item), control: controls.indexOf(control) };
}

function remember({ target, relatedTarget }: FocusEvent): void {
  // The library's guards at both ends of a dialog hand the focus on at once.
  if (!(target instanceof HTMLElement) || target.matches('[data-base-ui-focus-guard]')) return;
  const layer = target.closest(LAYERS) ?? document.documentElement;
  // The library puts it on the whole dialog when a control or a menu in there goes, also from a question above.
  const known = !isClicking && target.matches(DIALOG) && places.find((place) => place.layer === layer);
  if (!known) {
    const around: HTMLElement[] = [];
    for (let box: HTMLElement | null = target; box && layer.contains(box); box = box.parentElement)
      around.push(box);
    places = places.filter((place) => place.layer !== layer && place.layer.isConnected);
    places.push({ layer, around, item: findItem(target) });
  }

  // A dialog keeps the focus off all below. A call's card and notices can lie above it.
  const dialog = target.closest(`#root, ${DIALOG}`) && !target.closest(ABOVE_DIALOGS) && findOpenDialog();
  if (!dialog) return;
  if (dialog.contains(target)) {
    if (known) enter(known);
    return;
  }
  const wasInside = relatedTarget instanceof HTMLElement && dialog.contains(relatedTarget);
  (wasInside ? relatedTarget : dialog).focus({ preventScroll: true });
}

/** False where nothing of it can have the focus any more. */
function enter({ around, item }: Place): boolean {
  const control = around[0]!;
  // Whoever types in an item that a colleague deletes would go on typing in the next one.
  if (item?.list.isConnected && !control.isConnected && !isTextField(control)) {
    const items = listItems(item.list);
    const next = items[item.position] ?? items.at(-1);
    next?.querySelectorAll<HTMLElement>('*')[item.control]?.focus();
    if (next?.contains(document.activeElement) || focusFirstFocusable(next ?? item.list)) return true;
  }
  // A radio that wasn't chosen after all leaves it to the one that is.
  const chosen = control.closest('[role="radiogroup"]')?.querySelector<HTMLElement>('[aria-checked="true"]');
  const place = chosen ?? around.find(canHaveFocus);
  place?.focus({ preventScroll: true });
  return !!place && document.activeElement === place;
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
  for (const place of places.toReversed()) {
    if (place.layer !== closing && !isGone(place.layer) && enter(place)) return;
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

/** For what gives way to another control: that gets the focus too, now or when it comes back from the layer above. */
export function passFocus(leaving: Element, next: HTMLElement): void {
  if (leaving.contains(document.activeElement)) next.focus({ preventScroll: true });
  for (const { around } of places) if (leaving.contains(around[0]!)) around[0] = next;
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
  document.addEventListener('mousedown', onMouseDown, true);
  document.addEventListener('focusin', remember);
  document.addEventListener('focusout', onFocusOut);
  removals.observe(document, { childList: true, subtree: true });
  return () => {
    document.removeEventListener('mousedown', onMouseDown, true);
    document.removeEventListener('focusin', remember);
    document.removeEventListener('focusout', onFocusOut);
    removals.disconnect();
  };
}
