import { useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import type { OmnibarSearchType } from '../resolveOmnibarParams';

/** Whether a row's number can't be called now, by mouse or by Enter. */
export function useIsDialBlocked(searchType: OmnibarSearchType): (number: string | undefined) => boolean {
  const { canDial } = useMultiCall();
  // The phone can be registered sooner, but there is no sender before the channels.
  const areChannelsKnown = useAppSelector(({ account }) => account.lastFetchedChannel !== null);
  return (number) => searchType !== 'addParticipant' && !!number && !(areChannelsKnown && canDial(number));
}
