import {
  autoUpdate,
  FloatingFocusManager,
  FloatingPortal,
  flip,
  offset as offsetBy,
  type Padding,
  type Placement,
  shift,
  useClick,
  useDismiss,
  useFloating,
  useInteractions,
  useRole,
  useTransitionStyles,
} from '@floating-ui/react';
import clsx from 'clsx';
import { type HTMLAttributes, type ReactNode, useRef, useState } from 'react';
import { useDialogOpening } from '../../dialogs/useDialogOpening';
import { type Theme, useTheme } from '../theme/ThemeContext';
import styles from './FloatingPopover.module.css';

type Close = (returnFocus?: boolean) => void;

type FloatingPopoverProps = {
  id?: string;
  /** Draws the trigger, which must take the reference and the properties. */
  renderTrigger: (
    setReference: (element: HTMLElement | null) => void,
    triggerProps: HTMLAttributes<HTMLElement>,
  ) => ReactNode;
  content: ReactNode | ((close: Close) => ReactNode);
  placement?: Placement;
  offset?: number;
  padding?: Padding;
  onOpen?: (isOpen: boolean) => void;
  ariaLabel?: string;
  ariaLabelledBy?: string;
  popoverClassName?: string;
  className?: string;
  usePortal?: boolean;
  themeOverride?: Theme;
};

const FADE_MS = 120;

/** A panel that a click on its trigger opens and that holds the focus while it is open. */
export function FloatingPopover({
  renderTrigger,
  content,
  placement = 'top',
  offset,
  padding,
  onOpen,
  ariaLabel,
  ariaLabelledBy,
  popoverClassName,
  className,
  usePortal = false,
  themeOverride,
}: FloatingPopoverProps) {
  const theme = useTheme();
  const trigger = useRef<HTMLElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [returnFocus, setReturnFocus] = useState(true);

  const changeOpen = (open: boolean) => {
    if (open) {
      // Not sooner: it is kept in a state, and a closed popover would have the whole page drawn twice at the start.
      refs.setReference(trigger.current);
      setReturnFocus(true);
    }
    setIsOpen(open);
    onOpen?.(open);
  };
  const close: Close = (shouldReturnFocus = true) => {
    setReturnFocus(shouldReturnFocus);
    changeOpen(false);
  };

  useDialogOpening(() => {
    if (isOpen) changeOpen(false);
  });

  const { refs, floatingStyles, context } = useFloating({
    open: isOpen,
    onOpenChange: changeOpen,
    placement,
    middleware: [offsetBy(offset || 10), flip({ padding }), shift({ padding })],
    whileElementsMounted: autoUpdate,
  });
  const { getReferenceProps, getFloatingProps } = useInteractions([
    useClick(context),
    useDismiss(context),
    useRole(context),
  ]);
  // Stays mounted for one render after closing, in which the focus manager learns whether to return the focus.
  const { isMounted, styles: fade } = useTransitionStyles(context, { duration: { open: FADE_MS, close: 0 } });

  const panel = isMounted && (
    <FloatingFocusManager context={context} returnFocus={returnFocus}>
      <div
        ref={refs.setFloating}
        role="dialog"
        data-theme={themeOverride ?? theme}
        aria-label={ariaLabel}
        aria-labelledby={ariaLabelledBy}
        className={clsx(styles.panel, popoverClassName)}
        style={{ ...floatingStyles, ...fade }}
        {...getFloatingProps()}
      >
        {typeof content === 'function' ? content(close) : content}
      </div>
    </FloatingFocusManager>
  );
  return (
    <div className={clsx(styles.container, className)}>
      {renderTrigger((element) => {
        trigger.current = element;
      }, getReferenceProps())}
      {usePortal && panel ? <FloatingPortal>{panel}</FloatingPortal> : panel}
    </div>
  );
}
