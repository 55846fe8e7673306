import { useEffect } from 'react';

const PAUSE_MS = 1000;

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));

/**
 * A call's end closes the dialog for its transfer, also while somebody types there. The rest of their word isn't meant
 * for the next call, which a single letter would accept or decline, nor for the button that gets the focus back.
 */
export function useStrayKeyGuard(): void {
  useEffect(() => {
    let typedAt = Number.NEGATIVE_INFINITY;
    const endWord = () => {
      typedAt = Number.NEGATIVE_INFINITY;
    };
    const guard = (event: KeyboardEvent) => {
      const { key, target, timeStamp } = event;
      // AltGr writes characters such as `@`, though Windows reports it as Ctrl and Alt, and the press of Ctrl first.
      if (/^(Control|Alt)/.test(key)) return;
      const isCombination =
        (event.ctrlKey || event.metaKey || event.altKey) && !event.getModifierState('AltGraph');
      if (isCombination || /^(Tab|Escape|Arrow)/.test(key)) return endWord();
      if (key.length > 1 && key !== 'Enter') return;
      const isStray = !isTextField(target) && timeStamp - typedAt < PAUSE_MS;
      if (isStray) {
        event.preventDefault();
        event.stopPropagation();
      }
      if (key === 'Enter') endWord();
      else if (isStray || isTextField(target)) typedAt = timeStamp;
    };
    // On the window, as shortcuts listen to the document.
    window.addEventListener('keydown', guard, true);
    window.addEventListener('pointerdown', endWord, true);
    return () => {
      window.removeEventListener('keydown', guard, true);
      window.removeEventListener('pointerdown', endWord, true);
    };
  }, []);
}
