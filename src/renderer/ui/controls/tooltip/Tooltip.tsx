/*
 * Shows a bubble beside its children once the pointer has stayed on them for a delay. The outer
 * component owns the timer and the open state, driven by native listeners on the trigger span. The
 * inner one places the bubble with Floating UI, fades it and reports a dismissal back through
 * `setIsOpen`. It is mounted at the first opening and then stays, which lets it fade out and open
 * again.
 */
import {
  autoUpdate,
  FloatingPortal,
  flip,
  offset as offsetBy,
  type Placement,
  shift,
  useDismiss,
  useFloating,
  useInteractions,
  useTransitionStyles,
} from '@floating-ui/react';
import clsx from 'clsx';
import {
  type CSSProperties,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { PortalRootContext } from '../theme/getPortalRoot';
import { useTheme } from '../theme/ThemeContext';
import styles from './Tooltip.module.css';

type TooltipProps = {
  content: ReactNode;
  children: ReactNode;
  placement?: Placement;
  offset?: number;
  padding?: number | { top?: number; right?: number; bottom?: number; left?: number };
  delay?: number;
  disabled?: boolean;
  usePortal?: boolean;
  /** For a large area: the bubble keeps beside the pointer. */
  followsPointer?: boolean;
  className?: string;
  style?: CSSProperties;
  popoverClassName?: string;
};

/**
 * Also the time for which a closed bubble stays in the DOM.
 */
const FADE_MS = 120;

export function Tooltip({
  content,
  children,
  delay = 500,
  disabled = false,
  className,
  style,
  ...bubble
}: TooltipProps) {
  const trigger = useRef<HTMLSpanElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Screens are full of tooltips, and hardly any is ever looked at: what places them is mounted for those.
  const [isUsed, setIsUsed] = useState(false);

  useEffect(() => {
    const element = trigger.current;
    // Without listeners a disabled tooltip can't open; one that was open has been closed by the
    // cleanup of the previous run.
    if (!element || disabled) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Serves a waiting tooltip as well as an open one: with a delay of 500, leaving after 300 ms
    // cancels the timer and nothing is ever mounted.
    const close = () => {
      clearTimeout(timer);
      setIsOpen(false);
    };
    const open = () => {
      setIsUsed(true);
      setIsOpen(true);
    };
    const wait = ({ pointerType }: PointerEvent) => {
      // A touch also fires `pointerenter`, but there is no hovering to wait for.
      if (pointerType !== 'touch') timer = setTimeout(open, delay);
    };
    // Not through React, which would also report the layers that the children open elsewhere.
    element.addEventListener('pointerenter', wait);
    element.addEventListener('pointerleave', close);
    // A press closes the bubble or stops the wait, and the pointer has to leave and enter again
    // before it can open.
    element.addEventListener('pointerdown', close);
    // Runs on unmount and whenever `delay` or `disabled` changes, so no timer outlives the
    // listeners it came from.
    return () => {
      close();
      element.removeEventListener('pointerenter', wait);
      element.removeEventListener('pointerleave', close);
      element.removeEventListener('pointerdown', close);
    };
  }, [delay, disabled]);

  return (
    <span className={clsx(styles.wrapper, className)} style={style}>
      <span ref={trigger} className={styles.trigger}>
        {children}
      </span>
      {isUsed && (
        <Bubble {...bubble} trigger={trigger} isOpen={isOpen} setIsOpen={setIsOpen}>
          {content}
        </Bubble>
      )}
    </span>
  );
}

type BubbleProps = Pick<
  TooltipProps,
  'children' | 'placement' | 'offset' | 'padding' | 'usePortal' | 'followsPointer' | 'popoverClassName'
> & {
  trigger: RefObject<HTMLSpanElement | null>;
  isOpen: boolean;
  setIsOpen: (isOpen: boolean) => void;
};

function Bubble({
  trigger,
  isOpen,
  setIsOpen,
  placement = 'top',
  offset = 10,
  padding,
  usePortal = false,
  followsPointer = false,
  popoverClassName,
  children,
}: BubbleProps) {
  const theme = useTheme();
  // The trigger can be read during render because it is already in the DOM: this component is
  // mounted by an event on that very element. `autoUpdate` follows scrolling and resizing while
  // the bubble is mounted.
  const { refs, floatingStyles, context } = useFloating({
    open: isOpen,
    onOpenChange: setIsOpen,
    placement,
    elements: { reference: trigger.current },
    middleware: [
      offsetBy(offset),
      // In a narrow window neither side of a wide row has room: then it goes above or below. Near a corner it shifts.
      flip({ padding, crossAxis: false, fallbackAxisSideDirection: 'start' }),
      shift({ padding }),
    ],
    whileElementsMounted: autoUpdate,
  });
  useEffect(() => {
    const element = trigger.current;
    if (!element || !followsPointer) return;
    // Replaces the trigger as the point of reference with a rectangle of no width or height at the
    // pointer. Offset, flip and shift then work from there.
    const follow = ({ clientX, clientY }: PointerEvent) =>
      refs.setPositionReference({ getBoundingClientRect: () => new DOMRect(clientX, clientY) });
    element.addEventListener('pointermove', follow);
    return () => element.removeEventListener('pointermove', follow);
  }, [trigger, followsPointer, refs]);
  const root = useContext(PortalRootContext);
  const { getFloatingProps } = useInteractions([useDismiss(context)]);
  const { isMounted, styles: fade } = useTransitionStyles(context, { duration: FADE_MS });
  // Has to come after all hooks. `isMounted` stays true through the fade-out, so closing doesn't
  // cut it short.
  if (!isMounted) return null;

  // Position and fade sit on separate elements, so neither set of styles can overwrite the other.
  const bubble = (
    <span ref={refs.setFloating} className={styles.positioner} style={floatingStyles} {...getFloatingProps()}>
      <span className={clsx(styles.bubble, popoverClassName)} style={fade} data-theme={theme} role="tooltip">
        {children}
      </span>
    </span>
  );
  // In both cases the bubble lies outside the trigger span, so moving the pointer onto it counts
  // as leaving the trigger.
  return usePortal ? <FloatingPortal root={root}>{bubble}</FloatingPortal> : bubble;
}
