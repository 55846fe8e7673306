/*
 * Decides what a click on a number does and which numbers a button may offer. Without a running
 * call that can be transferred, numbers are dialled from a resolved sender, or the omnibar opens
 * if there is none. With such a call, numbers are brought into it, and the checks then leave out
 * the user, invalid numbers and the number already on the line. The button's state and the
 * validity checks follow the current dial type, while the dial function obeys the type that it is
 * handed.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type ContactRecord, getColleagueId } from '@/renderer/core/crm/contactRecord';
import {
  isAnonymousNumber,
  isValidPhoneNumber,
  type PhoneNumberEntry,
  toE164,
} from '@/renderer/core/numbers/phoneNumbers';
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
  // A running call that cannot be transferred still gives 'dial'; whether dialling is possible
  // then is up to canDial.
  const dialType: DialType = activeCall && canTransfer ? 'transfer' : 'dial';

  const call = (toNumber: string, targetContact?: ContactRecord | null, callStartingPoint?: string) => {
    const sender = resolveSender(!!targetContact?.isTeam);
    // The sender is spread last, so its channel and phone are what the call uses. The promise is
    // returned, so a failure to dial reaches whoever awaits it.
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
      // A CallError keeps its own code and thus its own text; anything else is wrapped as a failed
      // transfer. Nothing is thrown on, unlike when dialling.
      const callError =
        error instanceof CallError
          ? error
          : new CallError(CallErrorCode.TRANSFER_INTIATION_FAILED, 'Could not start transfer', error);
      showCallErrorSnackbar(snackbar, callError);
    }
  };

  const toFullNumber = (number: string) => toE164(number, user.getPhoneNumberRegion());
  // Both sides are brought to the full form with the user's region first, so a national and an
  // international spelling of one number match. Only the initial participant is compared.
  const isOnTheLine = ({ e164 }: { e164: string }) =>
    !!activeCall && toFullNumber(e164) === toFullNumber(activeCall.initialParticipant.phoneNumber);
  const isTransferTarget = (number: string, owner?: Owner | null) =>
    owner?.id !== getColleagueId(user.webUserId) &&
    !isAnonymousNumber(number) &&
    isValidPhoneNumber(number, user.getPhoneNumberRegion()) &&
    !isOnTheLine({ e164: number });

  return {
    dialType,
    async dial(type: DialType, number: string, contact?: ContactRecord | null, startingPoint?: string) {
      await (type === 'dial' ? call(number, contact, startingPoint) : addToCall(number));
    },
    /** Whether a click may call the number, or bring it into the call. Its owner may be on the line at another one. */
    isValid(number: string, owner?: Owner | null): boolean {
      if (dialType === 'dial') return canDial(number);
      return isTransferTarget(number, owner) && !owner?.phoneNumbers.some(isOnTheLine);
    },
    /**
     * What a call button offers for somebody's numbers. Whoever is on the line may want to go on at another phone, but
     * only a choice from the list takes them there: a click would put them on hold and call themselves.
     */
    offer(owner: Owner | null, preferred = owner?.phoneNumbers[0]) {
      const numbers = owner?.phoneNumbers ?? [];
      if (dialType === 'dial') {
        // When dialling, the whole list is kept and canDial judges all its numbers together. An
        // empty list disables the button without asking it.
        const disabled = numbers.length === 0 || !canDial(numbers.map(({ e164 }) => e164));
        return { type: dialType, phoneNumbers: numbers, defaultPhoneNumber: preferred ?? null, disabled };
      }
      const phoneNumbers = numbers.filter(({ e164 }) => isTransferTarget(e164, owner));
      // If somebody has numbers A and B and is on the line at A, the list holds B, the default is
      // null and the button stays enabled, so B can only be chosen from the list. If nobody is on
      // the line, the preferred number is the default, or the first usable one if the preferred
      // was filtered out.
      const defaultPhoneNumber = numbers.some(isOnTheLine)
        ? null
        : (phoneNumbers.find(({ e164 }) => e164 === preferred?.e164) ?? phoneNumbers[0] ?? null);
      return { type: dialType, phoneNumbers, defaultPhoneNumber, disabled: phoneNumbers.length === 0 };
    },
  };
}

type Owner = { id?: string; phoneNumbers: PhoneNumberEntry[] };
type Sender = Pick<DialParams, 'preferredPhoneId' | 'channelId'>;

/** Finds the line to call from; without one the user has to pick it. */
function useSenderResolution(channelId: string): (isTeamContact: boolean) => Sender | undefined {
  const { webUserId } = useCurrentUser();
  const { channels, channelSettings } = useAccountState();
  const phones = useAppSelector((state) => state.phones.phones);
  const hasZelPbx = useAppSelector((state) => !!state.accountFeatureFlags.hasZelPbx);
  const { selectedChannelPhone } = useSelectedChannelPhone(channelId);

  // Here the phone is identified by the resolved number itself, whereas the selected channel phone
  // below gives its id.
  const senderOf = (id: string): Sender | undefined => {
    const number = resolveSenderNumber(id, channels, webUserId, hasZelPbx, channelSettings, phones);
    return number ? { preferredPhoneId: number, channelId: id } : undefined;
  };

  return (isTeamContact) => {
    if (!hasZelPbx) return selectedChannelPhone && { preferredPhoneId: selectedChannelPhone.id, channelId };
    const personal = senderOf(channels.find(isPersonalChannel)?.id ?? '');
    if (isTeamContact && personal) return personal;
    // Colleagues are called from the personal channel if it has a number. Otherwise the given
    // channel comes first, and the personal one steps in only if it is the sole channel. With two
    // channels and no number for the given one, the result is undefined and the user is asked.
    return senderOf(channelId) ?? (channels.length === 1 ? personal : undefined);
  };
}
