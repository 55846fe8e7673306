/*
 * Turns a number chosen in the omnibar into either a warm transfer of the running call or a new
 * outgoing call. The returned function cleans the input first and then branches on the search
 * type: bringing somebody in uses no sender, while a new call is refused with a warning when there
 * is none. For a new call the sender is resolved to a channel and a line, the store is updated,
 * and only then is the call dialled.
 */
import { k, t } from '@/i18n';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { appLogger } from '@/renderer/core/logging';
import { sanitizeDialInput, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import {
  areAllPhonesOffline,
  setAutoSwitchedToPersonalChannel,
  setClick2DialSettings,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { showCallErrorSnackbar, useMultiCall } from '@/renderer/telephony/react';
import { CallError, CallErrorCode } from '@/renderer/telephony/vocabulary';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { resolveDialSender, type SenderOption } from './resolveDialSender';
import type { OmnibarParams } from './resolveOmnibarParams';

/** How a call was started, for the statistics. */
export type CallTrigger = 'click' | 'enter';

type DialOptions = {
  contact?: ContactRecord;
  callTrigger: CallTrigger;
  callStartingPoint?: string;
};

/** Calls a chosen number, or brings it into the running call when the omnibar was opened for that. */
export function useOmnibarDial(
  params: OmnibarParams,
  sender: SenderOption | null | undefined,
  isClick2DialChecked: boolean,
) {
  const { activeCall, _dial } = useMultiCall();
  const { webUserId, getPhoneNumberRegion } = useCurrentUser();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { channels } = useAccountState();
  const hasNoPhone = useAppSelector(({ phones }) => areAllPhonesOffline(phones.phones)) && !hasZelPbx;
  const dispatch = useAppDispatch();
  const snackbar = useSnackbar();

  // Failures end here as a snackbar. The missing call is thrown inside the try so that it takes
  // the same path as a refused request, and the caller can therefore drop the promise.
  const transfer = async (toNumber: string) => {
    appLogger.info('Starting warm transfer for call');
    try {
      if (!activeCall) {
        throw new CallError(CallErrorCode.TRANSFER_FAILED_MISSING_CALL_SESSION, 'The call has ended');
      }
      await activeCall.actions.startWarmTransfer(toNumber);
    } catch (error) {
      showCallErrorSnackbar(snackbar, CallError.wrapError(error));
    }
  };

  return function dialFromOmnibar(
    number: string,
    { contact, callTrigger, callStartingPoint = params.callStartingPoint }: DialOptions,
  ) {
    const toNumber = sanitizeDialInput(number);
    // Stands before the sender check, so a transfer works without any sender. The number goes out
    // as sanitized, without the E.164 conversion that a new call gets.
    if (params.searchType === 'addParticipant') return void transfer(toNumber);
    if (!sender) {
      appLogger.error('could not dial number, no senderNumber');
      const advice = hasNoPhone
        ? k.channelView_settingsButton_noPhonesConnected_label
        : k.searchDialog_senderNumberSelect_placeholder;
      snackbar.showSnackbar(t(advice), NotificationTone.WARNING);
      return;
    }
    const { channelId, senderPhoneNumber, autoSwitchedToPersonalChannel } = resolveDialSender(
      sender,
      channels,
      hasZelPbx,
      webUserId,
      contact,
    );
    dispatch(setAutoSwitchedToPersonalChannel(autoSwitchedToPersonalChannel));
    if (isClick2DialChecked) {
      // The same value is a phone number with hasZelPbx and a phone's id without it, so it has to
      // be stored under the key that fits.
      const line = hasZelPbx ? { phoneNumber: senderPhoneNumber } : { phoneId: senderPhoneNumber };
      dispatch(setClick2DialSettings({ channelId, ...line }));
    }
    void _dial({
      toNumber: toE164(toNumber, getPhoneNumberRegion()),
      targetContact: contact ?? null,
      preferredPhoneId: senderPhoneNumber,
      channelId,
      callStartingPoint,
      callTrigger,
    });
  };
}
