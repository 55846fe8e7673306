import { randomUUID } from 'node:crypto';
import type { Person } from '../../backEnd';
import { createRouter, Refusal } from '../../routes';
import type { Call, TransferRole } from '../calls/Call';
import { normalizeNumber } from '../calls/numbers';
import type { PhoneLeg } from '../sip/PhoneLeg';
import { describeState } from './transferEvents';
import type { ZelPbx } from './ZelPbx';

interface TransferRequest {
  targetNumber: string;
  callerId?: { number: string };
  channelId?: string;
  transferNote?: string;
}

/** What the app asks of a running call, below `/v3/zelPBX/client`. */
export function createCallRoutes(pbx: ZelPbx) {
  const find = (person: Person, sessionId: string | undefined): { call: Call; leg: PhoneLeg } => {
    const found = pbx.findLeg((leg) => leg.sessionId === sessionId && leg.user === person.webUserId);
    if (!found) throw new Refusal(404, { message: 'No such call' });
    return found;
  };
  const findTransfer = (person: Person, { sessionId, transferId }: Record<string, string>) => {
    const { call, leg } = find(person, sessionId);
    const isConcierge = call.transfer?.legs.CONCIERGE === leg;
    if (!isConcierge || call.transfer?.id !== transferId)
      throw new Refusal(404, { message: 'No such transfer' });
    return call;
  };

  return createRouter({
    'POST /calls/:sessionId/hold': async ({ person, params, body }) => {
      const { call, leg } = find(person, params.sessionId);
      call.setHold(leg, (await body<{ value: boolean }>()).value);
    },
    'POST /calls/:sessionId/dtmf': async ({ person, params, body }) => {
      const { leg } = find(person, params.sessionId);
      leg.keys += (await body<{ input: string }>()).input;
    },
    'POST /calls/:sessionId/recording': ({ person, params }) => {
      const { leg } = find(person, params.sessionId);
      const recordingId = randomUUID();
      leg.recordings.add(recordingId);
      return { recordingId };
    },
    'PUT /calls/:sessionId/recording/:recordingId': ({ person, params }) => {
      const { leg } = find(person, params.sessionId);
      if (!leg.recordings.delete(params.recordingId!))
        throw new Refusal(404, { message: 'No such recording' });
    },
    'DELETE /calls/:sessionId/transcription/cancel': ({ person, params }) => {
      find(person, params.sessionId).leg.isTranscribed = false;
    },
    'POST /calls/:sessionId/transfers': async ({ person, params, body }) => {
      const { call, leg } = find(person, params.sessionId);
      if (call.transfer) throw new Refusal(409, { message: 'A transfer is running' });
      const { targetNumber, callerId, channelId, transferNote } = await body<TransferRequest>();
      const from = callerId ? normalizeNumber(callerId.number) : leg.number;
      const target = pbx.findCallee(normalizeNumber(targetNumber), { user: leg.user, from });
      const { id } = call.startTransfer(leg, target, { note: transferNote, channelId });
      void target.ring();
      await pbx.steering.take('startTransfer');
      return { id };
    },
    'PUT /calls/:sessionId/transfers/:transferId': async ({ person, params, body }) => {
      const call = findTransfer(person, params);
      call.setActiveLines((await body<{ activeLines: TransferRole[] }>()).activeLines);
    },
    /** Ends the call with the party whom the user hears. */
    'DELETE /calls/:sessionId/transfers/:transferId': ({ person, params }) => {
      const call = findTransfer(person, params);
      const { activeLines, legs } = call.transfer!;
      const isBackWithFirst = !activeLines.includes('TARGET') && legs.TARGET.isAnswered;
      call.abortTransfer(isBackWithFirst ? 'INITIAL' : 'TARGET');
    },
    'GET /transfers/:sessionId/state': ({ person, params }) => {
      const { call, leg } = find(person, params.sessionId);
      if (call.transfer?.legs.TARGET !== leg) throw new Refusal(404, { message: 'Not transferred' });
      return describeState(call.transfer);
    },
  });
}
