/*
 * Carries out transfers through the PBX's HTTP API. startTransfer gives the id that the other
 * methods need, and switching and conference are the same request with different active lines.
 */
import { createApiClient, HttpError } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';
import type { TransferClient } from '../transfer/TransferClient';
import { callPath } from './zelCallApi';

const transferPath = (sessionId: string, transferId: string) =>
  callPath(sessionId) + restPath`/transfers/${transferId}`;

/**
 * Sends the whole list of roles that are to be active, not a change to it: one role for a switch,
 * both for a conference.
 */
async function setActiveLines(sessionId: string, transferId: string, activeLines: string[]): Promise<void> {
  await (await createApiClient()).put(transferPath(sessionId, transferId), { activeLines });
}

export const zelTransferClient: TransferClient = {
  type: 'zel',

  async startTransfer({ sessionId, targetNumber, ownNumber, channelId, note }) {
    const client = await createApiClient();
    // Without an own number, callerId is undefined rather than an object with an empty number.
    const { data } = await client.post<{ id: string }>(`${callPath(sessionId)}/transfers`, {
      targetNumber,
      callerId: ownNumber ? { number: ownNumber } : undefined,
      channelId,
      transferNote: note,
    });
    return data.id;
  },

  // Can be repeated without harm, since a 404 counts as done; other failures still reach the
  // caller.
  async stopTransfer(sessionId, transferId) {
    try {
      await (await createApiClient()).delete(transferPath(sessionId, transferId));
    } catch (error) {
      // A transfer that is over already needs no stop.
      if (!(error instanceof HttpError && error.status === 404)) throw error;
    }
  },

  // True sends INITIAL alone and false sends TARGET alone, so this also ends a conference's pair
  // of active lines.
  switchActiveLine: (sessionId, transferId, returnToInitial) =>
    setActiveLines(sessionId, transferId, [returnToInitial ? 'INITIAL' : 'TARGET']),

  startConference: (sessionId, transferId) => setActiveLines(sessionId, transferId, ['INITIAL', 'TARGET']),
};
