import { type RefObject, useEffect, useState } from 'react';
import { wait } from '@/renderer/core/waiting';

type Side = 'left' | 'right';

const NAME_PX = 150;

/**
 * The side to which the card steps when it hides what the keyboard has led to: a header can't be scrolled clear of it, and in a
 * low window nothing can. In a wide page it reaches the middle from neither side, so the one without the focus always helps.
 */
export function useSideStep(
  place: RefObject<HTMLElement | null>,
  home: 'middle' | 'corner' | 'besideSlideOver',
): Side | undefined {
  const [side, setSide] = useState<Side>();
  const [lastHome, setLastHome] = useState(home);
  if (home !== lastHome) {
    setLastHome(home);
    setSide(undefined);
  }

  useEffect(() => {
    const findHalf = (x: number): Side => {
      const page = place.current?.offsetParent?.getBoundingClientRect();
      return page && x < page.x + page.width / 2 ? 'left' : 'right';
    };
    const giveWay = async () => {
      const card = place.current;
      const focused = document.activeElement;
      if (!card || !focused?.matches(':focus-visible') || card.contains(focused)) return;
      // A note grows there as it is written.
      if (home === 'besideSlideOver' && focused.closest('[data-slide-over]')) return setSide(undefined);
      // The browser scrolls to it only now, and the card may be on its way.
      await wait(0);
      await Promise.allSettled(card.getAnimations().map(({ finished }) => finished));
      if (focused !== document.activeElement) return;
      const { x, y, width, height } = focused.getBoundingClientRect();
      // A wide row begins with the name that it is about.
      const start = x + Math.min(width / 2, NAME_PX);
      const isHidden = card.contains(document.elementFromPoint(start, y + height / 2));
      if (isHidden) setSide(findHalf(start) === 'left' ? 'right' : 'left');
    };
    // Whoever goes on with the mouse in the half that it lies in needs what it hides there. A click in the other half must not
    // bring it below the pointer, where the next one would press a button of it. The click of a key has no detail.
    const goHome = ({ target, detail, clientX }: MouseEvent) => {
      if (home === 'middle' || detail === 0 || place.current?.contains(target as Node)) return;
      setSide((current) => (current === findHalf(clientX) ? undefined : current));
    };
    void giveWay();
    document.addEventListener('focusin', giveWay);
    document.addEventListener('click', goHome, true);
    return () => {
      document.removeEventListener('focusin', giveWay);
      document.removeEventListener('click', goHome, true);
    };
  }, [place, home]);

  return side;
}
