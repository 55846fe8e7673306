import { type RefObject, useEffect, useRef } from 'react';

/** A closing dialog takes a moment to give the focus back. */
const GIVE_BACK_MS = 100;

/**
 * Buttons go when the call changes, often while a dialog that they opened still has the focus. Whoever
 * works in the card by keyboard then finds the focus on the card and not lost.
 */
export function useKeptFocus(): RefObject<HTMLElement | null> {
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
  return card;
}
