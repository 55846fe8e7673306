import { useQuery } from '@tanstack/react-query';
import { SEARCH_DELAY_MS } from '@/renderer/contacts/search/useContactSearchQuery';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { wait } from '@/renderer/core/waiting';
import { isDialableText } from './composeResults';

/** The contacts that a typed number belongs to; null while that is unknown. */
export function useNumberOwners(text: string, region: string) {
  const { data = null } = useQuery({
    queryKey: ['contact', 'byPhoneNumber', text, region],
    enabled: isDialableText(text),
    retry: false,
    queryFn: async ({ signal }) => {
      await wait(SEARCH_DELAY_MS, signal);
      const number = createPhoneNumberEntry(text, region);
      return integrationPlatformService.getContactsByPhoneNumber(number, { signal });
    },
  });
  return data;
}
