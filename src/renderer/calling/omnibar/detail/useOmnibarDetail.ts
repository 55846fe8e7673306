import { type KeyboardEvent, useMemo, useState } from 'react';
import { buildNavigationList } from '@/renderer/contacts/search/navigationList';
import { OmnibarElementId, type OmnibarField } from '@/renderer/contacts/search/omnibarTypes';
import { useListKeyboardNavigation } from '@/renderer/contacts/search/useListKeyboardNavigation';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { buildOmnibarDetailActions, type DetailCallbacks } from './buildOmnibarDetailActions';

const focusInput = () => document.getElementById(OmnibarElementId.INPUT)?.focus();

/** The result whose details are open, and the selection among what can be done with it. */
export function useOmnibarDetail(callbacks: DetailCallbacks) {
  const [field, setField] = useState<OmnibarField | null>(null);
  const phoneNumberRegion = useCurrentUser().getPhoneNumberRegion();
  const channels = useAppSelector((state) => state.account.channels);
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const canCreateContact = useAppSelector((state) =>
    state.integrations.grantedFeatures.includes('CONTACT_WRITE'),
  );
  const context = { channels, favorites, phoneNumberRegion, canCreateContact, callbacks };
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
  const labels = actions.filter(({ isDisabled }) => !isDisabled).map(({ label }) => label);
  const labelText = labels.join('\n');
  const list = useMemo(
    () => buildNavigationList(labelText ? labelText.split('\n').map((label) => ({ label })) : []),
    [labelText],
  );
  const { selectedNode, handleKeyDown } = useListKeyboardNavigation<{ label: string }>({
    list,
    isSameEntry: (a, b) => a.label === b.label,
    onEnter: ({ value }) => actions.find(({ label }) => label === value.label)?.run('enter'),
    onArrowLeft: close,
    onEscape: closeByKey,
  });

  return {
    field,
    actions,
    selectedLabel: selectedNode?.value.label,
    handleKeyDown,
    open: (next: OmnibarField) => {
      setField(next);
      focusInput();
    },
    close,
    closeByKey,
  };
}
