/*
 * Renders an info banner with a fixed message and, on a second line, the personal channel's name
 * and number; whether it appears is up to the component that uses it.
 */
import { k, t } from '@/i18n';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { Channel, CurrentUser } from '@/renderer/store';
import { InlineBanner, NotificationTone } from '@/renderer/ui';

type PersonalChannelSwitchBannerProps = {
  personalChannel: Channel;
  /**
   * Passed unformatted; it is localized for the user's region on rendering.
   */
  personalPhoneNumber: string;
  currentUser: Pick<CurrentUser, 'getPhoneNumberRegion'>;
};

/** Tells that a colleague is called from the personal channel instead of the chosen one. */
export const PersonalChannelSwitchBanner = ({
  personalChannel,
  personalPhoneNumber,
  currentUser,
}: PersonalChannelSwitchBannerProps) => (
  <InlineBanner
    tone={NotificationTone.INFO}
    message={
      <>
        {t(k.call_internalCall_personalChannel_info)}
        <br />
        {personalChannel.getName()} -{' '}
        {localizePhoneNumber(personalPhoneNumber, currentUser.getPhoneNumberRegion())}
      </>
    }
  />
);
