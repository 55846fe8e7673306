/*
 * Gathers from several hooks what the omnibar can list, and lets composeResults decide what is
 * shown. Text that can be dialled goes to the look-up of owners, other text to the contact search,
 * and empty text brings up favourites and, when a participant is added, the contacts of the scope.
 * The sources answer at different times, so the results are composed anew whenever one of them
 * changes. Hits that belong to an earlier text are marked as outdated on the way.
 */
import { useEffect, useMemo } from 'react';
import { buildContactSearchResult } from '@/renderer/contacts/search/buildContactSearchResult';
import { useContactSearchQuery } from '@/renderer/contacts/search/useContactSearchQuery';
import { useContactById } from '@/renderer/contacts/useContactById';
import { useContactPages } from '@/renderer/contacts/useContactPages';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { getColleagueId } from '@/renderer/core/crm/contactRecord';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import type { ContactScope } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import { composeResults, isDialableText } from './composeResults';
import { sortScopeContacts } from './sortScopeContacts';
import { useFavoriteContacts } from './useFavoriteContacts';
import { useLastUsedNumbers } from './useLastUsedNumbers';
import { useNumberOwners } from './useNumberOwners';

type SearchOptions = {
  searchType: OmnibarSearchType;
  text: string;
  scope: ContactScope;
  isSimilarSearchWanted: boolean;
  channelId: string | undefined;
};

/** Everything that the omnibar can offer for what is typed. */
export function useOmnibarSearch({
  searchType,
  text,
  scope,
  isSimilarSearchWanted,
  channelId,
}: SearchOptions) {
  const user = useCurrentUser();
  const ownContactId = getColleagueId(user.webUserId);
  const typedNumber = toE164(text, user.getPhoneNumberRegion());
  const isNumber = isDialableText(text);
  const lastUsedNumbers = useLastUsedNumbers(channelId);
  // Known before anything is typed, as Enter may follow at once.
  const { contact: self } = useContactById(searchType === 'addParticipant' ? ownContactId : null);
  // When the user types their own number to add a participant, self is the owner at once.
  // composeResults then drops that contact and doesn't list the bare number either, so Enter can't
  // choose it.
  const owners = useNumberOwners(text, user.getPhoneNumberRegion(), self);
  // A dialable text is searched for only once similar numbers are asked for.
  const search = useContactSearchQuery(text, scope, !isNumber || isSimilarSearchWanted);
  const { data: hits, isPlaceholderData: areHitsOutdated } = search;
  // Outdated hits are held back, or they would be counted with the length of the new text.
  useSearchStatistics(text, areHitsOutdated ? undefined : hits);

  // Only then are scope contacts listed, so otherwise they are neither sorted nor paged.
  const isChoosing = searchType === 'addParticipant' && text.trim() === '';
  const { favorites, contacts: favoriteContacts } = useFavoriteContacts(scope);
  const pages = useContactPages(scope, isChoosing);
  const scopeContacts = useMemo(
    () => (isChoosing ? sortScopeContacts(pages.contacts, favorites) : []),
    [isChoosing, pages.contacts, favorites],
  );

  // The memo keeps the navigation list the same object until a source changes; composeResults
  // builds new entries on every run.
  const results = useMemo(() => {
    const toGroup = (contact: (typeof favoriteContacts)[number]) =>
      buildContactSearchResult(contact, [], lastUsedNumbers.get(contact.id));
    return composeResults({
      searchType,
      text,
      typedNumber,
      favorites: favoriteContacts.map(toGroup),
      scopeContacts: scopeContacts.map(toGroup),
      owners,
      hits,
      areHitsOutdated,
      isSimilarSearchWanted,
      lastUsedNumbers,
      ownContactId,
    });
  }, [
    searchType,
    text,
    typedNumber,
    favoriteContacts,
    scopeContacts,
    owners,
    hits,
    areHitsOutdated,
    isSimilarSearchWanted,
    lastUsedNumbers,
    ownContactId,
  ]);

  // Fetching again for hits that already fit the text doesn't count as searching.
  const isSearching = search.isFetching && (!hits || areHitsOutdated);
  return {
    results,
    isSearching,
    isOutdated: !isNumber && areHitsOutdated,
    errorText: search.error?.message,
    loadMore: isChoosing && pages.hasMore ? pages.fetchNextPage : undefined,
  };
}

/**
 * Sends one event per answer: 5 hits for "ann" give total_results 5 and query_length 3. An answer
 * without hits is reported too, with 0, while missing hits or an empty text send nothing.
 */
function useSearchStatistics(text: string, hits: readonly unknown[] | undefined) {
  const queryLength = text.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: one event for each answer, not for each key
  useEffect(() => {
    if (!hits || queryLength === 0) return;
    amplitudeTrack({
      name: 'Omnibar Search Performed',
      properties: { total_results: hits.length, query_length: queryLength },
    });
  }, [hits]);
}
