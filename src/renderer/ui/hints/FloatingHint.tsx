/*
 * Draws its children in a themed box with an arrow, placed beside a reference element. The box is
 * in the page from the first render, so it can be measured and positioned, but it stays
 * transparent and inert until a five-second timer has run. Unmounting before then means the hint
 * was never seen.
 */
import {
  arrow,
  autoUpdate,
  FloatingArrow,
  flip,
  offset,
  type Placement,
  shift,
  useFloating,
} from '@floating-ui/react';
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { Theme } from '../controls/theme/ThemeContext';
import { useTimeout } from '../hooks/useTimeout';
import styles from './FeatureHint.module.css';

const APPEARS_AFTER_MS = 5000;

type FloatingHintProps = {
  referenceElement?: RefObject<HTMLElement | null>;
  placement: Placement;
  zIndex?: number;
  theme: Theme;
  children: ReactNode;
};

/** Points at an element, once the user has had time to look around. */
export function FloatingHint({ referenceElement, placement, zIndex, theme, children }: FloatingHintProps) {
  const arrowElement = useRef<SVGSVGElement>(null);
  const [hasAppeared, setHasAppeared] = useState(false);
  useTimeout(() => setHasAppeared(true), APPEARS_AFTER_MS);

  // The middleware runs in order: the arrow comes last because it needs the coordinates that
  // flipping and shifting have settled.
  const { refs, floatingStyles, context } = useFloating({
    placement,
    middleware: [offset(18), flip(), shift({ padding: 10 }), arrow({ element: arrowElement, padding: 8 })],
    whileElementsMounted: autoUpdate,
  });
  // The ref is read after the commit, not during render. A later change of its `current` alone
  // doesn't run this again.
  useLayoutEffect(() => refs.setReference(referenceElement?.current ?? null), [refs, referenceElement]);

  return (
    <div
      ref={refs.setFloating}
      data-theme={theme}
      inert={!hasAppeared}
      className={styles.floating}
      style={{ ...floatingStyles, zIndex, opacity: hasAppeared ? 1 : 0 }}
    >
      <div className={styles.hint}>{children}</div>
      <FloatingArrow
        ref={arrowElement}
        context={context}
        width={16}
        height={12}
        tipRadius={3}
        className={styles.arrow}
      />
    </div>
  );
}
