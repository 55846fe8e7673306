import type { CallView } from '@/renderer/telephony/react';
import { isOverForUser } from '@/renderer/telephony/vocabulary';
import { HotkeyScope } from '@/renderer/ui';

/** `callActive` from the first dial tone on; a call that was handed over has ended for this user. */
export type CallOverlayState = 'callIncoming' | 'callActive' | 'callEnded';

/** The only scope whose shortcuts are live while the card is in that state. */
export const hotkeyScopeByOverlayState: Record<CallOverlayState, HotkeyScope | null> = {
  callIncoming: HotkeyScope.CALL_INCOMING,
  callActive: HotkeyScope.CALL_ESTABLISHED,
  callEnded: null,
};

export function getCallOverlayState({
  state,
  direction,
}: Pick<CallView, 'state' | 'direction'>): CallOverlayState {
  if (isOverForUser(state)) return 'callEnded';
  return state === 'Ringing' && direction === 'INCOMING' ? 'callIncoming' : 'callActive';
}
