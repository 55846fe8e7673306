/*
 * Registers one set of URI handlers with the platform for as long as the component is mounted, and
 * passes what arrives to dialling, to answering or declining a call, or to the dialog store.
 */
import { useEffect, useEffectEvent } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { useAnswerCall, useMultiCall } from '@/renderer/telephony/react';
import { useClick2Dial } from './useClick2Dial';

/** Follows the links and numbers that reach the app from outside. */
export function useDeepLinks(): void {
  const { activeCall } = useMultiCall();
  const dispatch = useAppDispatch();
  const dial = useClick2Dial();

  // Effect events read the latest call, so a changing call needs no new registration.
  const answer = useEffectEvent(useAnswerCall(activeCall));
  const call = useEffectEvent((phoneNumber: string) => dial({ phoneNumber }));

  useEffect(
    () =>
      PlatformBridge.handleUri({
        onCall: (phoneNumber) => call(phoneNumber),
        onAcceptCall: (callId) => answer('accept', callId),
        onRejectCall: (callId) => answer('decline', callId),
        onDialog: (dialog) => dispatch(showDialog(dialog)),
      }),
    [dispatch],
  );
}
