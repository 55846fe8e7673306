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
import { getPortalRoot } from '../theme/getPortalRoot';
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
  const [portalRoot] = useState(getPortalRoot);
  const [isOpen, setIsOpen] = useState(false);
  const { refs, floatingStyles, context } = useFloating({
    open: isOpen && !disabled,
    onOpenChange: setIsOpen,
    placement,
    middleware: [offsetBy(offset), flip({ padding }), shift({ padding })],
    whileElementsMounted: autoUpdate,
  });
  const { getReferenceProps, getFloatingProps } = useInteractions([
    useHover(context, { enabled: !disabled, delay: { open: delay, close: 0 }, move: false }),
    useDismiss(context),
  ]);
  const { isMounted, styles: fade } = useTransitionStyles(context, { duration: FADE_MS });

  const bubble = isMounted && (
    <div ref={refs.setFloating} className={styles.positioner} style={floatingStyles} {...getFloatingProps()}>
      <div className={clsx(styles.bubble, popoverClassName)} style={fade} data-theme={theme} role="tooltip">
        {content}
      </div>
    </div>
  );
  return (
    <div className={clsx(styles.wrapper, className)} style={style}>
      <div ref={refs.setReference} className={styles.trigger} {...getReferenceProps()}>
        {children}
      </div>
      {usePortal ? <FloatingPortal root={portalRoot}>{bubble}</FloatingPortal> : bubble}
    </div>
  );
}
