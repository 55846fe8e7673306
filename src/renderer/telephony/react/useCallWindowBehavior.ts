import { useLocation } from 'react-router';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { inboxEventPath } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  appStore,
  type CallWindowBehavior,
  isPersonalChannel,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import { getDialogPathPart, useEmitterEvent, withOpenDialogPath } from '@/renderer/ui';
import { isCallElsewhereState } from '../vocabulary';
import { callLoggingRequest, isUnsavedTextOpen } from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';

/** Brings up the window, the caller's history and the call log as the user's settings say. */
export function useCallWindowBehavior(): void {
  const { eventEmitter } = useMultiCall();
  const user = useCurrentUser();
  const navigate = useGuardedNavigate();
  const dispatch = useAppDispatch();
  const location = useLocation();

  /** A dialog stays above the new page with all that was typed into it, except for the omnibar that has dialled. */
  const keepDialog = (path: string, { direction }: CallView) => {
    const shownPath: string = location.state?.pathWithDialog ?? location.pathname;
    const dialog = getDialogPathPart(shownPath);
    if (!dialog || (direction === 'OUTGOING' && dialog === '/dialogs/omnibar')) return path;
    return { pathname: withOpenDialogPath(shownPath, path), search: location.search };
  };

  const openViews = (call: CallView, { openContactHistory, openCallLogging }: CallWindowBehavior) => {
    const { channelId, docId } = call.inboxEventIdentifier;
    const { phoneNumber, contact } = call.initialParticipant;
    const channel = appStore.getState().account.channels.find(({ id }) => id === channelId);
    const isElsewhere = isCallElsewhereState(call.state);
    // On a shared channel it is a colleague who has taken the call.
    if (openContactHistory && channel && (!isElsewhere || isPersonalChannel(channel))) {
      const number = toE164(phoneNumber, user.getPhoneNumberRegion());
      const path = inboxEventPath(channelId, docId, number, contact?.id);
      navigate(keepDialog(path, call), !isUnsavedTextOpen(), { state: { from: 'callsProvider' } });
    }
    // A call that another window or device has taken is logged there.
    if (isElsewhere) return;
    if (openCallLogging && !PlatformBridge.isEmbeddedInCti() && !isUnsavedTextOpen()) {
      dispatch(setCurrentSlideover(callLoggingRequest(call, user.webUserId)));
    }
  };

  useEmitterEvent(eventEmitter, 'newOutgoingCall', (call) => {
    if (call.direction === 'OUTGOING')
      openViews(call, appStore.getState().settings.callWindowBehaviorOutgoing);
  });
  useEmitterEvent(eventEmitter, 'newIncomingCall', (call) => {
    const { focusWindow } = appStore.getState().settings.callWindowBehaviorIncoming;
    if (call.direction === 'INCOMING' && focusWindow) PlatformBridge.window.showWindow();
  });
  useEmitterEvent(eventEmitter, 'onCallAccepted', (call) => {
    if (call.direction === 'INCOMING')
      openViews(call, appStore.getState().settings.callWindowBehaviorIncoming);
  });
}
