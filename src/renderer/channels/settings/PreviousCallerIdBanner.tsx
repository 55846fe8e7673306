import { k, t } from '@/i18n';
import { isAnonymousNumber, localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { type Channel, channelSenderNumber, useCurrentUser } from '@/renderer/store';
import { useSelectedChannelPhone } from '@/renderer/telephony/react';
import { Button, ButtonSize, copyToClipboard, InlineBanner, NotificationTone } from '@/renderer/ui';

/** The choice of phone stays on one computer, but the channel remembers the caller id that went with it. */
export function PreviousCallerIdBanner({ channel }: { channel: Channel }) {
  const user = useCurrentUser();
  const { selectedChannelPhone } = useSelectedChannelPhone(channel.id);
  const number = channelSenderNumber(channel.id, [channel], user.webUserId);
  // The channel's first number is also what a user gets who has never chosen one.
  const wasChosen = number && number !== channel.phoneNumbers[0] && !isAnonymousNumber(number);
  if (selectedChannelPhone || !wasChosen) return null;

  const text = localizePhoneNumber(number, user.getPhoneNumberRegion());
  const unbroken = text.replaceAll(' ', '\u00a0');
  return (
    <InlineBanner
      tone={NotificationTone.INFO}
      message={t(k.channelSettings_slideOver_previousNumber_banner, channel.getName(), unbroken)}
      actions={
        <Button buttonSize={ButtonSize.MICRO} onClick={() => copyToClipboard(text)}>
          {t(k.channelSettings_slideOver_banner_copyToClipboard_label)}
        </Button>
      }
    />
  );
}
