import type { SlideOverRequest } from '@/renderer/store';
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
