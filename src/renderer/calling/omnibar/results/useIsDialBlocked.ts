import type { OmnibarSearchType } from '@/renderer/contacts/search/omnibarTypes';
import { useMultiCall } from '@/renderer/telephony/react';

/** Whether a row's number can't be called now, by mouse or by Enter. */
export function useIsDialBlocked(searchType: OmnibarSearchType): (number: string | undefined) => boolean {
  const { canDial } = useMultiCall();
  return (number) => searchType !== 'addParticipant' && !!number && !canDial(number);
}
