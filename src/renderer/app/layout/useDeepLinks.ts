/*
 * Routes links from outside to dialing, to the ringing call or to a dialog. PlatformBridge is
 * given one set of handlers, and the effect events let them see the current call and dial
 * function.
 */
import { useEffect, useEffectEvent } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { useClick2Dial } from './useClick2Dial';

/** Follows the links and numbers that reach the app from outside. */
export function useDeepLinks(): void {
  const { activeCall } = useMultiCall();
  const dispatch = useAppDispatch();
  const dial = useClick2Dial();

  // An id that does not match, an outgoing call or one that is already answered gives undefined,
  // so a late link to accept or reject does nothing.
  const findRingingCall = useEffectEvent((callId: string) =>
    activeCall?.id === callId && activeCall.direction === 'INCOMING' && activeCall.state === 'Ringing'
      ? activeCall
      : undefined,
  );
  const call = useEffectEvent((phoneNumber: string) => void dial({ phoneNumber }));

  useEffect(
    () =>
      PlatformBridge.handleUri({
        onCall: (phoneNumber) => call(phoneNumber),
        onAcceptCall: (callId) => void findRingingCall(callId)?.accept(),
        onRejectCall: (callId) => void findRingingCall(callId)?.reject('busy'),
        onDialog: (dialog) => dispatch(showDialog(dialog)),
      }),
    [dispatch],
  );
}
