/*
 * Turns a dial request from outside into a call or, if the line is open to doubt, into a dialog.
 * It tries the channel of the request first, then the remembered choice, then the only personal
 * channel, and stops at the first that fits.
 */
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { validateClick2DialSettings } from '@/renderer/settings/validateClick2DialSettings';
import {
  channelSenderNumber,
  isPersonalChannel,
  showDialog,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  usePhonesState,
  useSettingsState,
} from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';

export type Click2DialRequest = { phoneNumber: string; channelId?: string; phoneId?: string };

/** Dials a number from outside the app, at once when it is clear from which line. */
export function useClick2Dial(): (request: Click2DialRequest) => Promise<void> {
  const { _dial } = useMultiCall();
  const { webUserId, getPhoneNumberRegion } = useCurrentUser();
  const { channels } = useAccountState();
  const { phones } = usePhonesState();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { click2DialSettings } = useSettingsState();
  const dispatch = useAppDispatch();

  return async ({ phoneNumber, channelId, phoneId }) => {
    const toNumber = toE164(phoneNumber, getPhoneNumberRegion());
    // A channel in the request settles it, even without a phoneId, and overrides what was
    // remembered.
    if (channelId) {
      return _dial({ toNumber, channelId, preferredPhoneId: phoneId, callStartingPoint: 'CTI' });
    }
    // The stored choice is checked against the current phones and channels before it is used. It
    // names either a phone or a number, and both go into preferredPhoneId.
    const remembered = validateClick2DialSettings(phones, channels, click2DialSettings);
    if (remembered) {
      return _dial({
        toNumber,
        channelId: remembered.channelId,
        preferredPhoneId: 'phoneId' in remembered ? remembered.phoneId : remembered.phoneNumber,
        callStartingPoint: 'Click2Dial',
      });
    }
    // Undefined when there are no channels, which the condition below checks before using it.
    const [only] = channels;
    if (hasZelPbx && only && channels.length === 1 && isPersonalChannel(only)) {
      return _dial({
        toNumber,
        channelId: only.id,
        preferredPhoneId: channelSenderNumber(only.id, channels, webUserId),
        callStartingPoint: 'Click2Dial',
      });
    }
    // The dialog gets the number as it came in, not the E.164 form. The promise then resolves
    // without a call having been placed.
    const params = {
      searchType: 'click2Dial',
      targetPhoneNumber: phoneNumber,
      callStartingPoint: 'Click2Dial',
    };
    dispatch(showDialog({ type: 'omnibar', params }));
  };
}
