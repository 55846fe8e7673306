import { type RefObject, useEffect, useState } from 'react';
import { wait } from '@/renderer/core/waiting';
import type { CallOverlayState } from './callOverlayState';

/**
 * The side to which the card steps when it hides what the keyboard has led to: a header can't be scrolled clear of it, and in a
 * low window nothing can. In a wide page it reaches the middle from neither side, so the one without the focus always helps.
 */
export function useSideStep(
  place: RefObject<HTMLElement | null>,
  overlayState: CallOverlayState,
): 'left' | 'right' | undefined {
  const [side, setSide] = useState<'left' | 'right'>();

  useEffect(() => {
    const follow = async ({ target }: FocusEvent) => {
      const card = place.current;
      if (!card || !(target instanceof Element) || card.contains(target)) return;
      if (!target.matches(':focus-visible')) return;
      // The browser scrolls to it only now, and the card may be on its way.
      await wait(0);
      const page = card.offsetParent;
      if (!page) return;
      await Promise.allSettled(card.getAnimations().map(({ finished }) => finished));
      if (target !== document.activeElement) return;
      const { left, right, top, bottom } = target.getBoundingClientRect();
      const isHidden = [left + 1, right - 1].every((x) =>
        card.contains(document.elementFromPoint(x, (top + bottom) / 2)),
      );
      const { x, width } = page.getBoundingClientRect();
      if (isHidden) setSide((left + right) / 2 < x + width / 2 ? 'right' : 'left');
    };
    document.addEventListener('focusin', follow);
    return () => document.removeEventListener('focusin', follow);
  }, [place]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each state has its own place, where the card starts
  useEffect(() => setSide(undefined), [overlayState]);

  return side;
}
