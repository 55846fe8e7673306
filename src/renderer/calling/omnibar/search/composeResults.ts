import { buildContactSearchResult } from '@/renderer/contacts/search/buildContactSearchResult';
import {
  appendNavigationNode,
  type NavigationNode,
  navigationListFromGroups,
} from '@/renderer/contacts/search/navigationList';
import type { ResultField, ResultGroup } from '@/renderer/contacts/search/searchResults';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { isDialableInput } from '@/renderer/core/numbers/phoneNumbers';
import type { OmnibarSearchType } from '../resolveOmnibarParams';

/** Something to dial, not just signs between digits. */
export const isDialableText = (text: string): boolean => isDialableInput(text) && /[\d*]/.test(text);

const numberResultGroup = (text: string): ResultGroup => ({
  type: 'number',
  fields: [{ type: 'number', data: text }],
});

export type ResultSources = {
  searchType: OmnibarSearchType;
  text: string;
  /** The typed text in full international form. */
  typedNumber: string;
  favorites: ResultGroup[];
  /** The contacts to choose from before anything is typed. */
  scopeContacts: ResultGroup[];
  /** Who owns the typed number; nothing while that is unknown. */
  owners: ContactRecord[] | null;
  hits?: ContactSearchHit[];
  /** The hits still are those of the text before; they may be shown, but nothing may choose one by itself. */
  areHitsOutdated: boolean;
  isSimilarSearchWanted: boolean;
  lastUsedNumbers: ReadonlyMap<string, string>;
  /** The user's own contact. Nobody can hand a call over to themselves. */
  ownContactId: string;
};

/** Chosen, it looks for contacts with numbers like the typed one. */
type SimilarResultsEntry = { type: 'similar-results' };
export type SelectableEntry = ResultField | SimilarResultsEntry;

export type OmnibarResults = {
  favoriteGroups: ResultGroup[];
  resultGroups: ResultGroup[];
  /** What the keyboard walks through. */
  navigation: NavigationNode<SelectableEntry> | null;
  similarResults: SimilarResultsEntry | null;
};

function hitGroup(
  { document, highlights, searchVersion, ranking }: ContactSearchHit,
  lastUsedNumbers: ReadonlyMap<string, string>,
) {
  const meta =
    searchVersion !== undefined && ranking !== undefined
      ? { searchVersion, ranking, highlightPaths: highlights.map(({ path }) => path) }
      : undefined;
  return buildContactSearchResult(document, highlights, lastUsedNumbers.get(document.id), meta);
}

/** What the omnibar lists for a text, given everything that is known so far. */
export function composeResults(sources: ResultSources): OmnibarResults {
  const { searchType, text, typedNumber, favorites, scopeContacts, owners, lastUsedNumbers } = sources;
  const isOffered = ({ fields: [field] }: ResultGroup) =>
    searchType !== 'addParticipant' ||
    field?.type !== 'contact-unified' ||
    field.data.contact.id !== sources.ownContactId;
  function present(results: ResultGroup[], favoriteResults: ResultGroup[] = []): OmnibarResults {
    const favoriteGroups = favoriteResults.filter(isOffered);
    const resultGroups = results.filter(isOffered);
    const navigation = navigationListFromGroups([...favoriteGroups, ...resultGroups]);
    return { favoriteGroups, resultGroups, navigation, similarResults: null };
  }
  if (text.trim() === '') return present(searchType === 'addParticipant' ? scopeContacts : [], favorites);

  const hitGroups = (sources.hits ?? []).map((hit) => hitGroup(hit, lastUsedNumbers));
  if (!isDialableText(text)) {
    const results = present(hitGroups);
    return sources.areHitsOutdated ? { ...results, navigation: null } : results;
  }
  if (owners?.length) {
    return present(
      owners.map((owner) =>
        buildContactSearchResult(owner, [], lastUsedNumbers.get(owner.id), undefined, typedNumber),
      ),
    );
  }
  const typed = numberResultGroup(text);
  if (sources.isSimilarSearchWanted) return present([typed, ...(sources.areHitsOutdated ? [] : hitGroups)]);
  const results = present([typed]);
  if (searchType === 'click2Dial') return results;
  const similarResults: SimilarResultsEntry = { type: 'similar-results' };
  return { ...results, similarResults, navigation: appendNavigationNode(results.navigation, similarResults) };
}
