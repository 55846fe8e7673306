import type { SearchHighlight } from '@/renderer/core/crm/integrationPlatformService';

/** A found document in the form of the CRMs' own search. */
export type LocalSearchResult<T> = {
  document: T;
  highlights: SearchHighlight[];
  score: { searchScore: 0 };
};

/** The text in pieces, alternating between what wasn't and what was searched for. */
export function splitSearchHits(path: string, text: string, query: string): SearchHighlight[] {
  const wanted = query.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  const pieces = query ? text.split(new RegExp(`(${wanted})`, 'i')) : [text];
  const texts = pieces
    .map((value, index) => ({ value, type: index % 2 ? ('hit' as const) : ('text' as const) }))
    .filter(({ value }) => value !== '');
  return [{ path, texts, score: 0 }];
}

type Leaf = string | number;

/** Every value by its dotted path. What stands in lists is gathered under one path, without the places. */
function flattenObjectPaths(object: object): Map<string, Leaf | Leaf[]> {
  const paths = new Map<string, Leaf | Leaf[]>();
  const walk = (parent: object, parentPath: string, isInList: boolean) => {
    for (const [key, value] of Object.entries(parent)) {
      const path = Array.isArray(parent) ? parentPath : [parentPath, key].filter(Boolean).join('.');
      if (typeof value === 'object' && value !== null) walk(value, path, isInList || Array.isArray(value));
      if (typeof value !== 'string' && typeof value !== 'number') continue;
      paths.set(path, isInList ? [paths.get(path) ?? [], value].flat() : value);
    }
  };
  walk(object, '', Array.isArray(object));
  return paths;
}

/** Searches a list that is already here, for the text as it was typed. */
export function searchLocalDocuments<T>(
  documents: readonly T[],
  query: string,
  fieldPaths: readonly string[],
  includeAll = false,
  { maxResultCount }: { maxResultCount?: number } = {},
): LocalSearchResult<T>[] {
  const isFound = ({ texts }: SearchHighlight) =>
    (includeAll && query === '') || texts.some(({ type }) => type === 'hit');
  return documents
    .flatMap((document): LocalSearchResult<T>[] => {
      if (typeof document !== 'object' || document === null) return [];
      const values = flattenObjectPaths(document);
      const highlights = fieldPaths
        .flatMap((path) =>
          [values.get(path) ?? []].flat().flatMap((v) => splitSearchHits(path, String(v), query)),
        )
        .filter(isFound);
      return highlights.length > 0 ? [{ document, highlights, score: { searchScore: 0 } }] : [];
    })
    .slice(0, maxResultCount);
}
