import { useMemo } from 'react';
import { useLocation } from 'react-router';

/** The query of the current location; the same object for as long as the query text stays the same. */
export function useSearchParams(): URLSearchParams {
  const { search } = useLocation();
  return useMemo(() => new URLSearchParams(search), [search]);
}
