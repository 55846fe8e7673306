/*
 * Lets a web user's app steer a call that is already running: hold, keys, recording, transcription
 * and transfers. A handler first looks up the asking user's own leg by session id, then acts on
 * that leg, its call or the PBX's recorder. Changing or ending a transfer takes a second check, of
 * role and transfer id. Nothing is kept here between requests, so a call that has left the PBX's
 * set is answered with 404.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { Person } from '../../backEnd';
import { Refusal } from '../../http';
import { type Route, route } from '../../router';
import type { Call } from '../calls/Call';
import { normalizeNumber } from '../calls/numbers';
import type { PhoneLeg } from '../sip/PhoneLeg';
import { describeState } from './transferEvents';
import type { ZelPbx } from './ZelPbx';

const zTransfer = z.object({
  targetNumber: z.string(),
  callerId: z.object({ number: z.string() }).optional(),
  channelId: z.string().optional(),
  transferNote: z.string().optional(),
});

/** What the app asks of a running call. */
export function createCallRoutes(pbx: ZelPbx): Route[] {
  // Somebody else's session id gives the same 404 as an unknown one. Legs that the service plays
  // are never found, as the search covers phone legs alone.
  const find = (person: Person, sessionId: string): { call: Call; leg: PhoneLeg } => {
    const found = pbx.findLeg((leg) => leg.sessionId === sessionId && leg.user === person.webUserId);
    if (!found) throw new Refusal(404, { message: 'No such call' });
    return found;
  };
  const findTransfer = (
    person: Person,
    { sessionId, transferId }: { sessionId: string; transferId: string },
  ) => {
    const { call, leg } = find(person, sessionId);
    // The target's session id leads to the same call but is refused, since its leg isn't the
    // concierge. Without a transfer the comparison is with undefined, so that ends in the 404 too.
    const isConcierge = call.transfer?.legs.CONCIERGE === leg;
    if (!isConcierge || call.transfer?.id !== transferId)
      throw new Refusal(404, { message: 'No such transfer' });
    return call;
  };

  return [
    route(
      'POST /api/v3/zelPBX/client/calls/:sessionId/hold',
      { body: z.object({ value: z.boolean() }) },
      ({ person, params, body }) => {
        const { call, leg } = find(person, params.sessionId);
        call.setHold(leg, body.value);
      },
    ),
    route(
      'POST /api/v3/zelPBX/client/calls/:sessionId/dtmf',
      { body: z.object({ input: z.string() }) },
      ({ person, params, body }) => {
        const { leg } = find(person, params.sessionId);
        // Input adds to the earlier keys: after "12", an input of "3" leaves "123".
        leg.keys += body.input;
      },
    ),
    route('POST /api/v3/zelPBX/client/calls/:sessionId/recording', ({ person, params }) => {
      const { call, leg } = find(person, params.sessionId);
      const recordingId = randomUUID();
      leg.recordings.add(recordingId);
      pbx.recorder.setRecording(call, leg, true);
      return { recordingId };
    }),
    route('PUT /api/v3/zelPBX/client/calls/:sessionId/recording/:recordingId', ({ person, params }) => {
      const { call, leg } = find(person, params.sessionId);
      // An id can be ended once; a repeated request finds it gone and gets the 404.
      if (!leg.recordings.delete(params.recordingId))
        throw new Refusal(404, { message: 'No such recording' });
      // With two ids running, ending the first still passes true, and only ending the second
      // passes false.
      pbx.recorder.setRecording(call, leg, leg.recordings.size > 0);
    }),
    route('DELETE /api/v3/zelPBX/client/calls/:sessionId/transcription/cancel', ({ person, params }) => {
      find(person, params.sessionId).leg.isTranscribed = false;
    }),
    route(
      'POST /api/v3/zelPBX/client/calls/:sessionId/transfers',
      { body: zTransfer },
      async ({ person, params, body }) => {
        const { call, leg } = find(person, params.sessionId);
        // Checked before the callee is looked up, because for a registered softphone that already
        // creates a leg and its journal entry.
        if (call.transfer) throw new Refusal(409, { message: 'A transfer is running' });
        const { targetNumber, callerId, channelId, transferNote } = body;
        const from = callerId ? normalizeNumber(callerId.number) : leg.number;
        const target = pbx.findCallee(normalizeNumber(targetNumber), { user: leg.user, from });
        const { id } = call.startTransfer(leg, target, { note: transferNote, channelId });
        // Not awaited, so that the app gets the transfer's id without waiting for the ringing.
        void target.ring();
        await pbx.steering.take('startTransfer');
        return { id };
      },
    ),
    route(
      'PUT /api/v3/zelPBX/client/calls/:sessionId/transfers/:transferId',
      { body: z.object({ activeLines: z.array(z.enum(['INITIAL', 'TARGET', 'CONCIERGE'])) }) },
      ({ person, params, body }) => {
        const call = findTransfer(person, params);
        call.setActiveLines(body.activeLines);
      },
    ),
    /** Ends the call with the party whom the user hears. */
    route('DELETE /api/v3/zelPBX/client/calls/:sessionId/transfers/:transferId', ({ person, params }) => {
      const call = findTransfer(person, params);
      const { activeLines, legs } = call.transfer!;
      // An answered target that is off the active lines means that the user is back with the first
      // party, so INITIAL is ended. While the target still rings, TARGET is ended whatever the
      // lines are.
      const isBackWithFirst = !activeLines.includes('TARGET') && legs.TARGET.isAnswered;
      call.abortTransfer(isBackWithFirst ? 'INITIAL' : 'TARGET');
    }),
    route('GET /api/v3/zelPBX/client/transfers/:sessionId/state', ({ person, params }) => {
      const { call, leg } = find(person, params.sessionId);
      // Only the target may read the state; the concierge of the same transfer gets the 404.
      if (call.transfer?.legs.TARGET !== leg) throw new Refusal(404, { message: 'Not transferred' });
      return describeState(call.transfer);
    }),
  ];
}
