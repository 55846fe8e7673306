/*
 * Writes a sender number to the user's channels that lack one, and looks again when channels,
 * settings or phones change. The choice comes from the user's earlier settings where there are
 * any, and otherwise depends on the PBX. A ref holds the ids already written and state holds the
 * failed ones, which keeps a channel from being written over and over.
 */
import { useEffect, useRef, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';
import {
  type Channel,
  type ChannelSettings,
  type Phone,
  selectedPhoneCallerId,
  setChannelSenderNumber,
  useAccountFeatureFlags,
  useAccountState,
  useCurrentUser,
  usePhonesState,
} from '@/renderer/store';
import { useTimeout } from '@/renderer/ui';

const RETRY_DELAY_MS = 30_000;

/** Gives every channel that has none a number for the user's outgoing calls. */
export function useSenderNumberDefaults(): void {
  const user = useCurrentUser();
  const { masterSipId, webUserId } = user;
  const region = user.getPhoneNumberRegion();
  const { channels, channelSettings } = useAccountState();
  const { phones } = usePhonesState();
  const { hasZelPbx } = useAccountFeatureFlags();
  const written = useRef(new Set<string>());
  const [failedIds, setFailedIds] = useState<string[]>([]);
  // Emptying the list runs the effect below again, which retries the failed channels; with no
  // failures the null delay keeps the timer off.
  useTimeout(() => setFailedIds([]), failedIds.length > 0 ? RETRY_DELAY_MS : null);

  useEffect(() => {
    for (const channel of channels) {
      const { id } = channel;
      if (channel.senderNumbers?.[webUserId] || written.current.has(id) || failedIds.includes(id)) continue;
      const number = chooseSenderNumber(channel, channelSettings[id], phones, !!hasZelPbx);
      if (!number) continue;
      // The channel comes back with the number a moment later; until then it mustn't be written again.
      written.current.add(id);
      setChannelSenderNumber(masterSipId, id, webUserId, number, region).catch((error) => {
        appLogger.error(`Failed to update sender number for channel ${id}`, error);
        // The id moves from the ref to the failed list, where it blocks a new attempt until the
        // delay has passed.
        written.current.delete(id);
        setFailedIds((ids) => [...ids, id]);
      });
    }
  }, [channels, channelSettings, phones, hasZelPbx, masterSipId, webUserId, region, failedIds]);
}

export function chooseSenderNumber(
  { phoneNumbers }: Pick<Channel, 'phoneNumbers'>,
  settings: ChannelSettings | undefined,
  phones: readonly Phone[],
  hasZelPbx: boolean,
): string | undefined {
  // Settings that yield no number fall through to the last line. There hasZelPbx gives the
  // channel's first number, or 'suppressed' if it has none, while the classic PBX gives undefined
  // and the caller skips the channel.
  if (settings) {
    const chosen = settings.selectedPhoneNumber ?? selectedPhoneCallerId(settings, phones) ?? phoneNumbers[0];
    if (chosen) return chosen;
  }
  return hasZelPbx ? (phoneNumbers[0] ?? 'suppressed') : undefined;
}
