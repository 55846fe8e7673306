/*
 * Chooses between two ways of picking a sender, by the account's feature flag, and returns the
 * chosen line along with the control that changes it. Both choices keep their state in their own
 * hooks, and the control only reads and sets that state. So the sender and what the control shows
 * can't differ.
 */
import type { ReactNode } from 'react';
import { useAccountFeatureFlags, useAccountState, useCurrentUser } from '@/renderer/store';
import type { SenderOption } from '../resolveDialSender';
import type { OmnibarParams } from '../resolveOmnibarParams';
import { ClassicCallerIdSelect } from './ClassicCallerIdSelect';
import { useSenderPhoneOptions } from './useSenderPhoneOptions';
import { useZelSenderNumberChoice } from './useZelSenderNumberChoice';
import { ZelSenderNumberSelect } from './ZelSenderNumberSelect';

/** The line to call from, and the control that changes it, for the account's kind of PBX. */
export function useOmnibarSender({ channelId, channelPhoneId, senderPhoneNumber }: OmnibarParams): {
  /**
   * Without a line to call from it is null on the classic PBX and undefined on the other, so test
   * for both.
   */
  sender: SenderOption | null | undefined;
  select: ReactNode;
} {
  const { hasZelPbx } = useAccountFeatureFlags();
  const { channels } = useAccountState();
  const { webUserId } = useCurrentUser();
  // Both hooks run whatever the flag says, since React needs the same hooks in the same order on
  // each render. The branch may come only after them.
  const phones = useSenderPhoneOptions(channelId, channelPhoneId);
  const [choice, setChoice, options] = useZelSenderNumberChoice({
    channelId,
    phoneNumber: senderPhoneNumber,
  });

  if (!hasZelPbx) {
    const { selectedPhoneOption, senderNumberOptions, setSelectedPhoneOption } = phones;
    const select = (
      <ClassicCallerIdSelect
        selectedOption={selectedPhoneOption}
        options={senderNumberOptions}
        setOption={setSelectedPhoneOption}
      />
    );
    return { sender: selectedPhoneOption, select };
  }
  const select = (
    <ZelSenderNumberSelect
      selectedOption={choice}
      options={options}
      setOption={setChoice}
      channels={channels}
      webUserId={webUserId}
    />
  );
  return { sender: choice, select };
}
