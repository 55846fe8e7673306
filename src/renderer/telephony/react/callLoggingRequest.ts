import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import {
  appStore,
  type CallLogIdentifier,
  hasUnsavedCallLog,
  isContactFormOpen,
  type SlideOverRequest,
} from '@/renderer/store';
import { isOverForUser } from '../vocabulary';
import type { CallView } from './MultiCallSnapshot';

export function toCallLogIdentifier(call: CallRecord, owner: string | null): CallLogIdentifier {
  const { accountId, channelId, docId } = call.inboxEventIdentifier;
  return { accountId, channelId, sessionId: docId, owner };
}

/** The call's data alone. A view that is kept longer than its call keeps the call's engine and audio with it. */
export const toCallRecord = ({
  actions,
  accept,
  terminate,
  reject,
  ...record
}: CallRecord & Partial<CallView>): CallRecord => record;

/** Asks for the call-logging slide-over. After the call it closes by itself and logs what it holds. */
export function callLoggingRequest(
  call: CallRecord,
  owner: string | null,
  isPostCall = isOverForUser(call.state),
): SlideOverRequest {
  return {
    type: 'callLogging',
    params: {
      config: { autoClose: isPostCall, logOnClose: isPostCall },
      call: toCallRecord(call),
      callLogIdentifier: toCallLogIdentifier(call, owner),
    },
  };
}

/** What the open call log of this call was asked for with. */
export function getOpenCallLogging({ inboxEventIdentifier }: CallView) {
  const open = appStore.getState().slideover.currentSlideover;
  if (open?.type !== 'callLogging') return undefined;
  return open.params.callLogIdentifier.sessionId === inboxEventIdentifier.docId ? open.params : undefined;
}

/** A call that was just taken must not begin under the question what shall become of this text. */
export const isUnsavedTextOpen = () =>
  isContactFormOpen(appStore.getState()) ||
  (appStore.getState().slideover.currentSlideover?.type === 'inboxEventDetail' &&
    hasUnsavedCallLog(appStore.getState()));
