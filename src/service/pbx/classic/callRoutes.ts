/*
 * Maps HTTP requests onto the PBX, for control of calls and for the audio connection of a device.
 * Call routes first look up the user's leg and then act on it or on its call. For audio the
 * service makes the offer: POST returns it, PATCH brings the app's answer, and DELETE closes the
 * connection.
 */
import { z } from 'zod';
import type { Person } from '../../backEnd';
import { Refusal } from '../../http';
import { type Route, route, zId } from '../../router';
import type { ClassicPbx } from './ClassicPbx';

const zPlacedCall = z.object({
  phoneNumber: z.string(),
  senderPhoneNumber: z.string(),
  clientId: z.string(),
  callId: zId,
  sessionId: zId,
  channelId: zId.or(z.literal('')).optional(),
  phoneId: z.string().optional(),
});

/** Call control and media connections. */
export function createCallRoutes(pbx: ClassicPbx): Route[] {
  const find = (person: Person, callId: string) => {
    // The app chooses the id of a call it places, so the id alone doesn't prove whose call it is;
    // the uid must match too.
    const found = pbx.findLeg((leg) => leg.call.callId === callId && leg.person.uid === person.uid);
    if (!found) throw new Refusal(404, { message: 'No such call' });
    return found;
  };
  const record = (person: Person, callId: string, isRecorded: boolean) => {
    const { call, leg } = find(person, callId);
    leg.isRecorded = isRecorded;
    pbx.recorder.setRecording(call, leg, isRecorded);
    return { callId };
  };

  return [
    route('PUT /gateway/call', { body: zPlacedCall }, async ({ person, body }) => {
      pbx.place(person, body);
      // The call is already under way here, so waiting holds up only the answer to this request.
      await pbx.steering.take('dial');
      return { callId: body.callId };
    }),
    route('DELETE /gateway/call/:id', ({ person, params }) => find(person, params.id).leg.hangUp()),
    route(
      'PATCH /gateway/call/:id/accept',
      { body: z.object({ clientId: z.string() }) },
      ({ person, params, body }) => {
        const { leg } = find(person, params.id);
        leg.accept(body.clientId);
        // The app now has 30 seconds to get a connection listed under this client id, or the leg
        // hangs up.
        pbx.expectAudio(leg);
      },
    ),
    route('POST /gateway/call/:id/reject/:reason', ({ person, params }) =>
      find(person, params.id).leg.hangUp(params.reason === 'busy' ? 'busy' : 'declined'),
    ),
    route('PATCH /gateway/call/:id/hold', ({ person, params }) => {
      const { call, leg } = find(person, params.id);
      call.setHold(leg, true);
    }),
    route('PATCH /gateway/call/:id/unhold', ({ person, params }) => {
      const { call, leg } = find(person, params.id);
      call.setHold(leg, false);
    }),
    route(
      'POST /gateway/call/:id/dtmf',
      { body: z.object({ sequence: z.string().max(100) }) },
      ({ person, params, body }) => {
        const { call, leg } = find(person, params.id);
        // The leg keeps the key state between requests: "*3" in one and "200#" in the next give a
        // single transfer to 200.
        for (const command of leg.keys.press(body.sequence)) pbx.run(command, call, leg);
      },
    ),
    route('POST /gateway/call/:id/recording/start', ({ person, params }) => record(person, params.id, true)),
    route('POST /gateway/call/:id/recording/stop-all', ({ person, params }) =>
      record(person, params.id, false),
    ),

    route('POST /gateway/peer/:deviceId', async ({ person, params }) => {
      const { deviceId } = params;
      // A closed or reloaded page says no goodbye, so its calls end with its audio.
      const onLost = () => {
        // The device id is compared when the audio is lost, so this also finds a call that began
        // after the connection was made.
        pbx.findLeg((leg) => leg.person.uid === person.uid && leg.deviceId === deviceId)?.leg.hangUp();
        void pbx.desktops.disconnect(person, deviceId);
      };
      const sdp = await pbx.desktops.connect(person, deviceId, onLost);
      // No offer comes back if another connect or a disconnect for this device got in while this
      // one was waiting.
      if (!sdp) throw new Refusal(409, { message: 'Closed or replaced meanwhile' });
      return { type: 'offer', sdp };
    }),
    route(
      'PATCH /gateway/peer/:deviceId',
      { body: z.object({ sdp: z.string() }) },
      async ({ person, params, body }) => {
        // An answer that the peer rejects gives 400, while a device without a listed peer resolves
        // to false and gives 404.
        const isKnown = await pbx.desktops.accept(person, params.deviceId, body.sdp).catch(() => {
          throw new Refusal(400, { message: 'Not an answer to the offer' });
        });
        if (!isKnown) throw new Refusal(404, { message: 'No such peer' });
      },
    ),
    route('DELETE /gateway/peer/:deviceId', ({ person, params }) =>
      pbx.desktops.disconnect(person, params.deviceId),
    ),
  ];
}
