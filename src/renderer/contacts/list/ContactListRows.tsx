/*
 * Shows a long contact list through a virtualizer, which places the built rows by their offsets in
 * a list of full height. Focus and virtualizer depend on each other: the focus index decides which
 * row is kept built, and the visible range tells the focus hook where to start. Coming near the
 * end asks for the next page.
 */
import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual';
import { memo, useCallback, useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { ScrollContainer, Spinner, useListKeyboardFocus } from '@/renderer/ui';
import { FavoriteContactRow } from '../favorites/FavoriteContactRow';
import { FavoriteStar } from '../favorites/FavoriteStar';
import { ContactListItem } from '../rows/ContactListItem';
import { type ContactListRow, FAVORITES_CHAR } from './buildContactListRows';
import styles from './ContactListRows.module.css';
import type { ContactListState } from './useContactList';

/**
 * Rows aren't measured, so these heights are final and each item is forced to its own. One divider
 * followed by 10 contacts takes 34 + 10 * 56 = 594 pixels.
 */
const DIVIDER_HEIGHT = 34;
const ROW_HEIGHT = 56;
/** The next page is asked for this many rows before the end. */
const LOAD_AHEAD = 30;

type ContactListRowsProps = Pick<ContactListState, 'rows' | 'loadMore' | 'isLoadingMore' | 'onChoose'>;

/** Builds only the rows in view, however many are loaded. */
export function ContactListRows({ rows, loadMore, isLoadingMore, onChoose }: ContactListRowsProps) {
  const scroller = useRef<HTMLDivElement>(null);
  // The callback reads `virtualizer`, which is declared further down, so the hook must not call it
  // before this render has got there.
  const { focusIndex, setFocusedKey, resetFocusIndex } = useListKeyboardFocus(
    rows,
    scroller,
    (): number => virtualizer.range?.startIndex ?? 0,
  );
  // A key rather than an index, so it still finds the row after others are inserted before it. It
  // outlasts the blur that resets the focus index.
  const lastFocusedKey = useRef<string>(undefined);
  const virtualizer = useVirtualizer({
    count: rows.length,
    // Memoized below, since a new key function would make the virtualizer work out all its
    // measurements again.
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => rows[index]!.key, [rows]),
    estimateSize: (index) => (rows[index]!.type === 'Divider' ? DIVIDER_HEIGHT : ROW_HEIGHT),
    overscan: 6,
    paddingStart: rows[0]?.type === 'Divider' ? 0 : 8,
    // The focused row stays built when it is out of view, also while its contact has the focus.
    rangeExtractor: useCallback(
      (range: Range) => {
        const indexes = defaultRangeExtractor(range);
        // Gives -1 if no row had the focus yet or the last one is gone, and then nothing extra is
        // built.
        const kept =
          focusIndex < 0 ? rows.findIndex(({ key }) => key === lastFocusedKey.current) : focusIndex;
        if (kept < 0 || indexes.includes(kept)) return indexes;
        // Sorted so that the order in the DOM, and with it the tab order, stays that of the list:
        // indexes 40 to 60 with row 3 kept give 3, then 40 to 60.
        return [...indexes, kept].sort((a, b) => a - b);
      },
      [focusIndex, rows],
    ),
  });
  const items = virtualizer.getVirtualItems();

  // With 100 rows this holds from index 70 on, with 30 or fewer at once.
  const isNearEnd = (virtualizer.range?.endIndex ?? 0) >= rows.length - LOAD_AHEAD;
  // While the end stays near, the effect runs again only when `loadMore` is a new function.
  useEffect(() => {
    if (isNearEnd) loadMore?.();
  }, [isNearEnd, loadMore]);

  // React lets blur and focus bubble. Moving between rows first resets the index here, and then
  // the focus handler of the new row sets its key.
  return (
    <ScrollContainer ref={scroller} gutter="only-when-needed" className={styles.scroller}>
      <ol
        aria-label={t(k.contactList_text_pageTitle)}
        className={styles.list}
        style={{ height: virtualizer.getTotalSize() }}
        onBlur={resetFocusIndex}
      >
        {items.map(({ index, start, size }) => {
          const row = rows[index]!;
          return (
            <li
              key={row.key}
              aria-hidden={row.type === 'Spacer' || undefined}
              data-leaves-focus={row.isFocusable || undefined}
              className={styles.item}
              style={{ top: start, height: size }}
              onFocus={() => {
                lastFocusedKey.current = row.key;
                setFocusedKey(row.key);
              }}
            >
              <Row row={row} isFocused={index === focusIndex} onChoose={onChoose} />
            </li>
          );
        })}
      </ol>
      {isLoadingMore && (
        <div role="status" aria-label={t(k.contactList_text_emptyStateLoading)} className={styles.more}>
          <Spinner />
        </div>
      )}
    </ScrollContainer>
  );
}

type RowProps = { row: ContactListRow; isFocused: boolean } & Pick<ContactListState, 'onChoose'>;

/**
 * Scrolling renders again only rows whose props changed, which relies on the row objects and
 * `onChoose` keeping their identity.
 */
const Row = memo(function Row({ row, isFocused, onChoose }: RowProps) {
  switch (row.type) {
    case 'Divider':
      return (
        <div className={styles.divider}>
          {row.char === FAVORITES_CHAR ? (
            <>
              <FavoriteStar isFilled />
              <span className="sr-only">{t(k.home_title_favorites)}</span>
            </>
          ) : (
            row.char
          )}
        </div>
      );
    case 'Contact':
      return (
        <ContactListItem
          contact={row.contact}
          isFocused={isFocused}
          onNavigate={() => onChoose?.(row.contact)}
        />
      );
    case 'Favorites':
      return (
        <FavoriteContactRow favorite={row.favorite} avatarSize="xsmall" isFocused={isFocused}>
          {(contact) => <ContactListItem contact={contact} isFocused={isFocused} />}
        </FavoriteContactRow>
      );
    // Has no content but still takes up 56 pixels, like all rows except dividers.
    case 'Spacer':
      return null;
  }
});
