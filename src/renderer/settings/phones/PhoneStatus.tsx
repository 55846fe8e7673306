/*
 * Turns the registration state of a phone into a badge, and provides the banner for when no phone
 * is connected. A state is first reduced to one of four looks, and the look gives both the badge's
 * type and its text.
 */
import { k, t } from '@/i18n';
import { PhoneUsedInChannelsBadge } from '@/renderer/channels/settings/PhoneUsedInChannelsBadge';
import { PlatformBridge } from '@/renderer/core/platform';
import type { PhoneState } from '@/renderer/data';
import type { Phone } from '@/renderer/store';
import { Badge, InlineBanner } from '@/renderer/ui';

/**
 * Holds translation keys, not texts; they are translated when the badge is drawn.
 */
const LOOKS = {
  connecting: k.global_text_phoneStatusRegistering,
  connected: k.global_text_phoneStatusOnline,
  disconnected: k.global_text_phoneStatusOffline,
  error: k.global_text_phoneStatusError,
};
/**
 * The Record type makes the compiler demand an entry for each state. A failed unregistration
 * counts as an error, not as disconnected: UNREGISTER_FAILED gives "error", UNREGISTER_SUCCESS
 * gives "disconnected".
 */
const LOOK_OF_STATE: Record<PhoneState, keyof typeof LOOKS> = {
  CREATED: 'connecting',
  REGISTER: 'connecting',
  REGISTER_SUCCESS: 'connected',
  UNREGISTER_SUCCESS: 'disconnected',
  REGISTER_FAILED: 'error',
  UNREGISTER_FAILED: 'error',
  UNKNOWN: 'error',
};

function PhoneStateBadge({ phone }: { phone: Phone }) {
  const type = LOOK_OF_STATE[phone.state];
  return <Badge type={type} label={t(LOOKS[type])} />;
}

/** Whether the phone is registered, and which channels call from it. */
export const PhoneBadges = ({ phone }: { phone: Phone }) => (
  <>
    <PhoneStateBadge phone={phone} />
    <PhoneUsedInChannelsBadge phone={phone} />
  </>
);

export const AllDisconnectedBanner = () => (
  <InlineBanner
    message={t(
      k.settingsPhonesDetail_connection_all_disconnected_error_banner_productPlaceholder,
      PlatformBridge.productName(),
    )}
  />
);
