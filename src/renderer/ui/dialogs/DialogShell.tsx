import { Dialog } from '@base-ui/react/dialog';
import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
import {
  type DialogType,
  hideDialog,
  hideDialogComplete,
  useAppDispatch,
  useDialogState,
} from '@/renderer/store';
import { useTheme } from '../controls/theme/ThemeContext';
import { returnFocusLater } from '../focus/focusMemory';
import styles from './DialogShell.module.css';
import { DialogTitleContext } from './useDialogTitleId';
import { useShellPhase } from './useShellPhase';

/** A `wizard` is opened and closed by the screen that frames it. The store knows nothing of it. */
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
            className={styles.popup}
            data-keeps-page-out={isModal || undefined}
            data-theme={theme}
            aria-labelledby={titleId}
            initialFocus={initialFocus}
            finalFocus={returnFocusLater}
          >
            <DialogTitleContext value={titleId}>{children}</DialogTitleContext>
          </Dialog.Popup>
        </Dialog.Viewport>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
