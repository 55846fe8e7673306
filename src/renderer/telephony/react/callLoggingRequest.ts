import { appStore, type SlideOverRequest } from '@/renderer/store';
import type { CallView } from './MultiCallSnapshot';

/** Asks for the call-logging slide-over. After the call it closes by itself and logs what it holds. */
export function callLoggingRequest(
  call: CallView,
  owner: string | null,
  when: 'in-call' | 'post-call',
): SlideOverRequest {
  const isPostCall = when === 'post-call';
  const { accountId, channelId, docId } = call.inboxEventIdentifier;
  return {
    type: 'callLogging',
    params: {
      config: { autoClose: isPostCall, logOnClose: isPostCall },
      call,
      callLogIdentifier: { accountId, channelId, sessionId: docId, owner },
    },
  };
}

/** What the open call log of this call was asked for with. */
export function getOpenCallLogging({ inboxEventIdentifier }: CallView) {
  const open = appStore.getState().slideover.currentSlideover;
  if (open?.type !== 'callLogging') return undefined;
  return open.params.callLogIdentifier.sessionId === inboxEventIdentifier.docId ? open.params : undefined;
}
