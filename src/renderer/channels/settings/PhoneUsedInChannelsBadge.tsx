/*
 * Shows how many channels use a phone, found by matching the phone's id against the selected phone
 * in the stored channel settings. Several channels give a count with their names in a tooltip, a
 * single one is named directly.
 */
import { k, t } from '@/i18n';
import { type Channel, type Phone, useAccountState } from '@/renderer/store';
import { Badge, ChannelIcon, Tooltip } from '@/renderer/ui';
import styles from './PhoneUsedInChannelsBadge.module.css';

type PhoneUsedInChannelsBadgeProps = {
  phone: Phone;
  /** Not worth a badge when it is the only one. */
  currentChannel?: Channel;
};

/** In which channels the user calls from this phone. */
export function PhoneUsedInChannelsBadge({ phone, currentChannel }: PhoneUsedInChannelsBadgeProps) {
  const { channels, channelSettings } = useAccountState();
  // Settings whose channel is not in the list fall away here, as flatMap flattens the empty array
  // to nothing.
  const usedIn = Object.entries(channelSettings)
    .filter(([, settings]) => settings.selectedPhoneId === phone.id)
    .flatMap(([channelId]) => channels.find(({ id }) => id === channelId) ?? []);

  if (usedIn.length > 1) {
    const list = usedIn.map((channel) => (
      <span key={channel.id} className={styles.channel}>
        <ChannelIcon icon={channel.getIcon()} hasBackground={false} />
        <span className={styles.text}>{channel.getName()}</span>
      </span>
    ));
    return (
      <Tooltip content={list} usePortal>
        <Badge label={t(k.global_label_usage, usedIn.length)} />
      </Tooltip>
    );
  }
  // At most one entry is left here. With usedIn = [A] and currentChannel A nothing shows, whereas
  // [A, B] took the branch above, which counts A too.
  const [channel] = usedIn;
  if (!channel || channel.id === currentChannel?.id) return null;
  const label = <span className={styles.text}>{t(k.global_label_usage_channel, channel.getName())}</span>;
  return <Badge className={styles.badge} label={label} />;
}
