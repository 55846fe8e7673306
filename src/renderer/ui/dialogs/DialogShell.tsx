import { Dialog } from '@base-ui/react/dialog';
import clsx from 'clsx';
import { type ReactNode, useId, useRef, useState } from 'react';
import {
  type DialogType,
  hideDialog,
  hideDialogComplete,
  useAppDispatch,
  useDialogState,
} from '@/renderer/store';
import { useTheme } from '../controls/theme/ThemeContext';
import { focusFirstFocusable } from '../focus/focusFirstFocusable';
import styles from './DialogShell.module.css';
import { DialogTitleContext } from './useDialogTitleId';
import { useShellPhase } from './useShellPhase';

/**
 * A `wizard` is opened and closed by the screen that frames it, which takes the focus back itself. The store knows
 * nothing of it.
 */
export type DialogShellType = DialogType | 'wizard';
type DialogCloseReason = 'escape' | 'background';

type DialogShellProps = {
  type: DialogShellType;
  onClose?: (reason: DialogCloseReason) => void;
  animatingOut: boolean;
  /** Whether Escape and a click on the backdrop close the dialog. */
  canCancel?: boolean;
  /** Whether the page below is out of reach meanwhile. */
  isModal?: boolean;
  /** Finds what takes the focus at first; without a find the first control does, and with false nothing. */
  initialFocus?: () => HTMLElement | null | false;
  children: ReactNode;
};

/**
 * What takes the focus when the dialog closes: the control that opened it, or the trigger of the list or menu it was in,
 * or of some radios the one that stays chosen unless the user agrees.
 * The rest is for an opener that has gone from a dialog below, as the focus must not fall behind that, or together with
 * its popover, whose trigger is still there.
 */
function findReturnPlaces(): Element[] {
  const { activeElement } = document;
  const list = activeElement?.closest('[role="listbox"], [role="menu"]');
  const trigger = list && document.querySelector(`[aria-controls="${list.id}"]`);
  const chosenRadio = activeElement?.closest('[role="radiogroup"]')?.querySelector('[aria-checked="true"]');
  const opener = trigger ?? chosenRadio ?? activeElement;
  const area = opener?.closest('[role="dialog"]') ?? opener;
  const places: Element[] = [];
  for (let place = opener; place && area?.contains(place); place = place.parentElement) places.push(place);
  const areaTrigger = area?.id && document.querySelector(`[aria-controls="${area.id}"]`);
  return [...places, ...(areaTrigger ? [areaTrigger] : []), ...((area && returnPlacesOf.get(area)) ?? [])];
}

/** A dialog that takes the place of another leads back to where that one was opened. */
const returnPlacesOf = new WeakMap<Element, Element[]>();

/** The modal frame that every dialog view draws itself in. */
export function DialogShell({
  type,
  onClose,
  animatingOut,
  canCancel = true,
  isModal = true,
  initialFocus,
  children,
}: DialogShellProps) {
  const dispatch = useAppDispatch();
  const theme = useTheme();
  const titleId = useId();
  const phase = useShellPhase(type, animatingOut);
  const popup = useRef<HTMLDivElement>(null);
  // The popup looks for it too late: a field with `autoFocus` has the focus by then.
  const [returnPlaces] = useState(findReturnPlaces);
  const isCovered = useDialogState().confirmDialog !== null && type !== 'confirm';

  function close(_open: boolean, { reason, event }: Dialog.Root.ChangeEventDetails) {
    // A call's card can lie above the dialog, and its keys are its own.
    const isFromAbove = event.target instanceof Element && event.target.closest('[data-above-dialogs]');
    if (!canCancel || isCovered || isFromAbove) return;
    onClose?.(reason === 'escape-key' ? 'escape' : 'background');
    if (type !== 'wizard') dispatch(hideDialog(type));
  }

  function finishClosing(open: boolean) {
    if (!open && phase === 'closing' && type !== 'wizard') dispatch(hideDialogComplete(type));
  }

  function findFinalFocus() {
    if (type === 'wizard') return false;
    const { activeElement, body } = document;
    // Such as the slide-over that the dialog has opened.
    if (activeElement !== body && !popup.current?.contains(activeElement)) return false;
    const opener = returnPlaces.find(({ isConnected }) => isConnected);
    // Nothing had the focus when a reload or a link opened the dialog.
    const place = opener === body ? document.getElementById('main-content') : opener;
    if (!(place instanceof HTMLElement)) return false;
    // The library would also take the focus from what has taken this dialog's place by then, and would go on to the
    // first control of an area that had the focus itself, where a second Enter would press it.
    queueMicrotask(() => {
      if (document.activeElement !== body) return;
      place.focus({ preventScroll: true });
      if (document.activeElement === body) focusFirstFocusable(place);
    });
    return false;
  }

  return (
    <Dialog.Root
      open={phase === 'open'}
      onOpenChange={close}
      onOpenChangeComplete={finishClosing}
      disablePointerDismissal={!canCancel}
      modal={isModal}
    >
      <Dialog.Portal>
        {type !== 'call-rating' && (
          <Dialog.Backdrop forceRender={type === 'wizard'} className={styles.backdrop} data-theme={theme} />
        )}
        <Dialog.Viewport className={clsx(styles.viewport, styles[type])}>
          <Dialog.Popup
            ref={(element) => {
              popup.current = element;
              if (element) returnPlacesOf.set(element, returnPlaces);
            }}
            className={styles.popup}
            data-keeps-page-out={isModal || undefined}
            data-theme={theme}
            aria-labelledby={titleId}
            initialFocus={initialFocus}
            finalFocus={findFinalFocus}
          >
            <DialogTitleContext value={titleId}>{children}</DialogTitleContext>
          </Dialog.Popup>
        </Dialog.Viewport>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
