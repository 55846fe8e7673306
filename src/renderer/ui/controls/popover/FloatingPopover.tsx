/*
 * Shows a panel beside a trigger that the caller draws. Base UI's dialog handles opening, closing
 * and the focus, while Floating UI works out the position; both hang on the same panel element. A
 * change of the open state, be it by the trigger, Escape, the content or a dialog that opens
 * elsewhere, goes through changeOpen, which keeps the position, the state and the caller in step.
 */
import { Dialog } from '@base-ui/react/dialog';
import {
  autoUpdate,
  flip,
  offset as offsetBy,
  type Placement,
  shift,
  size,
  useFloating,
} from '@floating-ui/react';
import clsx from 'clsx';
import { type HTMLAttributes, type ReactNode, type Ref, useId, useRef, useState } from 'react';
import { useDialogOpening } from '../../dialogs/useDialogOpening';
import { returnFocusLater } from '../../focus/focusMemory';
import { type Theme, useTheme } from '../theme/ThemeContext';
import styles from './FloatingPopover.module.css';

type Close = () => void;

type FloatingPopoverProps = {
  id?: string;
  /** Draws the trigger, which must take the reference and the properties. */
  renderTrigger: (
    setReference: Ref<HTMLButtonElement> | undefined,
    triggerProps: HTMLAttributes<HTMLElement>,
  ) => ReactNode;
  /**
   * As a function it gets a `close` for its own buttons, which reports to `onOpen` as well.
   */
  content: ReactNode | ((close: Close) => ReactNode);
  placement?: Placement;
  offset?: number;
  padding?: number;
  onOpen?: (isOpen: boolean) => void;
  ariaLabel?: string;
  ariaLabelledBy?: string;
  popoverClassName?: string;
  className?: string;
  /**
   * Mounts the panel in the document's body; otherwise it stays inside this component's container.
   */
  usePortal?: boolean;
  themeOverride?: Theme;
};

/** In a small window the panel scrolls, not the page. */
const fitRoom = (padding: number) =>
  size({
    padding,
    // With the trigger 300 px below the window's top, an offset of 10 and a padding of 8, a panel
    // above it may be 300 - 10 - 8 = 282 px high. Written to the element directly, as
    // `floatingStyles` sets only the position.
    apply({ availableWidth, availableHeight, elements }) {
      Object.assign(elements.floating.style, {
        maxWidth: `${availableWidth}px`,
        maxHeight: `${availableHeight}px`,
      });
    },
  });

/** A panel that a click on its trigger opens and that holds the focus while it is open. */
export function FloatingPopover({
  renderTrigger,
  content,
  placement = 'top',
  offset,
  padding = 8,
  onOpen,
  ariaLabel,
  ariaLabelledBy,
  popoverClassName,
  className,
  usePortal = false,
  themeOverride,
}: FloatingPopoverProps) {
  const theme = useTheme();
  const panelId = useId();
  const container = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // The order of the middleware counts: the gap first, then the flip to the other side and the
  // shift along the edge, and last the room that is left at the final place.
  const { refs, floatingStyles } = useFloating({
    open: isOpen,
    placement,
    middleware: [offsetBy(offset || 10), flip({ padding }), shift({ padding }), fitRoom(padding)],
    whileElementsMounted: autoUpdate,
  });

  const changeOpen = (open: boolean) => {
    // Not sooner: it is kept in a state, and a closed popover would have the whole page drawn twice at the start.
    if (open) refs.setReference(trigger.current);
    setIsOpen(open);
    onOpen?.(open);
  };
  // A closed popover has no change to report, hence the check.
  useDialogOpening(() => {
    if (isOpen) changeOpen(false);
  });

  // The focus trap keeps Tab inside the panel, yet the page behind it can still scroll and take
  // clicks.
  return (
    <div ref={container} className={clsx(styles.container, className)}>
      <Dialog.Root open={isOpen} onOpenChange={changeOpen} modal="trap-focus">
        <Dialog.Trigger ref={trigger} render={({ ref, ...props }) => <>{renderTrigger(ref, props)}</>} />
        <Dialog.Portal container={usePortal ? undefined : container}>
          <Dialog.Popup
            ref={refs.setFloating}
            id={panelId}
            finalFocus={returnFocusLater}
            data-theme={themeOverride ?? theme}
            aria-label={ariaLabel}
            aria-labelledby={ariaLabelledBy}
            className={clsx(styles.panel, popoverClassName)}
            style={floatingStyles}
          >
            {typeof content === 'function' ? content(() => changeOpen(false)) : content}
          </Dialog.Popup>
        </Dialog.Portal>
      </Dialog.Root>
    </div>
  );
}
