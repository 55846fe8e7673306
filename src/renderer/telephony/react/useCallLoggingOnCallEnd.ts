import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { isTyping } from '@/renderer/core/isTyping';
import { callLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  appStore,
  callLogSessionManager,
  hideSlideover,
  isContactCenterChannel,
  isContactFormOpen,
  publishCallLog,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { useEmitterEvent } from '@/renderer/ui';
import { isOverForUser } from '../vocabulary';
import {
  callLoggingRequest,
  getOpenCallLogging,
  toCallLogIdentifier,
  toCallRecord,
} from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';

/** Keeps a call log while a call runs and hands it on once when the call has ended. */
export function useCallLoggingOnCallEnd(): void {
  const { activeCall, eventEmitter } = useMultiCall();
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const queryClient = useQueryClient();
  useEffect(() => callLogSessionManager.setUserSettings(user), [user]);

  const keepSession = (call: CallView) => {
    const identifier = toCallLogIdentifier(call, user.webUserId);
    const record = toCallRecord(call);
    const session = callLogSessionManager.initCallLogSession(identifier, record);
    session.follow(record);
    return session;
  };
  const review = (call: CallView) =>
    dispatch(setCurrentSlideover(callLoggingRequest(call, user.webUserId, true)));

  useEmitterEvent(eventEmitter, 'onCallEnded', (call) => {
    const { docId } = call.inboxEventIdentifier;
    // Also a call that another window or device has taken.
    const isMissed = call.direction === 'INCOMING' && call.establishedAt === null;
    if (isMissed) {
      // An answer that came too late has opened it for a moment.
      if (getOpenCallLogging(call)) dispatch(hideSlideover());
      return callLogSessionManager.clearCallLogSession(docId);
    }
    const session = keepSession(call);
    if (skipsReview(call)) return dispatch(publishCallLog(docId));
    void session.findMissingContact();
    review(call);
  });

  const followCall = useEffectEvent((call: CallView) => {
    if (!isOverForUser(call.state)) return void keepSession(call);
    callLogSessionManager.getSession(call.inboxEventIdentifier.docId)?.follow(toCallRecord(call));
    // The open review gets the final times and reason; a closed one stays closed.
    if (getOpenCallLogging(call)?.config.autoClose) review(call);
  });
  useEffect(() => {
    if (activeCall) followCall(activeCall);
  }, [activeCall]);

  const forgetEntities = () => {
    callLogger.debug('Clearing contacts entity cache…');
    void queryClient.invalidateQueries({ queryKey: ['dynamicEntities'] });
  };
  useEmitterEvent(eventEmitter, 'newOutgoingCall', forgetEntities);
  useEmitterEvent(eventEmitter, 'newIncomingCall', forgetEntities);
}

function skipsReview({ direction, inboxEventIdentifier }: CallView): boolean {
  if (PlatformBridge.isEmbeddedInCti() || isContactFormOpen(appStore.getState())) return true;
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
