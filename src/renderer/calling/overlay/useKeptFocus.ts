import { type RefObject, useEffect, useRef } from 'react';
import { wait } from '@/renderer/core/waiting';

/** A closing dialog takes a moment to give the focus back. */
const GIVE_BACK_MS = 100;
const TAKE_ATTEMPTS = 10;
const IN_USE = 'input, textarea, [contenteditable="true"], [role="dialog"], [role="menu"]';

/**
 * Gives the card the focus when its call is dialled or accepted, unless somebody types or is in a dialog.
 * Buttons go when the call changes, often while a dialog that they opened still has the focus. Whoever
 * works in the card by keyboard then finds the focus on the card and not lost.
 */
export function useKeptFocus(isCallActive: boolean): RefObject<HTMLElement | null> {
  const card = useRef<HTMLElement>(null);
  const isUserInCard = useRef(false);

  useEffect(() => {
    const isElsewhere = (target: EventTarget | null) =>
      target instanceof Element && !target.closest('[role="dialog"], [role="alertdialog"], [role="menu"]');
    const follow = ({ target }: Event) => {
      if (card.current?.contains(target as Node)) isUserInCard.current = true;
      else if (isElsewhere(target)) isUserInCard.current = false;
    };
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restore = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        if (isUserInCard.current && document.activeElement === document.body) card.current?.focus();
      }, GIVE_BACK_MS);
    };
    document.addEventListener('focusin', follow);
    document.addEventListener('pointerdown', follow);
    document.addEventListener('focusout', restore);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('focusin', follow);
      document.removeEventListener('pointerdown', follow);
      document.removeEventListener('focusout', restore);
    };
  }, []);

  useEffect(() => {
    if (!isCallActive) return;
    const ended = new AbortController();
    const take = async () => {
      // The omnibar that dialled may still be closing.
      for (let attempt = 0; attempt < TAKE_ATTEMPTS; attempt++) {
        const focused = document.activeElement;
        if (card.current?.contains(focused)) return;
        if (!focused?.closest(IN_USE)) return card.current?.focus({ preventScroll: true });
        await wait(GIVE_BACK_MS, ended.signal);
      }
    };
    take().catch(() => {});
    return () => ended.abort();
  }, [isCallActive]);
  return card;
}
