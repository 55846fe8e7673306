/*
 * Takes requests to dial from outside and turns each into a call or an opened omnibar. A request
 * first goes into state, waits there until telephony has started or the limit has passed, and is
 * then dialled once. The line comes from the CRM's request or the user's settings, then from a
 * sole personal channel; failing these, the user chooses.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { normalizeStoredPhoneNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { validateClick2DialSettings } from '@/renderer/settings/validateClick2DialSettings';
import {
  channelSenderNumber,
  isPersonalChannel,
  showDialog,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  usePhonesState,
  useSettingsState,
} from '@/renderer/store';
import { SessionConnectionStatus } from '@/renderer/telephony/contracts';
import { useMediaDevices, useMultiCall } from '@/renderer/telephony/react';
import { useTimeout } from '@/renderer/ui';

/**
 * A channelId marks a request from a CRM. With hasZelPbx, phoneId holds a phone number, otherwise
 * the id of a phone.
 */
export type Click2DialRequest = { phoneNumber: string; channelId?: string; phoneId?: string };

/**
 * After this time the request is dialled even if the start isn't complete, so that it isn't lost.
 */
const START_LIMIT_MS = 10_000;

/** Dials a number from outside the app. One that comes while the app still starts waits for that. */
export function useClick2Dial(): (request: Click2DialRequest) => void {
  const dial = useDialFromOutside();
  const isStarted = useIsTelephonyStarted();
  // There is room for one request: a newer one replaces one that still waits.
  const [pending, setPending] = useState<Click2DialRequest>();
  // Both the start and the timeout lead here. Clearing the request first keeps the second of them
  // from dialling it again.
  const dialPending = () => {
    setPending(undefined);
    if (pending) void dial(pending);
  };
  const onStarted = useEffectEvent(dialPending);
  useEffect(() => {
    if (pending && isStarted) onStarted();
  }, [pending, isStarted]);
  useTimeout(dialPending, pending ? START_LIMIT_MS : null);
  // The setter is the dial function, so even a started app dials from the effect after the next
  // render. It also stays the same between renders.
  return setPending;
}

function useIsTelephonyStarted(): boolean {
  const { sessionConnectionStatus } = useMultiCall();
  const { micPermission } = useMediaDevices();
  // With hasZelPbx the phones needn't be fetched. A granted microphone must have brought at least
  // one device; a refused one brings none to wait for, while null means that the answer is still
  // open.
  const isLoaded = useAppSelector(
    ({ account, accountFeatureFlags, phones, settings }) =>
      account.channels.length > 0 &&
      (!!accountFeatureFlags.hasZelPbx || !!phones.lastFetched) &&
      (micPermission === 'granted' ? settings.devices.length > 0 : micPermission !== null),
  );
  // Any status but CONNECTING will do, so true doesn't promise a connection.
  return isLoaded && sessionConnectionStatus !== SessionConnectionStatus.CONNECTING;
}

/** Dials at once when it is clear from which line; otherwise the user chooses one. */
function useDialFromOutside(): (request: Click2DialRequest) => Promise<void> {
  const { _dial } = useMultiCall();
  const { webUserId, getPhoneNumberRegion } = useCurrentUser();
  const { channels } = useAccountState();
  const { phones } = usePhonesState();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { click2DialSettings } = useSettingsState();
  const dispatch = useAppDispatch();

  /** The line that a CRM names, if it is one of the user's own. */
  const findOwnLine = (channelId: string, phoneId: string | undefined) => {
    // A number or id from the CRM comes first. Without one, the channel's own sender number
    // serves, but only with hasZelPbx; otherwise there is no line.
    const sender = phoneId ?? (hasZelPbx ? channelSenderNumber(channelId, channels, webUserId) : undefined);
    if (!sender) return undefined;
    const line = hasZelPbx
      ? { channelId, phoneNumber: normalizeStoredPhoneNumber(sender) }
      : { channelId, phoneId: sender };
    return validateClick2DialSettings(phones, channels, line);
  };

  return async ({ phoneNumber, channelId, phoneId }) => {
    const toNumber = toE164(phoneNumber, getPhoneNumberRegion());
    // A CRM's channel is checked by itself: if it fails, the line from the user's settings is not
    // used instead.
    const line = channelId
      ? findOwnLine(channelId, phoneId)
      : validateClick2DialSettings(phones, channels, click2DialSettings);
    if (line) {
      return _dial({
        toNumber,
        channelId: line.channelId,
        preferredPhoneId: 'phoneId' in line ? line.phoneId : line.phoneNumber,
        callStartingPoint: channelId ? 'CTI' : 'Click2Dial',
      });
    }
    // This doesn't end the request; it goes on to the choices below.
    if (channelId) appLogger.warn('The CRM named a channel or caller id that is not the user’s');
    const [only] = channels;
    // One personal channel leaves nothing to choose. With two channels, or a single one that isn't
    // personal, the omnibar opens.
    if (hasZelPbx && only && channels.length === 1 && isPersonalChannel(only)) {
      return _dial({
        toNumber,
        channelId: only.id,
        preferredPhoneId: channelSenderNumber(only.id, channels, webUserId),
        callStartingPoint: 'Click2Dial',
      });
    }
    // The omnibar gets the number as it came, not the converted one.
    const params = {
      searchType: 'click2Dial',
      targetPhoneNumber: phoneNumber,
      callStartingPoint: 'Click2Dial',
    };
    dispatch(showDialog({ type: 'omnibar', params }));
  };
}
