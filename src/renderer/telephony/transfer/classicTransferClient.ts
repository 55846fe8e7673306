import { callLogger } from '@/renderer/core/logging';
import { wait } from '@/renderer/core/waiting';
import type { TransferClient } from './TransferClient';

/** The PBX takes the target's number only some time after the transfer code. */
const NUMBER_DELAY_MS = 2000;

/** Steers a transfer by the DTMF codes of the classic PBX. */
export function createClassicTransferClient(sendDtmf: (character: string) => Promise<void>): TransferClient {
  let dialling = new AbortController();

  const send = async (characters: string, signal?: AbortSignal) => {
    for (const character of characters) {
      if (signal?.aborted) return;
      await sendDtmf(character);
    }
  };

  return {
    type: 'classic',
    async startTransfer({ transferId, targetNumber }) {
      dialling.abort();
      dialling = new AbortController();
      const { signal } = dialling;
      await send('*3', signal);
      wait(NUMBER_DELAY_MS, signal)
        .then(() => send(`${targetNumber.replace('+', '00')}#`, signal))
        .catch((error: unknown) => {
          if (!signal.aborted) callLogger.error('Could not dial the target of the transfer', error);
        });
      return transferId;
    },
    async stopTransfer() {
      dialling.abort();
      await send('*8');
    },
    switchActiveLine: () => send('*4'),
    startConference: () => send('*5'),
    cancelPending: () => dialling.abort(),
  };
}
