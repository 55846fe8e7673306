import { useEffectEvent, useLayoutEffect } from 'react';
import { expectStrayKeys } from '@/renderer/core/guardStrayPresses';
import { type CallView, useMultiCall } from '@/renderer/telephony/react';
import { isOverForUser, isTransferConnectState } from '@/renderer/telephony/vocabulary';
import { useEmitterEvent } from '@/renderer/ui';

/** Others may end the call, or the transfer in it, while the user is about to press one of its buttons or shortcuts. */
export function useLossGuard({ state, transfer }: CallView): void {
  // The card may show only the state after `Terminating`, which tells that the user has hung up.
  useEmitterEvent(useMultiCall().eventEmitter, 'onCallEnded', (ended) => {
    const isEndedByUser = ended.state === 'Terminating' || isTransferConnectState(ended.state);
    if (!isEndedByUser) expectStrayKeys();
  });

  const transferId = transfer?.transferId;
  const onTransferEnd = useEffectEvent(() => {
    if (!isOverForUser(state)) expectStrayKeys();
  });
  useLayoutEffect(() => (transferId ? () => onTransferEnd() : undefined), [transferId]);
}
