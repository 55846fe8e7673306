import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { callLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  appStore,
  isContactCenterChannel,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { isCallEndedState, isTransferConnectState } from '../vocabulary';
import { callLoggingRequest, getOpenCallLogging } from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';

/** What this hook needs of the call-log sessions. */
export interface CallLogging {
  callLogViewState: { callLogSessions: Record<string, { contactId?: string | null }> };
  initCallLogSession(sessionId: string, channelId: string, contact?: ContactRecord): void;
  setContact(sessionId: string, contact?: ContactRecord): void;
  clearCallLogSession(sessionId: string): void;
  /** Saves and publishes the call's log. */
  onCallEnded(sessionId: string): void;
}

/** Keeps a call log while a call runs and hands it on once when the call has ended. */
export function useCallLoggingOnCallEnd(callLogging: CallLogging): void {
  const { activeCall, eventEmitter } = useMultiCall();
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const queryClient = useQueryClient();
  const endedSessionId = useRef<string>(undefined);

  const keepSession = (call: CallView) => {
    const { docId, channelId } = call.inboxEventIdentifier;
    const contact = call.initialParticipant.contact ?? undefined;
    const session = callLogging.callLogViewState.callLogSessions[docId];
    if (!session) callLogging.initCallLogSession(docId, channelId, contact);
    else if ((session.contactId ?? undefined) !== contact?.id) callLogging.setContact(docId, contact);
  };

  const finishSession = (call: CallView) => {
    if (call.direction === 'INCOMING' && call.establishedAt === null) return;
    const { docId } = call.inboxEventIdentifier;
    const review = callLoggingRequest(call, user.webUserId, 'post-call');
    if (endedSessionId.current === docId) {
      // The open review gets the final times and reason; a closed one stays closed.
      if (getOpenCallLogging(call)?.config.autoClose) dispatch(setCurrentSlideover(review));
      return;
    }
    endedSessionId.current = docId;
    if (isPublishedAtOnce(call)) {
      callLogging.onCallEnded(docId);
      return;
    }
    dispatch(setCurrentSlideover(review));
    callLogging.clearCallLogSession(docId);
  };

  const followCall = useEffectEvent((call: CallView) => {
    if (isCallEndedState(call.state) || isTransferConnectState(call.state)) finishSession(call);
    else keepSession(call);
  });

  useEffect(() => {
    if (activeCall) followCall(activeCall);
  }, [activeCall]);

  useEffect(() => {
    const forgetEntities = () => {
      callLogger.debug('Clearing contacts entity cache…');
      void queryClient.invalidateQueries({ queryKey: ['dynamicEntities'] });
    };
    eventEmitter.on('newOutgoingCall', forgetEntities);
    eventEmitter.on('newIncomingCall', forgetEntities);
    return () => {
      eventEmitter.off('newOutgoingCall', forgetEntities);
      eventEmitter.off('newIncomingCall', forgetEntities);
    };
  }, [eventEmitter, queryClient]);
}

function isPublishedAtOnce({ direction, inboxEventIdentifier }: CallView): boolean {
  if (PlatformBridge.isEmbeddedInCti()) return true;
  const { account, settings, slideover } = appStore.getState();
  const channel = account.channels.find(({ id }) => id === inboxEventIdentifier.channelId);
  return (
    !(direction === 'INCOMING' && isContactCenterChannel(channel)) &&
    settings.callDetailSlideOverBehavior === 'suppress-opening-after-call' &&
    slideover.currentSlideover?.type !== 'callLogging'
  );
}
