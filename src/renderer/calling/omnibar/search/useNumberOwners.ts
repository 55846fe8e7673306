import { useQuery } from '@tanstack/react-query';
import { createPhoneNumberEntry } from '@/renderer/contacts/phoneNumbers';
import { integrationPlatformService } from '@/renderer/integrations/integrationPlatformService';
import { isDialableText } from './composeResults';
import { OMNIBAR_SEARCH_DELAY_MS } from './useContactSearchQuery';
import { wait } from './wait';

/** The contacts that a typed number belongs to; null while that is unknown. */
export function useNumberOwners(text: string, region: string) {
  const { data = null } = useQuery({
    queryKey: ['contact', 'byPhoneNumber', text, region],
    enabled: isDialableText(text),
    retry: false,
    queryFn: async ({ signal }) => {
      await wait(OMNIBAR_SEARCH_DELAY_MS, signal);
      const number = createPhoneNumberEntry(text, region);
      return integrationPlatformService.getContactsByPhoneNumber(number, { signal });
    },
  });
  return data;
}
