/*
 * Wraps its children in a scrolling div whose look is put together from one style class per
 * option. When borderHack is on, useIsOverflowing finds the div by its id, measures it and adds
 * the overflowing class.
 */
import clsx from 'clsx';
import { type ReactNode, type Ref, type UIEventHandler, useEffect, useId, useState } from 'react';
import styles from './ScrollContainer.module.css';

type ScrollContainerProps = {
  id?: string;
  variant?: 'transparent' | 'secondary';
  direction?: 'vertical' | 'horizontal';
  gutter?: 'both-edges' | 'right' | 'only-when-needed';
  smoothScroll?: boolean;
  /** Draws a border beside the content while it overflows. */
  borderHack?: boolean;
  scrollHandler?: UIEventHandler<HTMLDivElement>;
  className?: string;
  children: ReactNode;
  ref?: Ref<HTMLDivElement>;
};

export function ScrollContainer({
  id,
  variant = 'transparent',
  direction = 'vertical',
  gutter = 'both-edges',
  smoothScroll = false,
  borderHack = false,
  scrollHandler,
  className,
  children,
  ref,
}: ScrollContainerProps) {
  const generatedId = useId();
  // The hook below looks this id up in the document, so an id passed in has to be unique there.
  const elementId = id ?? `scrollableDiv_${generatedId}`;
  const isOverflowing = useIsOverflowing(elementId, borderHack);
  return (
    <div
      ref={ref}
      id={elementId}
      // Not only for tests: the shortcut recorder keeps its popover within it.
      data-scroll-container-testid="scroll-container"
      onScroll={scrollHandler}
      className={clsx(
        styles.container,
        styles[variant],
        styles[direction],
        styles[gutter],
        smoothScroll && styles.smooth,
        isOverflowing && styles.overflowing,
        className,
      )}
    >
      {children}
    </div>
  );
}

function useIsOverflowing(elementId: string, isWatched: boolean): boolean {
  const [isOverflowing, setIsOverflowing] = useState(false);
  useEffect(() => {
    // An effect runs after the div is in the document, so the lookup can find it. When nothing is
    // watched this is false, and no observer is made.
    const element = isWatched && document.getElementById(elementId);
    if (!element) return;
    // Only height counts: content of 500 in a box of 300 overflows, content of exactly 300 does
    // not.
    const measure = () => setIsOverflowing(element.scrollHeight > element.clientHeight);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    // Runs on unmount and before the effect starts again, so no old observer goes on setting
    // state.
    return () => observer.disconnect();
  }, [elementId, isWatched]);
  return isOverflowing;
}
