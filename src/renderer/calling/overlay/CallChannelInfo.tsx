/*
 * Shows the name of a call's channel and, where it tells something, the number that the call runs
 * on. The channel is looked up by id in the account state, and isNumberOfChannel decides about the
 * number: an empty one is left out, and with hasZelPbx only an anonymous number or one listed for
 * the channel passes.
 */
import clsx from 'clsx';
import { isAnonymousNumber, localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { type Channel, useAccountFeatureFlags, useAccountState, useCurrentUser } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { ChannelIcon } from '@/renderer/ui';
import styles from './CallChannelInfo.module.css';

type CallChannelInfoProps = {
  callState: Pick<CallView, 'inboxEventIdentifier' | 'onPhoneNumber'>;
  className?: string;
  showIcon?: boolean;
};

/** The channel that the call runs in and the user's own number there. */
export function CallChannelInfo({ callState, className, showIcon = true }: CallChannelInfoProps) {
  const { inboxEventIdentifier, onPhoneNumber } = callState;
  const { channels } = useAccountState();
  // Can be null, which counts as false: any number that isn't empty is then shown.
  const { hasZelPbx } = useAccountFeatureFlags();
  const region = useCurrentUser().getPhoneNumberRegion();
  const channel = channels.find(({ id }) => id === inboxEventIdentifier.channelId);
  // Without a known channel the number is left out too, as there is no list to check it against.
  if (!channel) return null;
  return (
    <p className={clsx(styles.channel, className)}>
      {showIcon && <ChannelIcon icon={channel.getIcon()} hasBackground={false} />}
      <span className={styles.name}>{channel.getName()}</span>
      {isNumberOfChannel(onPhoneNumber, channel, hasZelPbx) && (
        <span className={styles.number}>- {localizePhoneNumber(onPhoneNumber, region)}</span>
      )}
    </p>
  );
}

/** On the zel PBX a call can carry a number that says nothing about its channel. */
const isNumberOfChannel = (number: string, { phoneNumbers }: Channel, hasZelPbx: boolean | null) =>
  number !== '' && (!hasZelPbx || phoneNumbers.includes(number) || isAnonymousNumber(number));
