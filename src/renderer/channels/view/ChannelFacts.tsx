/*
 * Shows up to two facts next to the tabs of a channel, each with a tooltip: the follow-up time of
 * a contact center and the caller ID. The caller ID can be clicked to copy it, and useCallerId
 * finds it in one of two ways, depending on whether the account is on the zel PBX.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import {
  areAllPhonesOffline,
  type Channel,
  channelSenderNumber,
  isContactCenterChannel,
  useAccountFeatureFlags,
  useCurrentUser,
  usePhonesState,
} from '@/renderer/store';
import { useSelectedChannelPhone } from '@/renderer/telephony/react';
import { CopyContextMenu, copyToClipboard, Tooltip } from '@/renderer/ui';
import styles from './ChannelHeader.module.css';

/** The follow-up time, and the number that calls from this channel show. */
export function ChannelFacts({ channel }: { channel: Channel }) {
  const callerId = useCallerId(channel);
  // Other channels and a missing time both become 0, which hides the fact.
  const followUpSeconds = isContactCenterChannel(channel) ? (channel.followUpTime ?? 0) : 0;
  const followUpLabel = t(k.global_description_postProcessing);
  const callerIdLabel = t(k.channelSettings_slideOver_callerId_heading);
  return (
    <div className={styles.facts}>
      {followUpSeconds > 0 && (
        <Tooltip content={followUpLabel} placement="bottom" usePortal>
          <span className={styles.fact}>
            <Icons.Clock aria-label={followUpLabel} aria-hidden={false} />
            <span>{formatMinutesSeconds(followUpSeconds, false)}</span>
          </span>
        </Tooltip>
      )}
      {callerId && (
        <Tooltip content={callerIdLabel} placement="bottom" padding={8} usePortal>
          <CopyContextMenu copyOnClick={() => copyToClipboard(callerId.copyText)}>
            <span className={styles.fact}>
              <Icons.DesktopOutgoingAccepted aria-label={callerIdLabel} aria-hidden={false} />
              <span>{callerId.text}</span>
            </span>
          </CopyContextMenu>
        </Tooltip>
      )}
    </div>
  );
}

/**
 * Text and copyText are separate because what is shown isn't always what should be copied.
 * Undefined hides the fact altogether.
 */
function useCallerId(channel: Channel): { text: string; copyText: string } | undefined {
  const user = useCurrentUser();
  const region = user.getPhoneNumberRegion();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { phones, lastFetched } = usePhonesState();
  const { selectedChannelPhone: phone } = useSelectedChannelPhone(channel.id);

  if (hasZelPbx) {
    // The number is shown in the form for the user's region but copied as it was stored.
    const number = channelSenderNumber(channel.id, [channel], user.webUserId);
    return number ? { text: localizePhoneNumber(number, region), copyText: number } : undefined;
  }
  // Until the phones have been fetched, a missing phone says nothing yet. Without this check the
  // text for "no phones selected" could show during loading.
  if (lastFetched === null) return undefined;
  if (!phone) {
    const text = t(k.channelView_settingsButton_noPhonesSelected_label);
    return { text, copyText: text };
  }
  // A phone whose caller ID is empty or missing counts as "anonymous".
  const callerId = localizePhoneNumber(phone.callerId || 'anonymous', region);
  // With all phones offline the text says so instead of the number, yet a click still copies the
  // caller ID.
  return {
    text: areAllPhonesOffline(phones) ? t(k.channelView_settingsButton_noPhonesConnected_label) : callerId,
    copyText: callerId,
  };
}
