/*
 * Searches contacts while the user types and lets one be chosen by click or by keyboard. The typed
 * text drives the query, and its hits feed both the drawn rows and the navigation list that the
 * arrow keys and Enter work on. The selected row gets no focus of its own: it carries an id that
 * the text field points to. Which contacts can be chosen, how a row is marked and what choosing
 * does is left to the owner's callbacks, so the picker changes no contact data itself.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { k, t } from '@/i18n';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { stripInvisibleMarks } from '@/renderer/core/numbers/phoneNumbers';
import { Keys } from '@/renderer/core/shortcuts';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { CloseButton, ScrollContainer, useDialogTitleId, useShortcut } from '@/renderer/ui';
import { keepInputFocus } from '../search/keepInputFocus';
import { buildNavigationList } from '../search/navigationList';
import { SearchCombobox } from '../search/SearchCombobox';
import { SearchFooter } from '../search/SearchFooter';
import { SearchNotice } from '../search/SearchNotice';
import { useContactSearchQuery } from '../search/useContactSearchQuery';
import { useListKeyboardNavigation } from '../search/useListKeyboardNavigation';
import styles from './ContactPicker.module.css';
import { ContactPickerRow } from './ContactPickerRow';

type ContactPickerProps = {
  /** Begins the ids of the list and of its selected row. */
  name: 'favorites' | 'add-to-contact';
  title: string;
  subTitle?: string;
  placeholder: string;
  /** What Enter does, in words. */
  enterHint: string;
  /** The contacts that the arrow keys stop at; all when left out. Must keep its identity. */
  isSelectable?: (contact: ContactRecord) => boolean;
  /**
   * A disabled contact is still drawn, and the arrow keys can stop at it unless `isSelectable`
   * leaves it out, but neither a click nor Enter gets as far as `onChoose`.
   */
  isDisabled: (contact: ContactRecord) => boolean;
  /** Draws the end of a row. */
  renderMark: (contact: ContactRecord) => ReactNode;
  /** The same for screen readers, where it differs from row to row. */
  describeMark?: (contact: ContactRecord) => string | undefined;
  onChoose: (contact: ContactRecord) => void;
  onClose: () => void;
};

/** The body of a dialog that searches all CRMs for a contact. The focus stays in its text field. */
export function ContactPicker(props: ContactPickerProps) {
  const { name, isSelectable, isDisabled, onChoose } = props;
  const titleId = useDialogTitleId();
  const dispatch = useAppDispatch();
  const [text, setText] = useState('');
  const [hasFocus, setHasFocus] = useState(false);
  const [isKeyboardMode, setIsKeyboardMode] = useState(false);
  const { data, isPlaceholderData, isFetching, error, refetch } = useContactSearchQuery(text, 'all');
  // Blank text gives undefined even if the query still holds data, so the notice replaces the rows
  // at once. An empty result stays an empty array, which leads to the notice as well.
  const hits = (text.trim() && data) || undefined;
  // Enter must not act on a hit of the text before.
  const list = useMemo(() => {
    // Only the keyboard list is emptied while placeholder data is shown. The rows below are drawn
    // from `hits`, so the earlier results stay visible until the new ones arrive.
    const current = (!isPlaceholderData && hits) || [];
    // Without `isSelectable` every current hit is kept. The rows find the selected one by
    // comparing objects, so the hits must be passed on as they are and not copied. A new
    // `isSelectable` function on each render would rebuild the list each time.
    return buildNavigationList(current.filter(({ document }) => isSelectable?.(document) ?? true));
  }, [hits, isPlaceholderData, isSelectable]);

  const changeText = (typed: string) => {
    // The cleaned text is what the field shows and what the query gets, so marks that come along
    // with a pasted number can't spoil the search.
    setText(stripInvisibleMarks(typed));
    // Typing takes the keyboard highlight away until an arrow key is pressed again.
    setIsKeyboardMode(false);
  };
  const clear = () => changeText('');
  const { selectedNode, handleKeyDown } = useListKeyboardNavigation<ContactSearchHit>({
    list,
    // The check is needed here too, because a disabled contact may be part of the navigation list.
    onEnter: ({ value }) => !isDisabled(value.document) && onChoose(value.document),
    onEscape: (event) => {
      // Escape works in two steps: with "ann" in the field the first press clears it and goes no
      // further, and the next one finds the field empty and is left to the handlers outside.
      if (text === '') return;
      event.stopPropagation();
      clear();
    },
  });
  // The focus sits in an input, so the shortcut has to be allowed there explicitly.
  useShortcut('general.omnibar', () => dispatch(showDialog({ type: 'omnibar' })), {
    enableOnFormTags: ['input'],
  });

  const listboxId = `${name}-listbox`;
  // One row at a time bears this id. With the name "favorites" it is "favorites-active-item".
  const activeItemId = `${name}-active-item`;
  // Once the field loses the focus, no row is drawn as selected and the field points to none.
  const selectedHit = hasFocus ? selectedNode?.value : undefined;
  // At least one hit brings up the list; blank text, no match and a failure all lead to the
  // notice. While a fetch runs, the notice gets neither the error nor the way to clear. It counts
  // the raw text, so two spaces have a length of 2 but offer nothing to clear.
  return (
    <div className={styles.picker}>
      <SearchCombobox
        value={text}
        onChange={changeText}
        handleClear={clear}
        placeholder={props.placeholder}
        autoFocus
        onKeyDown={(event) => {
          // Only these two keys turn the highlight on; every key, these included, then goes to the
          // list's handler.
          if (event.key === 'ArrowUp' || event.key === 'ArrowDown') setIsKeyboardMode(true);
          handleKeyDown(event);
        }}
        onFocus={() => setHasFocus(true)}
        onBlur={() => setHasFocus(false)}
        hasList={!!hits?.length}
        listboxId={listboxId}
        activeDescendantId={selectedHit && activeItemId}
        actionBar={
          <header className={styles.header}>
            <h2 id={titleId}>{props.title}</h2>
            <CloseButton onClick={props.onClose} />
            {props.subTitle && <p>{props.subTitle}</p>}
          </header>
        }
      />
      {hits?.length ? (
        <ScrollContainer gutter="only-when-needed" className={styles.scroller}>
          <div
            role="listbox"
            tabIndex={-1}
            id={listboxId}
            aria-label={t(k.omnibar_results_ariaLabel)}
            onMouseDown={keepInputFocus}
            className={styles.list}
          >
            {hits.map((hit) => (
              <ContactPickerRow
                key={hit.document.id}
                hit={hit}
                selectedId={hit === selectedHit ? activeItemId : undefined}
                hasKeyboardFocus={isKeyboardMode && hit === selectedHit}
                markText={props.describeMark?.(hit.document)}
                onClick={isDisabled(hit.document) ? undefined : () => onChoose(hit.document)}
              >
                {props.renderMark(hit.document)}
              </ContactPickerRow>
            ))}
          </div>
        </ScrollContainer>
      ) : (
        <SearchNotice
          textLength={text.length}
          errorText={isFetching ? undefined : error?.message}
          onReload={() => void refetch()}
          onClearSearch={text.trim() && !isFetching ? clear : undefined}
        />
      )}
      <SearchFooter
        hints={[
          { name: t(k.searchDialog_footer_shortcut_arrows), combination: [Keys.arrowUp, Keys.arrowDown] },
          { name: props.enterHint, combination: [Keys.enter] },
        ]}
      />
    </div>
  );
}
