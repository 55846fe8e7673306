import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber, isValidPhoneNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import {
  isPersonalChannel,
  resolveSenderNumber,
  showDialog,
  useAccountState,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { type DialType, useSnackbar } from '@/renderer/ui';
import type { DialParams } from '../contracts';
import { CallError, CallErrorCode } from '../vocabulary';
import { useMultiCall } from './MultiCallContext';
import { showCallErrorSnackbar } from './showCallErrorSnackbar';
import { useSelectedChannelPhone } from './useSelectedChannelPhone';

/** What the dial buttons of a channel do: call a number, or bring it into the running call. */
export function useDialOrTransfer(channelId: string) {
  const { activeCall, canDial, canTransfer, _dial, _transfer } = useMultiCall();
  const user = useCurrentUser();
  const snackbar = useSnackbar();
  const dispatch = useAppDispatch();
  const resolveSender = useSenderResolution(channelId);
  const dialType: DialType = activeCall && canTransfer ? 'transfer' : 'dial';

  const call = (toNumber: string, targetContact?: ContactRecord | null, callStartingPoint?: string) => {
    const sender = resolveSender(!!targetContact?.isTeam);
    if (sender) return _dial({ toNumber, targetContact, callStartingPoint, ...sender });
    const params = { searchType: 'default', targetPhoneNumber: toNumber, channelId, callStartingPoint };
    dispatch(showDialog({ type: 'omnibar', params }));
  };

  const addToCall = async (toNumber: string) => {
    amplitudeTrack({
      name: 'Call Button Clicked',
      properties: {
        button: 'add_participant',
        call_engine: activeCall?.engine ?? 'classic',
        trigger: 'click',
      },
    });
    try {
      await _transfer({ toNumber });
    } catch (error) {
      const callError =
        error instanceof CallError
          ? error
          : new CallError(CallErrorCode.TRANSFER_INTIATION_FAILED, 'Could not start transfer', error);
      showCallErrorSnackbar(snackbar, callError);
    }
  };

  const isValidForTransfer = (number: string) => {
    const region = user.getPhoneNumberRegion();
    return (
      !!activeCall &&
      !isAnonymousNumber(number) &&
      isValidPhoneNumber(number, region) &&
      toE164(number, region) !== toE164(activeCall.initialParticipant.phoneNumber, region)
    );
  };

  return {
    dialType,
    async dial(type: DialType, number: string, contact?: ContactRecord | null, startingPoint?: string) {
      await (type === 'dial' ? call(number, contact, startingPoint) : addToCall(number));
    },
    /** Those to offer: nobody can be brought into the call that they are in. */
    select: <Entry extends { e164: string }>(entries: Entry[]): Entry[] =>
      dialType === 'dial' ? entries : entries.filter(({ e164 }) => isValidForTransfer(e164)),
    isValid(numbers: string | string[]): boolean {
      const list = [numbers].flat();
      if (list.length === 0) return false;
      return dialType === 'dial' ? canDial(list) : list.some(isValidForTransfer);
    },
  };
}

type Sender = Pick<DialParams, 'preferredPhoneId' | 'channelId'>;

/** Finds the line to call from; without one the user has to pick it. */
function useSenderResolution(channelId: string): (isTeamContact: boolean) => Sender | undefined {
  const { webUserId } = useCurrentUser();
  const { channels, channelSettings } = useAccountState();
  const phones = useAppSelector((state) => state.phones.phones);
  const hasZelPbx = useAppSelector((state) => !!state.accountFeatureFlags.hasZelPbx);
  const { selectedChannelPhone } = useSelectedChannelPhone(channelId);

  const senderOf = (id: string): Sender | undefined => {
    const number = resolveSenderNumber(id, channels, webUserId, hasZelPbx, channelSettings, phones);
    return number ? { preferredPhoneId: number, channelId: id } : undefined;
  };

  return (isTeamContact) => {
    if (!hasZelPbx) return selectedChannelPhone && { preferredPhoneId: selectedChannelPhone.id, channelId };
    const personal = senderOf(channels.find(isPersonalChannel)?.id ?? '');
    if (isTeamContact && personal) return personal;
    return senderOf(channelId) ?? (channels.length === 1 ? personal : undefined);
  };
}
