/*
 * Carries out what the user picks in the results or the detail pane: it places a call, shows a
 * contact or starts the search for similar numbers. Each choice first passes the check whether its
 * number can be dialled now, then is reported, carried out and followed by closing the dialog. The
 * search for similar numbers is the exception, as its results appear in the same dialog. Calls
 * from the list and from the detail pane share one dial function, and thus the same sender.
 */
import type { ResultField } from '@/renderer/contacts/search/searchResults';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { setCurrentSlideover, useAppDispatch } from '@/renderer/store';
import type { DetailCallbacks } from './detail/buildOmnibarDetailActions';
import { useDetailCallbacks } from './detail/useDetailCallbacks';
import type { SenderOption } from './resolveDialSender';
import type { OmnibarParams } from './resolveOmnibarParams';
import { useIsDialBlocked } from './results/useIsDialBlocked';
import type { SelectableEntry } from './search/composeResults';
import { trackOmnibarClosed } from './trackOmnibarClosed';
import { type CallTrigger, useOmnibarDial } from './useOmnibarDial';

type ActionOptions = {
  params: OmnibarParams;
  sender: SenderOption | null | undefined;
  isClick2DialChecked: boolean;
  searchSimilar: () => void;
  closeDialog: () => void;
};

/** What happens when something in the omnibar is chosen. */
export function useOmnibarActions({
  params,
  sender,
  isClick2DialChecked,
  searchSimilar,
  closeDialog,
}: ActionOptions) {
  const dispatch = useAppDispatch();
  const dial = useOmnibarDial(params, sender, isClick2DialChecked);
  const isDialBlocked = useIsDialBlocked(params.searchType);
  const detailCallbacks: DetailCallbacks = {
    ...useDetailCallbacks(closeDialog),
    // Added here because it needs dial, which knows the sender. Its starting point tells these
    // calls from those made in the list.
    onDial(number, contact, callTrigger) {
      dial(number, { contact, callTrigger, callStartingPoint: 'Omnibar Detail' });
      if (callTrigger === 'enter') trackOmnibarClosed('CALL_STARTED');
      closeDialog();
    },
  };

  // A contact is called on its displayNumber, the one its row offers. If it has none, choosing it
  // opens the contact's details in the slideover instead of calling.
  const callField = (field: ResultField, callTrigger: CallTrigger) => {
    if (field.type === 'number') return dial(field.data, { callTrigger });
    const { contact, displayNumber } = field.data;
    if (displayNumber) return dial(displayNumber.e164, { contact, callTrigger });
    dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
  };

  return {
    choose(entry: SelectableEntry, callTrigger: CallTrigger) {
      if (entry.type === 'similar-results') {
        amplitudeTrack({ name: 'Omnibar Similar Results Clicked' });
        searchSimilar();
        // Returns before closeDialog, so that the omnibar stays open for the new results.
        return;
      }
      // A blocked number leaves the dialog open and reports nothing. A contact without a number
      // gives undefined, which is never blocked, so its details can be opened even when no call is
      // possible.
      if (isDialBlocked(entry.type === 'number' ? entry.data : entry.data.displayNumber?.e164)) return;
      trackHit(entry);
      callField(entry, callTrigger);
      closeDialog();
    },
    // Opening the details of a search hit counts as a click on that hit too, in addition to the
    // event for the pane.
    trackDetail(field: ResultField) {
      const fieldType = field.type === 'number' ? 'number' : 'contact';
      amplitudeTrack({ name: 'Omnibar Detail Opened', properties: { field_type: fieldType } });
      trackHit(field);
    },
    detailCallbacks,
  };
}

/**
 * Only contacts that carry search data are reported. composeResults supplies it for hits with both
 * a version and a ranking, and not for favourites or the owners of a typed number.
 */
function trackHit(field: ResultField) {
  if (field.type !== 'contact-unified' || !field.searchMeta) return;
  const { searchVersion, ranking, highlightPaths } = field.searchMeta;
  amplitudeTrack({
    name: 'Omnibar Search Result Clicked',
    properties: { search_version: searchVersion, ranking, highlight_paths: highlightPaths },
  });
}
