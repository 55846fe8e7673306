import { type MouseEvent, type RefObject, useLayoutEffect, useRef } from 'react';

/** Nobody sees within that time that the rows have moved, aims anew and clicks. */
const UNSEEN_MS = 500;

type Rows = readonly { id: string }[];

/** How the list was before it. */
type Move = { rows: Rows; scrollTop: number; at: number };

const listUnseen = (moves: Move[], now: number) => moves.filter(({ at }) => now - at < UNSEEN_MS);

/**
 * A caller or a colleague's work moves the rows, perhaps just as somebody clicks. The listener that this returns stops such a
 * click: it was meant for the row that was there before. Whoever has just marked that one as done means the next.
 *
 * It has to stand before whatever scrolls the list for the new rows.
 */
export function useMovedRowGuard(rows: Rows, listRef: RefObject<HTMLElement | null>, rowHeight: number) {
  const drawnRows = useRef(rows);
  const moves = useRef<Move[]>([]);
  const doneId = useRef<string>(undefined);

  useLayoutEffect(() => {
    const before = drawnRows.current;
    drawnRows.current = rows;
    if (before.every(({ id }, index) => id === rows[index]?.id)) return;
    const at = performance.now();
    moves.current = [
      ...listUnseen(moves.current, at),
      { rows: before, scrollTop: listRef.current!.scrollTop, at },
    ];
  }, [rows, listRef]);

  return (event: MouseEvent) => {
    const target = event.target as Element;
    const list = listRef.current;
    // A row's menu lies elsewhere in the page. Clicks by keyboard and assistive technology count 0.
    if (!list?.contains(target) || event.detail === 0) return;
    const y = event.clientY - list.getBoundingClientRect().top;
    const idAt = (shown: Rows, scrollTop: number) => shown[Math.floor((y + scrollTop) / rowHeight)]?.id;
    const clickedId = idAt(rows, list.scrollTop);
    const [seen] = listUnseen(moves.current, event.timeStamp);
    const meantId = seen ? idAt(seen.rows, seen.scrollTop) : clickedId;
    // The next click is meant for what is there now.
    moves.current = [];
    if (meantId !== clickedId && meantId !== doneId.current) {
      event.preventDefault();
      event.stopPropagation();
    } else doneId.current = target.closest('[data-marks-done]') ? clickedId : undefined;
  };
}
