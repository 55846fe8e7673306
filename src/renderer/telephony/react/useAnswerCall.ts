import { useSnackbar } from '@/renderer/ui';
import { CallError, RejectionReason } from '../vocabulary';
import type { CallView } from './MultiCallSnapshot';
import { showCallErrorSnackbar } from './showCallErrorSnackbar';

/** Accepts or declines the ringing call, for card, notification and link alike, and tells of a failure. */
export function useAnswerCall(call: CallView | null) {
  const snackbar = useSnackbar();
  return (answer: 'accept' | 'decline', callId = call?.id) => {
    if (!call || call.id !== callId || call.direction !== 'INCOMING' || call.state !== 'Ringing') return;
    const answered = answer === 'accept' ? call.accept() : call.reject(RejectionReason.BUSY);
    answered.catch((error) => showCallErrorSnackbar(snackbar, CallError.wrapError(error)));
  };
}
