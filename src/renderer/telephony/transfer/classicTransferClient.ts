import { wait } from '@/renderer/core/waiting';
import type { TransferClient } from './TransferClient';

/** The PBX takes the target's number only some time after the transfer code. */
const NUMBER_DELAY_MS = 2000;
/** By then it tells of a busy or unknown target. Whoever leaves earlier would leave the first party with nobody. */
const FAILURE_DELAY_MS = 1000;

/** Steers a transfer by the DTMF codes of the classic PBX. Nobody awaits the number, hence `onNumberRefused`. */
export function createClassicTransferClient(
  sendDtmf: (sequence: string) => Promise<void>,
  onNumberRefused: (error: unknown) => void,
): TransferClient {
  let dialling = new AbortController();
  let targetKnown = Promise.resolve();

  return {
    type: 'classic',
    async startTransfer({ transferId, targetNumber }) {
      dialling.abort();
      const attempt = new AbortController();
      dialling = attempt;
      const started = sendDtmf('*3');
      started.catch(() => attempt.abort());
      targetKnown = Promise.all([started, wait(NUMBER_DELAY_MS, attempt.signal)])
        .then(async () => {
          attempt.signal.throwIfAborted();
          await sendDtmf(`${targetNumber.replace('+', '00')}#`);
          await wait(FAILURE_DELAY_MS, attempt.signal);
        })
        .catch((error: unknown) => {
          if (!attempt.signal.aborted) onNumberRefused(error);
        });
      await started;
      return transferId;
    },
    whenTargetKnown: () => targetKnown,
    async stopTransfer() {
      dialling.abort();
      await sendDtmf('*8');
    },
    switchActiveLine: () => sendDtmf('*4'),
    startConference: () => sendDtmf('*5'),
    cancelPending: () => dialling.abort(),
  };
}
