import { useMemo, useState } from 'react';
import {
  type ChannelPhoneOption,
  channelPhoneSelectOptions,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';

/** A channel and the phone to call from, on the classic PBX. */
export type ClassicSenderOption = ChannelPhoneOption;
/** A channel with all phones of the user. */
export type ClassicSenderGroup = ReturnType<typeof channelPhoneSelectOptions>[number];

/** The wanted phone in the wanted channel, or the nearest that can place a call now. */
export function pickClassicSenderOption(
  groups: readonly ClassicSenderGroup[],
  channelId?: string,
  phoneId?: string,
): ClassicSenderOption | null {
  const usable = groups
    .map(({ id, options }) => ({ id, options: options.filter(({ disabled }) => !disabled) }))
    .filter(({ options }) => options.length > 0);
  const ofChannel = usable.find(({ id }) => id === channelId)?.options;
  return (
    ofChannel?.find((option) => option.phoneId === phoneId) ?? ofChannel?.[0] ?? usable[0]?.options[0] ?? null
  );
}

/** The user's phones by channel, and the one that is chosen. A phone that goes offline gives way to another. */
export function useSenderPhoneOptions(channelId?: string, phoneId?: string) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const phones = useAppSelector((state) => state.phones.phones);
  const channels = useAppSelector((state) => state.account.channels);
  const senderNumberOptions = useMemo(
    () => channelPhoneSelectOptions(phones, channels, region),
    [phones, channels, region],
  );
  const [chosen, setSelectedPhoneOption] = useState<ClassicSenderOption | null>(null);
  // One that was offline when the user chose it stays chosen.
  const current = senderNumberOptions
    .flatMap(({ options }) => options)
    .find(({ id, disabled }) => id === chosen?.id && (!disabled || chosen.disabled));
  return {
    senderNumberOptions,
    selectedPhoneOption:
      current ?? pickClassicSenderOption(senderNumberOptions, chosen?.channelId ?? channelId, phoneId),
    setSelectedPhoneOption,
  };
}
