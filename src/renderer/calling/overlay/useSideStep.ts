import { type RefObject, useEffect, useState } from 'react';
import { wait } from '@/renderer/core/waiting';
import { isTyping } from '@/renderer/ui';

/**
 * The side to which the card steps when it hides what the keyboard has led to: a header can't be scrolled clear of it, and in a
 * low window nothing can. In a wide page it reaches the middle from neither side, so the one without the focus always helps.
 */
export function useSideStep(
  place: RefObject<HTMLElement | null>,
  isRinging: boolean,
  hasSlideOver: boolean,
): 'left' | 'right' | undefined {
  const [side, setSide] = useState<'left' | 'right'>();

  useEffect(() => {
    const follow = async ({ target }: FocusEvent) => {
      const card = place.current;
      if (!card || !(target instanceof Element) || card.contains(target)) return;
      if (!target.matches(':focus-visible')) return;
      // Its own place is beside the slide-over, where a note grows as it is written.
      if (!isRinging && target.closest('[data-slide-over]')) return setSide(undefined);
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
    // Whoever goes on with the mouse may need what it hides there. The click of a key has no detail.
    const goBack = ({ target, detail }: MouseEvent) => {
      const isOutside = target instanceof Element && !place.current?.contains(target);
      if (isOutside && detail > 0 && !isTyping()) setSide(undefined);
    };
    document.addEventListener('focusin', follow);
    document.addEventListener('click', goBack, true);
    return () => {
      document.removeEventListener('focusin', follow);
      document.removeEventListener('click', goBack, true);
    };
  }, [place, isRinging]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each gives the card another place, where it starts
  useEffect(() => setSide(undefined), [isRinging, hasSlideOver]);

  return side;
}
