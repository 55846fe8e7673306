/*
 * Looks up the contacts that own a typed number, after a short delay and only for text that can be
 * dialled, and gives null both while there is no answer and after a failure.
 */
import { useQuery } from '@tanstack/react-query';
import { SEARCH_DELAY_MS } from '@/renderer/contacts/search/useContactSearchQuery';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { createPhoneNumberEntry, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { wait } from '@/renderer/core/waiting';
import { isDialableText } from './composeResults';

/** The contacts that a typed number belongs to; null while that is unknown. A contact that is known needs no look-up. */
export function useNumberOwners(text: string, region: string, known: ContactRecord | null) {
  const typedNumber = toE164(text, region);
  const { data = null } = useQuery({
    queryKey: ['contact', 'byPhoneNumber', text, region],
    enabled: isDialableText(text),
    retry: false,
    placeholderData: known?.phoneNumbers.some(({ e164 }) => e164 === typedNumber) ? [known] : undefined,
    queryFn: async ({ signal }) => {
      // Each text has its own query key, so typing on leaves this query unused. As the signal is
      // read here, it is then aborted, and a wait cut short sends no request.
      await wait(SEARCH_DELAY_MS, signal);
      const number = createPhoneNumberEntry(text, region);
      return integrationPlatformService.getContactsByPhoneNumber(number, { signal });
    },
  });
  return data;
}
