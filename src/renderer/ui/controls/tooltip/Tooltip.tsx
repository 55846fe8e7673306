import {
  autoUpdate,
  FloatingPortal,
  flip,
  offset as offsetBy,
  type Placement,
  shift,
  useDismiss,
  useFloating,
  useHover,
  useInteractions,
  useTransitionStyles,
} from '@floating-ui/react';
import clsx from 'clsx';
import { type CSSProperties, type ReactNode, useState } from 'react';
import { portalRoot } from '../theme/getPortalRoot';
import { useTheme } from '../theme/ThemeContext';
import styles from './Tooltip.module.css';

export type TooltipProps = {
  content: ReactNode;
  children: ReactNode;
  placement?: Placement;
  offset?: number;
  padding?: number | { top?: number; right?: number; bottom?: number; left?: number };
  delay?: number;
  disabled?: boolean;
  usePortal?: boolean;
  className?: string;
  style?: CSSProperties;
  popoverClassName?: string;
};

const FADE_MS = 120;

export function Tooltip({
  content,
  children,
  placement = 'top',
  offset = 10,
  padding,
  delay = 500,
  disabled = false,
  usePortal = false,
  className,
  style,
  popoverClassName,
}: TooltipProps) {
  const theme = useTheme();
  const [isOpen, setIsOpen] = useState(false);
  // The pointer isn't followed while disabled, so an open bubble mustn't come back later.
  if (disabled && isOpen) setIsOpen(false);
  const { refs, floatingStyles, context } = useFloating({
    open: isOpen,
    onOpenChange: setIsOpen,
    placement,
    middleware: [offsetBy(offset), flip({ padding }), shift({ padding })],
    whileElementsMounted: autoUpdate,
  });
  const { getReferenceProps, getFloatingProps } = useInteractions([
    useHover(context, { enabled: !disabled, delay: { open: delay, close: 0 }, move: false }),
    useDismiss(context, { referencePress: true }),
  ]);
  const { isMounted, styles: fade } = useTransitionStyles(context, { duration: FADE_MS });

  const bubble = isMounted && (
    <span ref={refs.setFloating} className={styles.positioner} style={floatingStyles} {...getFloatingProps()}>
      <span className={clsx(styles.bubble, popoverClassName)} style={fade} data-theme={theme} role="tooltip">
        {content}
      </span>
    </span>
  );
  return (
    <span className={clsx(styles.wrapper, className)} style={style}>
      <span ref={refs.setReference} className={styles.trigger} {...getReferenceProps()}>
        {children}
      </span>
      {usePortal && bubble ? <FloatingPortal root={portalRoot}>{bubble}</FloatingPortal> : bubble}
    </span>
  );
}
