/*
 * Ties together the text, the sender, the search, the detail pane and the keyboard of the omnibar.
 * The order of the hooks follows their data: the parameters give text and sender, these feed the
 * actions and the search, and the actions' callbacks feed the detail pane. Keys typed in the text
 * field go to the detail pane while it is open, and otherwise to the list of results. A chosen
 * entry goes to the actions, whether by Enter or by click.
 */
import { type KeyboardEvent, useEffectEvent, useLayoutEffect, useState } from 'react';
import type { ResultField } from '@/renderer/contacts/search/searchResults';
import { useListKeyboardNavigation } from '@/renderer/contacts/search/useListKeyboardNavigation';
import { useLatestCallback } from '@/renderer/ui';
import { useOmnibarDetail } from './detail/useOmnibarDetail';
import { takeEarlyText } from './earlyTyping';
import type { SelectableEntry } from './search/composeResults';
import { useOmnibarSearch } from './search/useOmnibarSearch';
import { useOmnibarSender } from './senders/useOmnibarSender';
import { useOmnibarActions } from './useOmnibarActions';
import { useOmnibarParams } from './useOmnibarParams';
import { useOmnibarShortcuts } from './useOmnibarShortcuts';
import { useOmnibarText } from './useOmnibarText';

/** The omnibar's state, and everything that its keys and buttons do. */
export function useOmnibar(closeDialog: () => void) {
  const params = useOmnibarParams();
  const typing = useOmnibarText(params);
  const { text, scope, isSimilarSearchWanted } = typing;
  const { sender, select } = useOmnibarSender(params);
  const [isClick2DialChecked, setIsClick2DialChecked] = useState(false);
  const [hasInputFocus, setHasInputFocus] = useState(false);
  // True from the first up or down arrow until the text changes. It styles the selected row and
  // also decides whether the selection is held when new results come.
  const [hasKeyboardFocus, setHasKeyboardFocus] = useState(false);

  const actions = useOmnibarActions({
    params,
    sender,
    isClick2DialChecked,
    searchSimilar: typing.searchSimilar,
    closeDialog,
  });
  const detail = useOmnibarDetail(params.searchType, actions.detailCallbacks);
  const search = useOmnibarSearch({
    searchType: params.searchType,
    text,
    scope,
    isSimilarSearchWanted,
    channelId: sender?.channelId ?? params.channelId,
  });

  // Use this instead of typing.changeText: it also closes a detail pane that belongs to the old
  // text, and lets go of the choice made with the arrow keys.
  const changeText = (next: string) => {
    typing.changeText(next);
    if (detail.field) detail.close();
    setHasKeyboardFocus(false);
  };
  const clear = () => changeText('');
  // Text typed before the field was there is appended to what the parameters put in. The effect
  // event sees the current text although the effect has no dependencies.
  const addEarlyText = useEffectEvent(() => {
    const typed = takeEarlyText();
    if (typed) changeText(text + typed);
  });
  // A layout effect, so the early text is in place before the browser paints; it must run on mount
  // only.
  useLayoutEffect(() => addEarlyText(), []);
  const openDetail = (field: ResultField) => {
    actions.trackDetail(field);
    detail.open(field);
  };

  const { selectedNode, handleKeyDown } = useListKeyboardNavigation<SelectableEntry>({
    list: search.results.navigation,
    // An answer that comes late must not move a choice that was made with the arrow keys.
    isSameEntry: hasKeyboardFocus ? isSameEntry : undefined,
    onEnter: ({ value }) => actions.choose(value, 'enter'),
    // The entry for similar results has no details to open.
    onArrowRight: ({ value }) => value.type !== 'similar-results' && openDetail(value),
    // With text, Escape only clears it and goes no further. With an empty field the event travels
    // on to the handlers outside.
    onEscape: (event) => {
      if (text === '') return;
      event.stopPropagation();
      clear();
    },
  });

  const handleInputKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // Set before the detail pane gets the key, so arrows pressed there count as well.
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') setHasKeyboardFocus(true);
    if (detail.field) return detail.handleKeyDown(event);
    // The right arrow opens details only when the caret is at the end with nothing selected. In
    // "anna" that is position 4; at 2 the key just moves the caret.
    const { selectionStart, selectionEnd, value } = event.currentTarget;
    const isCaretAtEnd = selectionStart === value.length && selectionEnd === value.length;
    if (event.key !== 'ArrowRight' || isCaretAtEnd) handleKeyDown(event);
  };

  useOmnibarShortcuts(text, actions.detailCallbacks, closeDialog);

  return {
    params,
    ...typing,
    changeText,
    clear,
    select,
    isClick2DialChecked,
    setIsClick2DialChecked,
    hasInputFocus,
    setHasInputFocus,
    hasKeyboardFocus,
    search,
    selectedEntry: hasInputFocus ? selectedNode?.value : undefined,
    choose: useLatestCallback((entry: SelectableEntry) => actions.choose(entry, 'click')),
    detail,
    openDetail: useLatestCallback(openDetail),
    handleInputKeyDown,
  };
}

/**
 * Entries are made anew with each composing, so identity can't tell. Contacts match by id, even if
 * their number to dial has changed; other entries match by type alone, so two numbers are the same
 * whatever their digits.
 */
function isSameEntry(a: SelectableEntry, b: SelectableEntry): boolean {
  if (a.type !== 'contact-unified' || b.type !== 'contact-unified') return a.type === b.type;
  return a.data.contact.id === b.data.contact.id;
}
