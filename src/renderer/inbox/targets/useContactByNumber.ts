/*
 * Finds the contact for a phone number through a cached query, and returns the number in its
 * formatted forms as well. The E.164 form is both the cache key and the switch: without it no
 * lookup runs. If several contacts share the number, the first one counts.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSharedContact } from '@/renderer/contacts/useContactById';
import { getContactsByPhoneNumber } from '@/renderer/core/crm/getContactsByPhoneNumber';
import { isRefusal } from '@/renderer/core/crm/platformErrors';
import { appLogger } from '@/renderer/core/logging';
import { createPhoneNumberEntry, normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';

const FRESH_MS = 60_000;

/** The contact behind a number: none while it is looked up and when that fails. */
export function useContactByNumber(number: string | null | undefined, region: string) {
  const formattedNumber = useMemo(
    () => createPhoneNumberEntry(normalizeStoredPhoneNumber(number ?? ''), region),
    [number, region],
  );
  const { data, isFetching } = useQuery({
    queryKey: ['contact', 'firstOfNumber', formattedNumber.e164],
    enabled: !!formattedNumber.e164,
    staleTime: FRESH_MS,
    // The number of failures plays no part: only an error that `isRefusal` recognises ends the
    // retries.
    retry: (_failures, error) => !isRefusal(error),
    queryFn: async () => {
      try {
        // No match becomes null, since a query function may not resolve to undefined.
        return (await getContactsByPhoneNumber(formattedNumber))?.[0] ?? null;
      } catch (error) {
        appLogger.error('Failed to get contacts by phone number', error);
        throw error;
      }
    },
  });
  // An earlier answer may name a contact that is gone.
  useSharedContact(isFetching ? undefined : data);
  return { contact: data ?? undefined, isFetching, formattedNumber };
}
