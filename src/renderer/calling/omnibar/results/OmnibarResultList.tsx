/*
 * Turns the composed results into one flat run of lines, headings included, and draws them as a
 * virtualized listbox. The parent owns the selection and passes it in as an entry, which is found
 * by identity, so it has to be the very object that the results contain. The virtualizer decides
 * which lines exist in the DOM, and the selected one is kept among them. Choices, detail requests
 * and reaching the end go back to the parent through callbacks.
 */
import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual';
import clsx from 'clsx';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { keepInputFocus } from '@/renderer/contacts/search/keepInputFocus';
import { type ResultField, SearchElementId } from '@/renderer/contacts/search/searchResults';
import { Button, ButtonSize, Divider, ScrollContainer } from '@/renderer/ui';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import type { OmnibarResults, SelectableEntry } from '../search/composeResults';
import styles from './OmnibarResultList.module.css';
import { OmnibarResultRow } from './OmnibarResultRow';

type OmnibarResultListProps = {
  searchType: OmnibarSearchType;
  results: OmnibarResults;
  selectedEntry: SelectableEntry | undefined;
  hasKeyboardFocus: boolean;
  /** The hits are those of the text before. */
  isOutdated: boolean;
  onChoose: (entry: SelectableEntry) => void;
  onDetailOpen: (field: ResultField) => void;
  /** Called when the last row comes into view. */
  onEndReached?: () => void;
};

/**
 * Headings are lines too, so the indexes of the virtualizer count them. isOption leaves them out
 * wherever options are chosen or counted.
 */
type Line = { type: 'favorites' | 'contacts' } | SelectableEntry;

const isOption = (line: Line): line is SelectableEntry =>
  line.type !== 'favorites' && line.type !== 'contacts';

/**
 * Lines are not measured after drawing: these values set both their height and their offset. They
 * have to fit the styles, or rows overlap or leave gaps.
 */
const ROW_HEIGHT = 52;
const HEADING_HEIGHT = 28;
const SIMILAR_HEIGHT = 44;

function getHeight({ type }: Line): number {
  if (type === 'number' || type === 'contact-unified') return ROW_HEIGHT;
  return type === 'similar-results' ? SIMILAR_HEIGHT : HEADING_HEIGHT;
}

/**
 * Two favourites, three results and the similar entry give eight lines: a heading, two rows, a
 * heading, three rows and the button. Without favourites the results have no heading at all.
 */
function toLines({ favoriteGroups, resultGroups, similarResults }: OmnibarResults): Line[] {
  const favorites = favoriteGroups.flatMap(({ fields }) => fields);
  const results = resultGroups.flatMap(({ fields }) => fields);
  return [
    ...(favorites.length > 0 ? [{ type: 'favorites' as const }, ...favorites] : []),
    ...(favorites.length > 0 && results.length > 0 ? [{ type: 'contacts' as const }] : []),
    ...results,
    ...(similarResults ? [similarResults] : []),
  ];
}

