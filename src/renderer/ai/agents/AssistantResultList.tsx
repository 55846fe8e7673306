/*
 * Lists assistant results in a virtualized scroller, with the header scrolling along above the
 * rows. The virtualizer picks the rows to draw from estimated heights, corrects them by measuring,
 * and yields offsets at which the rows are placed inside a list of the full height. What a row
 * shows is up to the caller's render function.
 */
import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useCallback, useRef } from 'react';
import type { AssistantResult } from '@/renderer/data';
import { ScrollContainer } from '@/renderer/ui';
import styles from './AssistantView.module.css';

/**
 * Offsets count from the top of the scroller, rows from the list below the header, so this is
 * subtracted again. By estimate the second row starts at 36 + 86 + 8 = 130 and gets a top of 94.
 */
const HEADER_HEIGHT_PX = 36;
/** Of a row whose topics take one line. Each is measured once it is drawn. */
const USUAL_ROW_HEIGHT_PX = 86;

type AssistantResultListProps = {
  results: AssistantResult[];
  header: ReactNode;
  children: (result: AssistantResult) => ReactNode;
};

/** Draws only the rows in view, and the one with the focus. */
export function AssistantResultList({ results, header, children }: AssistantResultListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: results.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback(
      (index: number) => `${results[index]!.assistantId}/${results[index]!.id}`,
      [results],
    ),
    estimateSize: () => USUAL_ROW_HEIGHT_PX,
    gap: 8,
    scrollMargin: HEADER_HEIGHT_PX,
    overscan: 6,
    rangeExtractor: useCallback((range: Range) => {
      // A focused row that left the document would lose the focus, so it stays drawn however far
      // it is scrolled away.
      const focused = scroller.current?.querySelector<HTMLElement>('li:focus-within')?.dataset.index;
      const indexes = new Set(defaultRangeExtractor(range));
      // The index is still text here, so "0" passes the first check. The second drops a row that a
      // shortened list no longer has.
      if (focused && Number(focused) < range.count) indexes.add(Number(focused));
      // Sorted to keep the document in reading order: with rows 20 to 30 in view and row 2
      // focused, a long list draws 2 and then 14 to 36.
      return [...indexes].sort((a, b) => a - b);
    }, []),
  });
  return (
    <ScrollContainer ref={scroller} gutter="only-when-needed" className={styles.table}>
      {header}
      <ul className={styles.rows} style={{ height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ key, index, start }) => (
          <li
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            style={{ top: start - HEADER_HEIGHT_PX }}
            aria-posinset={index + 1}
            aria-setsize={results.length}
          >
            {children(results[index]!)}
          </li>
        ))}
      </ul>
    </ScrollContainer>
  );
}
