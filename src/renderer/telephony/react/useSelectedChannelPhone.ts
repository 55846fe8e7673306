/*
 * Looks up the phone for a channel in the store: the one that the channel's settings name, else
 * the first phone if the channel is private, else undefined.
 */
import { type Phone, useAppSelector } from '@/renderer/store';

/** The phone of the server-side engine from which the user calls in a channel. */
export function useSelectedChannelPhone(channelId: string): {
  selectedChannelPhone: Phone | undefined;
  isExplicitlySet: boolean;
} {
  const selectedPhoneId = useAppSelector(
    ({ account }) => account.channelSettings[channelId]?.selectedPhoneId,
  );
  const isPrivate = useAppSelector(
    ({ account }) => account.channels.find(({ id }) => id === channelId)?.type === 'private',
  );
  const phones = useAppSelector((state) => state.phones.phones);
  // An id that no listed phone has counts as no match, yet isExplicitlySet is true for it.
  const selected = phones.find(({ id }) => id === selectedPhoneId);
  return {
    selectedChannelPhone: selected ?? (isPrivate ? phones[0] : undefined),
    isExplicitlySet: !!selectedPhoneId,
  };
}
