/*
 * Holds the search result whose details are open, derives the actions on offer for it, and lets
 * the keyboard walk through them. The open field is state, while the actions are rebuilt from it,
 * the store and the dial block on each render. The keyboard hook gets just the labels, so a label
 * is what ties the selected entry back to its action. Opening and closing both send the focus to
 * the search input.
 */
import { type KeyboardEvent, useMemo, useState } from 'react';
import { buildNavigationList } from '@/renderer/contacts/search/navigationList';
import { type ResultField, SearchElementId } from '@/renderer/contacts/search/searchResults';
import { useListKeyboardNavigation } from '@/renderer/contacts/search/useListKeyboardNavigation';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import { useIsDialBlocked } from '../results/useIsDialBlocked';
import {
  buildOmnibarDetailActions,
  type DetailAction,
  type DetailCallbacks,
} from './buildOmnibarDetailActions';

/** A number that can't be called now keeps its place: an Enter meant for it must not reach the next action. */
const isReachable = ({ isDisabled, section }: DetailAction) => !isDisabled || section === 'numbers';

const focusInput = () => document.getElementById(SearchElementId.INPUT)?.focus();

/** The result whose details are open, and the selection among what can be done with it. */
export function useOmnibarDetail(searchType: OmnibarSearchType, callbacks: DetailCallbacks) {
  const [field, setField] = useState<ResultField | null>(null);
  const phoneNumberRegion = useCurrentUser().getPhoneNumberRegion();
  const channels = useAppSelector((state) => state.account.channels);
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const canCreateContact = useAppSelector((state) =>
    state.integrations.grantedFeatures.includes('CONTACT_WRITE'),
  );
  const isDialBlocked = useIsDialBlocked(searchType);
  const context = { channels, favorites, phoneNumberRegion, canCreateContact, isDialBlocked, callbacks };
  const actions = field ? buildOmnibarDetailActions(field, context) : [];

  const close = () => {
    setField(null);
    focusInput();
  };
  const closeByKey = (event: KeyboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    close();
  };

  // The actions are made anew on each render, their labels stay.
  const labels = actions.filter(isReachable).map(({ label }) => label);
  // A string compares by value, so unchanged labels keep the memoized list although the array is
  // new. Labels "A" and "B" become "A\nB" and are split into two entries again. Empty text needs
  // its own branch, because splitting it would give one entry with an empty label.
  const labelText = labels.join('\n');
  const list = useMemo(
    () => buildNavigationList(labelText ? labelText.split('\n').map((label) => ({ label })) : []),
    [labelText],
  );
  const { selectedNode, handleKeyDown } = useListKeyboardNavigation<{ label: string }>({
    list,
    isSameEntry: (a, b) => a.label === b.label,
    // The lookup uses the actions of the current render and takes the first with this label, so
    // labels have to differ. A disabled number can be selected, but Enter on it does nothing.
    onEnter({ value }) {
      const action = actions.find(({ label }) => label === value.label);
      if (!action?.isDisabled) action?.run('enter');
    },
    onArrowLeft: close,
    onEscape: closeByKey,
  });

  return {
    field,
    actions,
    selectedLabel: selectedNode?.value.label,
    handleKeyDown,
    open: (next: ResultField) => {
      setField(next);
      focusInput();
    },
    close,
    closeByKey,
  };
}
