import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { callLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  appStore,
  type CallLogSession,
  callLogSessionManager,
  isContactCenterChannel,
  publishCallLog,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { isTyping, useEmitterEvent } from '@/renderer/ui';
import { isCallEndedState, isTransferConnectState } from '../vocabulary';
import {
  callLoggingRequest,
  getOpenCallLogging,
  isContactFormOpen,
  toCallLogIdentifier,
} from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';

/** Keeps a call log while a call runs and hands it on once when the call has ended. */
export function useCallLoggingOnCallEnd(): void {
  const { activeCall, eventEmitter } = useMultiCall();
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const queryClient = useQueryClient();
  const followed = useRef<{ call: CallView; hasEnded: boolean }>(undefined);
  const finishedSession = useRef<CallLogSession>(undefined);

  useEffect(() => callLogSessionManager.setUserSettings(user), [user]);

  const review = (call: CallView) => {
    void callLogSessionManager.getSession(call.inboxEventIdentifier.docId)?.findMissingContact();
    dispatch(setCurrentSlideover(callLoggingRequest(call, user.webUserId, 'post-call')));
  };

  const finishSession = (call: CallView) => {
    const { docId } = call.inboxEventIdentifier;
    finishedSession.current = callLogSessionManager.getSession(docId);
    // Also a call that another window or device has taken.
    const isMissed = call.direction === 'INCOMING' && call.establishedAt === null;
    if (isMissed) callLogSessionManager.clearCallLogSession(docId);
    else if (isPublishedAtOnce(call)) dispatch(publishCallLog(docId));
    else review(call);
  };

  const leaveCall = ({ call, hasEnded }: NonNullable<typeof followed.current>) => {
    // A render can skip a call's last state, and its log can be opened anew while a transfer goes on.
    const session = callLogSessionManager.getSession(call.inboxEventIdentifier.docId);
    if (!hasEnded || (session && session !== finishedSession.current)) finishSession(call);
    else if (isEditedAfterItsEnd(call)) review(call);
  };

  const followCall = useEffectEvent((call: CallView | null) => {
    const previous = followed.current;
    const isSameCall = previous?.call.inboxEventIdentifier.docId === call?.inboxEventIdentifier.docId;
    followed.current = undefined;
    if (previous && !isSameCall) leaveCall(previous);
    if (!call) return;

    const hadEnded = isSameCall && !!previous?.hasEnded;
    const hasEnded = hadEnded || isCallEndedState(call.state) || isTransferConnectState(call.state);
    followed.current = { call, hasEnded };
    if (!hadEnded) callLogSessionManager.initCallLogSession(toCallLogIdentifier(call, user.webUserId), call);
    callLogSessionManager.getSession(call.inboxEventIdentifier.docId)?.follow(call);
    if (hasEnded && !hadEnded) finishSession(call);
    // The open review gets the final times and reason; a closed one stays closed.
    else if (hadEnded && getOpenCallLogging(call)?.config.autoClose) review(call);
  });

  useEffect(() => followCall(activeCall), [activeCall]);

  const forgetEntities = () => {
    callLogger.debug('Clearing contacts entity cache…');
    void queryClient.invalidateQueries({ queryKey: ['dynamicEntities'] });
  };
  useEmitterEvent(eventEmitter, 'newOutgoingCall', forgetEntities);
  useEmitterEvent(eventEmitter, 'newIncomingCall', forgetEntities);
}

function isPublishedAtOnce({ direction, inboxEventIdentifier }: CallView): boolean {
  if (PlatformBridge.isEmbeddedInCti() || isContactFormOpen()) return true;
  const { account, settings, slideover } = appStore.getState();
  // The review, or the question about the older call's note, would cut into a word.
  if (slideover.currentSlideover?.type === 'inboxEventDetail' && isTyping()) return true;
  const channel = account.channels.find(({ id }) => id === inboxEventIdentifier.channelId);
  return (
    !(direction === 'INCOMING' && isContactCenterChannel(channel)) &&
    settings.callDetailSlideOverBehavior === 'suppress-opening-after-call' &&
    slideover.currentSlideover?.type !== 'callLogging'
  );
}

function isEditedAfterItsEnd(call: CallView): boolean {
  const session = callLogSessionManager.getSession(call.inboxEventIdentifier.docId);
  return getOpenCallLogging(call)?.config.autoClose === false && !session?.isPublishing;
}
