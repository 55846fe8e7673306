import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { NOTICE_MS, TREMOR_PX } from '@/renderer/core/guardStrayPresses';

type Pointer = {
  /** None outside the list, and for a finger, which never rests there. */
  y?: number;
  /** Since the last click, or since another row has come below it. */
  movedPx: number;
  /** The row that the last click has marked as done. */
  doneId?: string;
  /** The row that lay below it before another came there. */
  meantId?: string;
  changedAt: number;
};

/**
 * A caller or a colleague's work moves the rows, perhaps just as somebody clicks. What comes below a resting pointer takes no
 * click at first, as that was meant for the row before. Whoever has just marked that one done means the next.
 *
 * It has to stand before whatever scrolls the list for the new rows.
 */
export function useMovedRowGuard(
  rows: readonly { id: string }[],
  listRef: RefObject<HTMLElement | null>,
  rowHeight: number,
): void {
  const drawnRows = useRef(rows);
  const pointerRef = useRef<Pointer>({ movedPx: 0, changedAt: 0 });

  useLayoutEffect(() => {
    const before = drawnRows.current;
    drawnRows.current = rows;
    const pointer = pointerRef.current;
    const list = listRef.current;
    if (!list || before === rows || pointer.y === undefined) return;
    const offset = pointer.y - list.getBoundingClientRect().top + list.scrollTop;
    const index = Math.floor(offset / rowHeight);
    const id = before[index]?.id;
    if (id === rows[index]?.id) return;
    const now = performance.now();
    const isStillMeant = pointer.meantId && now - pointer.changedAt < NOTICE_MS;
    pointer.changedAt = now;
    if (isStillMeant) return;
    const isDoneByUser = id === pointer.doneId && !rows.some((row) => row.id === id);
    pointer.meantId = isDoneByUser ? undefined : id;
    pointer.movedPx = 0;
  }, [rows, listRef, rowHeight]);

  useEffect(() => {
    const list = listRef.current;
    if (!list) return;
    const pointer = pointerRef.current;
    const forget = () => {
      pointer.doneId = undefined;
      pointer.meantId = undefined;
    };
    const follow = ({ pointerType, clientY, movementX, movementY }: PointerEvent) => {
      pointer.y = pointerType === 'touch' ? undefined : clientY;
      pointer.movedPx += Math.hypot(movementX, movementY);
      if (pointer.movedPx >= TREMOR_PX) forget();
    };
    const leave = () => {
      pointer.y = undefined;
      forget();
    };
    const guard = (event: MouseEvent) => {
      const { meantId, changedAt } = pointer;
      const target = event.target as Element;
      const clickedId = target.closest('li')?.dataset.listItemInboxEventTestid;
      const isStray = !!meantId && meantId !== clickedId && event.timeStamp - changedAt < NOTICE_MS;
      forget();
      pointer.movedPx = 0;
      if (isStray && event.detail > 0) {
        event.preventDefault();
        event.stopPropagation();
      } else if (target.closest('[data-marks-done]')) pointer.doneId = clickedId;
    };
    list.addEventListener('pointermove', follow);
    list.addEventListener('pointerleave', leave);
    list.addEventListener('wheel', forget, { passive: true });
    list.addEventListener('click', guard, true);
    return () => {
      list.removeEventListener('pointermove', follow);
      list.removeEventListener('pointerleave', leave);
      list.removeEventListener('wheel', forget);
      list.removeEventListener('click', guard, true);
    };
  }, [listRef]);
}
