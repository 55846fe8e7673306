import { type RefObject, useEffect, useRef, useState } from 'react';
import { wait, whenIdle } from '@/renderer/core/waiting';
import { findStart } from '@/renderer/ui';

type Side = 'left' | 'middle' | 'right';

const SIDES: Side[] = ['right', 'left', 'middle'];
const MARGIN_PX = 8;
const ROOM_LIMIT_MS = 500;

/**
 * The side to which the card steps when it hides what the keyboard has led to: a header can't be scrolled clear of it, and in a
 * low window nothing can. Where it can, it also leaves free what had the focus before: a list's rows have a name at one end and
 * buttons at the other, and it would change sides with every Tab.
 */
export function useSideStep(
  place: RefObject<HTMLElement | null>,
  home: 'middle' | 'corner' | 'besideSlideOver',
): Side | undefined {
  const [side, setSide] = useState<Side>();
  const lastClick = useRef<MouseEvent>(undefined);
  const [lastHome, setLastHome] = useState(home);
  if (home !== lastHome) {
    setLastHome(home);
    setSide(undefined);
  }

  useEffect(() => {
    let lastStart = Number.NaN;
    const covers = (side: Side | 'home', x: number) => {
      const card = place.current;
      const page = card?.offsetParent?.getBoundingClientRect();
      if (!card || !page) return false;
      const slideOver = document.querySelector<HTMLElement>('[data-slide-over=open]');
      // Where it will be once it has come.
      const slideOverLeft = slideOver
        ? slideOver.offsetParent!.getBoundingClientRect().right - slideOver.offsetWidth
        : page.right;
      const width = card.offsetWidth;
      const start = {
        left: page.left,
        middle: (page.left + page.right - width) / 2,
        right: page.right - width,
        home: Math.min(page.right, slideOverLeft) - width,
      }[side];
      return x > start - MARGIN_PX && x < start + width + MARGIN_PX;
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
      makeRoom(card);
      if (isBelow(card, focused)) focused.scrollIntoView({ block: 'nearest' });
      const start = findStart(focused);
      if (isBelow(card, focused)) {
        const free = SIDES.filter((side) => !covers(side, start));
        setSide(free.find((side) => !covers(side, lastStart)) ?? free[0]);
      }
      lastStart = start;
    };
    // Whoever goes on with the mouse finds it where it always is, unless that is below the pointer: the next click would press a
    // button of it. The click of a key has no detail.
    const goHome = (event: MouseEvent) => {
      const isMeant = event.detail > 0 && !place.current?.contains(event.target as Node);
      lastClick.current = isMeant ? event : undefined;
      if (isMeant && home !== 'middle' && !covers('home', event.clientX)) setSide(undefined);
    };
    /** Nor must it come below the click that has opened the slide-over. */
    const avoid = ({ clientX, clientY }: MouseEvent) => {
      const isLow = clientY > (place.current?.getBoundingClientRect().top ?? 0);
      if (isLow && covers('home', clientX)) setSide(covers('left', clientX) ? 'right' : 'left');
    };
    if (home === 'besideSlideOver' && lastClick.current) avoid(lastClick.current);
    void giveWay();
    // Room restyles all of the page. Unless the card hides the focus, that can wait until the call is on its way.
    let cancelRoom = () => {};
    const sizes = new ResizeObserver(([entry]) => {
      cancelRoom();
      cancelRoom = whenIdle(() => {
        makeRoom(entry!.target as HTMLElement);
        void giveWay();
      }, ROOM_LIMIT_MS);
    });
    if (place.current) sizes.observe(place.current);
    document.addEventListener('focusin', giveWay);
    document.addEventListener('click', goHome, true);
    return () => {
      cancelRoom();
      sizes.disconnect();
      document.removeEventListener('focusin', giveWay);
      document.removeEventListener('click', goHome, true);
    };
  }, [place, home]);

  return side;
}

/** The page below can be scrolled clear of the card. The next one starts from the height of this one. */
function makeRoom(card: HTMLElement): void {
  document.documentElement.style.setProperty('--call-card-height', `${card.offsetHeight}px`);
}

function isBelow(card: Element, element: Element): boolean {
  const { y, height } = element.getBoundingClientRect();
  return card.contains(document.elementFromPoint(findStart(element), y + height / 2));
}
