import { Dialog } from '@base-ui/react/dialog';
import {
  autoUpdate,
  flip,
  offset as offsetBy,
  type Padding,
  type Placement,
  shift,
  useFloating,
} from '@floating-ui/react';
import clsx from 'clsx';
import { type HTMLAttributes, type ReactNode, type Ref, useRef, useState } from 'react';
import { useDialogOpening } from '../../dialogs/useDialogOpening';
import { type Theme, useTheme } from '../theme/ThemeContext';
import styles from './FloatingPopover.module.css';

type Close = (returnFocus?: boolean) => void;

type FloatingPopoverProps = {
  id?: string;
  /** Draws the trigger, which must take the reference and the properties. */
  renderTrigger: (
    setReference: Ref<HTMLButtonElement> | undefined,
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
  const container = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const returnFocus = useRef(true);
  const { refs, floatingStyles } = useFloating({
    open: isOpen,
    placement,
    middleware: [offsetBy(offset || 10), flip({ padding }), shift({ padding })],
    whileElementsMounted: autoUpdate,
  });

  const changeOpen = (open: boolean) => {
    if (open) {
      // Not sooner: it is kept in a state, and a closed popover would have the whole page drawn twice at the start.
      refs.setReference(trigger.current);
      returnFocus.current = true;
    }
    setIsOpen(open);
    onOpen?.(open);
  };
  const close: Close = (shouldReturnFocus = true) => {
    returnFocus.current = shouldReturnFocus;
    changeOpen(false);
  };

  useDialogOpening(() => {
    if (isOpen) changeOpen(false);
  });

  return (
    <div ref={container} className={clsx(styles.container, className)}>
      <Dialog.Root open={isOpen} onOpenChange={changeOpen} modal="trap-focus">
        <Dialog.Trigger ref={trigger} render={({ ref, ...props }) => <>{renderTrigger(ref, props)}</>} />
        <Dialog.Portal container={usePortal ? undefined : container}>
          <Dialog.Popup
            ref={refs.setFloating}
            finalFocus={() => returnFocus.current}
            data-theme={themeOverride ?? theme}
            aria-label={ariaLabel}
            aria-labelledby={ariaLabelledBy}
            className={clsx(styles.panel, popoverClassName)}
            style={floatingStyles}
          >
            {typeof content === 'function' ? content(close) : content}
          </Dialog.Popup>
        </Dialog.Portal>
      </Dialog.Root>
    </div>
  );
}
