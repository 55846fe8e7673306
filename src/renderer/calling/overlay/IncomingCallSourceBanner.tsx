/*
 * Builds one line from the source of a ringing call: its type picks the wording, and its channelId
 * is looked up in the account for the icon and the name.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { useAccountState } from '@/renderer/store';
import type { IncomingCallSource } from '@/renderer/telephony/vocabulary';
import { ChannelIcon } from '@/renderer/ui';
import styles from './IncomingCallSourceBanner.module.css';

/** Says which channel a ringing call was made to at first, or who hands it over. */
export function IncomingCallSourceBanner({ incomingCallSource }: { incomingCallSource: IncomingCallSource }) {
  const { channels } = useAccountState();
  // Stays undefined for a channel that the account doesn't list; the line then shows a locked icon
  // and a general text in place of the name.
  const channel = channels.find(({ id }) => id === incomingCallSource.channelId);
  return (
    <p className={styles.source}>
      <Icons.DesktopForwarded />
      {t(incomingCallSource.type === 'transfer' ? k.global_call_transferInfo : k.global_call_forwardedInfo)}
      <ChannelIcon icon={channel?.getIcon()} isLocked={!channel} hasBackground={false} />
      <span className={styles.name}>{channel?.getName() ?? t(k.global_call_forwardedInfo_locked)}</span>
    </p>
  );
}
