import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { NOTICE_MS } from '@/renderer/core/guardStrayPresses';

/**
 * A caller or a colleague's work moves the rows, perhaps just as somebody clicks. A row that has come below a resting pointer
 * takes no click at first, as that was meant for another one. After the user's own click the next row is meant.
 */
export function useMovedRowGuard(rows: unknown, listRef: RefObject<HTMLElement | null>): void {
  const movedAt = useRef(Number.NEGATIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the rows moves them
  useLayoutEffect(() => {
    movedAt.current = performance.now();
  }, [rows]);

  useEffect(() => {
    const list = listRef.current;
    if (!list) return;
    let pointed: Element | null = null;
    const rowAt = ({ target }: Event) => (target as Element).closest('li');
    const follow = (event: PointerEvent) => {
      // Some browsers also tell of rows that move below a pointer at rest.
      if (event.movementX === 0 && event.movementY === 0) return;
      pointed = event.pointerType === 'touch' ? null : rowAt(event);
    };
    const guard = (event: MouseEvent) => {
      const isOther = !!pointed && pointed !== rowAt(event);
      pointed = null;
      if (!isOther || event.detail === 0 || event.timeStamp - movedAt.current >= NOTICE_MS) return;
      event.preventDefault();
      event.stopPropagation();
    };
    list.addEventListener('pointermove', follow);
    list.addEventListener('click', guard, true);
    return () => {
      list.removeEventListener('pointermove', follow);
      list.removeEventListener('click', guard, true);
    };
  }, [listRef]);
}
