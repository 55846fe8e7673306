import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { NOTICE_MS, TREMOR_PX } from '@/renderer/core/guardStrayPresses';

type Pointer = {
  /** None outside the list, and for a finger, which never rests there. */
  y?: number;
  /** Since the rows have changed. */
  movedPx: number;
  clickedId?: string;
  /** The row that lay below it before the rows changed. */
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
    const now = performance.now();
    const isStillMeant = pointer.meantId && now - pointer.changedAt < NOTICE_MS;
    pointer.changedAt = now;
    if (isStillMeant) return;
    const offset = pointer.y - list.getBoundingClientRect().top + list.scrollTop;
    const id = before[Math.floor(offset / rowHeight)]?.id;
    const isDoneByUser = id === pointer.clickedId && !rows.some((row) => row.id === id);
    pointer.meantId = isDoneByUser ? undefined : id;
    pointer.movedPx = 0;
  }, [rows, listRef, rowHeight]);

  useEffect(() => {
    const list = listRef.current;
    if (!list) return;
    const pointer = pointerRef.current;
    const follow = ({ pointerType, clientY, movementX, movementY }: PointerEvent) => {
      pointer.y = pointerType === 'touch' ? undefined : clientY;
      pointer.movedPx += Math.hypot(movementX, movementY);
    };
    const leave = () => {
      pointer.y = undefined;
      pointer.meantId = undefined;
    };
    const onWheel = () => {
      pointer.meantId = undefined;
    };
    const guard = (event: MouseEvent) => {
      const { meantId, movedPx, changedAt } = pointer;
      pointer.clickedId = (event.target as Element).closest('li')?.dataset.listItemInboxEventTestid;
      pointer.meantId = undefined;
      const isMeant = !meantId || meantId === pointer.clickedId || movedPx >= TREMOR_PX;
      if (isMeant || event.detail === 0 || event.timeStamp - changedAt >= NOTICE_MS) return;
      event.preventDefault();
      event.stopPropagation();
    };
    list.addEventListener('pointermove', follow);
    list.addEventListener('pointerleave', leave);
    list.addEventListener('wheel', onWheel, { passive: true });
    list.addEventListener('click', guard, true);
    return () => {
      list.removeEventListener('pointermove', follow);
      list.removeEventListener('pointerleave', leave);
      list.removeEventListener('wheel', onWheel);
      list.removeEventListener('click', guard, true);
    };
  }, [listRef]);
}