/** Draws only the rows in view, so that thousands of them scroll and change as quickly as ten. */
export function OmnibarResultList({
  searchType,
  results,
  selectedEntry,
  hasKeyboardFocus,
  isOutdated,
  onChoose,
  onDetailOpen,
  onEndReached,
}: OmnibarResultListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const lines = useMemo(() => toLines(results), [results]);
  const options = useMemo(() => lines.filter(isOption), [lines]);
  // The index is -1 without a selection, and also when the entry is not among the current lines.
  const selectedIndex = selectedEntry ? lines.indexOf(selectedEntry) : -1;
  const virtualizer = useVirtualizer({
    count: lines.length,
    getScrollElement: () => scroller.current,
    estimateSize: (index) => getHeight(lines[index]!),
    // Sizes are worked out again only for other keys.
    getItemKey: useCallback((index: number) => `${lines[index]?.type}-${index}`, [lines]),
    overscan: 3,
    paddingStart: 8,
    paddingEnd: 8,
    scrollPaddingStart: 8,
    scrollPaddingEnd: 8,
    // The text field points assistive technology at the selected row, so it has to be there.
    rangeExtractor: (range) => withIndex(range, selectedIndex),
  });

  // Scrolls only when the index changes, so someone who scrolls away from the selected row is not
  // pulled back by the next render.
  useEffect(() => {
    if (selectedIndex >= 0) virtualizer.scrollToIndex(selectedIndex);
  }, [selectedIndex, virtualizer]);

  // The range covers the rows in view without the overscan. Before the first layout it is null and
  // counts as -1. With 20 lines the end is reached at index 19. An empty list passes this test as
  // well, since -1 >= -1, and is therefore excluded in the effect.
  const isEndVisible = (virtualizer.range?.endIndex ?? -1) >= lines.length - 1;
  // lines is a dependency so that the callback runs again when new results arrive and the end is
  // still in view, as with a list too short to fill the scroller.
  useEffect(() => {
    if (isEndVisible && lines.length > 0) onEndReached?.();
  }, [isEndVisible, lines, onEndReached]);

  const drawLine = (line: Line) => {
    if (!isOption(line)) return <Heading type={line.type} />;
    // Compared by identity, like the index above; a copy with equal content would not count as
    // selected.
    const isSelected = line === selectedEntry;
    if (line.type === 'similar-results') {
      return <SimilarResultsButton {...{ isSelected, hasKeyboardFocus }} onClick={() => onChoose(line)} />;
    }
    // Only some rows are in the DOM, so each is told its place and the full count. Headings don't
    // count: with two favourites, three results and the similar entry, the first result is 3 of 6.
    return (
      <OmnibarResultRow
        searchType={searchType}
        field={line}
        isSelected={isSelected}
        hasKeyboardFocus={isSelected && hasKeyboardFocus}
        position={options.indexOf(line) + 1}
        count={options.length}
        onChoose={onChoose}
        onDetailClick={onDetailOpen}
      />
    );
  };

  return (
    <ScrollContainer ref={scroller} gutter="only-when-needed" className={styles.scroller}>
      <div
        role="listbox"
        onMouseDown={keepInputFocus}
        id={SearchElementId.LISTBOX}
        aria-label={t(k.omnibar_results_ariaLabel)}
        aria-busy={isOutdated}
        tabIndex={-1}
        className={clsx(styles.list, isOutdated && styles.outdated)}
        style={{ height: virtualizer.getTotalSize() }}
      >
        {virtualizer.getVirtualItems().map(({ key, index, start, size }) => (
          <div
            key={key}
            className={styles.line}
            style={{ transform: `translateY(${start}px)`, height: size }}
          >
            {drawLine(lines[index]!)}
          </div>
        ))}
      </div>
    </ScrollContainer>
  );
}

function withIndex(range: Range, index: number): number[] {
  const indexes = defaultRangeExtractor(range);
  return index < 0 || indexes.includes(index) ? indexes : [...indexes, index].sort((a, b) => a - b);
}

const Heading = ({ type }: { type: 'favorites' | 'contacts' }) => (
  <>
    <span className="sr-only">
      {t(type === 'favorites' ? k.global_omnibar_divider_favorites : k.contactList_text_pageTitle)}
    </span>
    <span aria-hidden="true" className={styles.heading}>
      <Divider
        text={type === 'favorites' ? <SolidIcons.Favorite size={16} /> : <Icons.Contact size={16} />}
      />
    </span>
  </>
);

type SimilarResultsButtonProps = { isSelected: boolean; hasKeyboardFocus: boolean; onClick: () => void };

/**
 * Only the selected option bears the id of the active item, so the button gives it up as soon as
 * the selection moves on.
 */
const SimilarResultsButton = ({ isSelected, hasKeyboardFocus, onClick }: SimilarResultsButtonProps) => (
  <Button
    role="option"
    tabIndex={-1}
    buttonSize={ButtonSize.SMALL}
    id={isSelected ? SearchElementId.ACTIVE_ITEM : undefined}
    aria-selected={isSelected}
    className={clsx(
      styles.similar,
      isSelected && styles.selected,
      isSelected && hasKeyboardFocus && styles.keyboardFocus,
    )}
    onClick={onClick}
  >
    {t(k.omnibar_similar_results_button)}
  </Button>
);
