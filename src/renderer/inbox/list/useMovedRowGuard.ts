import { type MouseEvent, type RefObject, useLayoutEffect, useRef } from 'react';

/** Nobody sees within that time that the rows have moved, aims anew and clicks. */
const UNSEEN_MS = 500;

type Rows = readonly { id: string }[];

/**
 * A caller or a colleague's work moves the rows, perhaps just as somebody clicks. The listener that this returns stops such a
 * click: it was meant for the row that was there before. Whoever has just marked that one as done means the next.
 *
 * It has to stand before whatever scrolls the list for the new rows.
 */
export function useMovedRowGuard(rows: Rows, listRef: RefObject<HTMLElement | null>, rowHeight: number) {
  const drawnRows = useRef(rows);
  const seen = useRef({ rows, scrollTop: 0, movedAt: 0 });
  const doneId = useRef<string>(undefined);

  useLayoutEffect(() => {
    const before = drawnRows.current;
    drawnRows.current = rows;
    const haveMoved = before.some(({ id }, index) => id !== rows[index]?.id);
    const now = performance.now();
    // Of moves in quick succession nobody has seen the first either.
    if (!haveMoved || now - seen.current.movedAt < UNSEEN_MS) return;
    seen.current = { rows: before, scrollTop: listRef.current!.scrollTop, movedAt: now };
  }, [rows, listRef]);

  return (event: MouseEvent) => {
    const target = event.target as Element;
    const list = listRef.current;
    // A row's menu lies elsewhere in the page. Clicks by keyboard and assistive technology count 0.
    if (!list?.contains(target) || event.detail === 0) return;
    const y = event.clientY - list.getBoundingClientRect().top;
    const idAt = (shown: Rows, scrollTop: number) => shown[Math.floor((y + scrollTop) / rowHeight)]?.id;
    const clickedId = idAt(rows, list.scrollTop);
    const meantId = idAt(seen.current.rows, seen.current.scrollTop);
    const isUnseen = event.timeStamp - seen.current.movedAt < UNSEEN_MS;
    // The next click is meant for what is there now.
    seen.current.movedAt = 0;
    if (isUnseen && meantId !== clickedId && meantId !== doneId.current) {
      event.preventDefault();
      event.stopPropagation();
    } else doneId.current = target.closest('[data-marks-done]') ? clickedId : undefined;
  };
}
