import { useMemo, useState } from 'react';
import {
  isPersonalChannel,
  type SenderNumberOption,
  senderNumberOptions,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';

/** A channel and the user's number in it, on the zel PBX. */
export type ZelSenderOption = SenderNumberOption;

type Wanted = { channelId?: string; phoneNumber?: string };

/** The choice is made once, as soon as there is something to choose from, and stays until the user changes it. */
export function useZelSenderNumberChoice(wanted?: Wanted | null) {
  const { getPhoneNumberRegion, webUserId } = useCurrentUser();
  const region = getPhoneNumberRegion();
  const channels = useAppSelector((state) => state.account.channels);
  const options = useMemo(
    () => senderNumberOptions(channels, region, webUserId),
    [channels, region, webUserId],
  );
  const [choice, setChoice] = useState<ZelSenderOption>();
  if (!choice) {
    const isWanted = (option: ZelSenderOption) =>
      option.channelId === wanted?.channelId && option.phoneNumber === wanted.phoneNumber;
    const personalId = channels.find(isPersonalChannel)?.id;
    const first = options.find(isWanted) ?? options.find(({ channelId }) => channelId === personalId);
    if (first) setChoice(first);
  }
  return [choice, setChoice, options] as const;
}
