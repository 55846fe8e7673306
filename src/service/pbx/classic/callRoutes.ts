import type { Person } from '../../backEnd';
import { createRouter, Refusal } from '../../routes';
import type { ClassicPbx, PlacedCall } from './ClassicPbx';

/** Call control and media connections, below the gateway's `/call` and `/peer`. */
export function createCallRoutes(pbx: ClassicPbx) {
  const find = (person: Person, callId: string | undefined) => {
    const found = pbx.findLeg((leg) => leg.call.callId === callId && leg.person.uid === person.uid);
    if (!found) throw new Refusal(404, { message: 'No such call' });
    return found;
  };
  const record = (person: Person, callId: string | undefined, isRecorded: boolean) => {
    find(person, callId).leg.isRecorded = isRecorded;
    return { callId };
  };

  return createRouter({
    'PUT /call': async ({ person, body }) => {
      const placed = await body<PlacedCall>();
      pbx.place(person, placed);
      await pbx.steering.take('dial');
      return { callId: placed.callId };
    },
    'DELETE /call/:id': ({ person, params }) => find(person, params.id).leg.hangUp(),
    'PATCH /call/:id/accept': async ({ person, params, body }) => {
      const { clientId } = await body<{ clientId: string }>();
      find(person, params.id).leg.accept(clientId);
    },
    'POST /call/:id/reject/:reason': ({ person, params }) =>
      find(person, params.id).leg.hangUp(params.reason === 'busy' ? 'busy' : 'declined'),
    'PATCH /call/:id/hold': ({ person, params }) => {
      const { call, leg } = find(person, params.id);
      call.setHold(leg, true);
    },
    'PATCH /call/:id/unhold': ({ person, params }) => {
      const { call, leg } = find(person, params.id);
      call.setHold(leg, false);
    },
    'POST /call/:id/dtmf': async ({ person, params, body }) => {
      const { call, leg } = find(person, params.id);
      const { sequence } = await body<{ sequence: string }>();
      for (const command of leg.keys.press(sequence)) pbx.run(command, call, leg);
    },
    'POST /call/:id/recording/start': ({ person, params }) => record(person, params.id, true),
    'POST /call/:id/recording/stop-all': ({ person, params }) => record(person, params.id, false),

    'POST /peer/:deviceId': async ({ person, params }) => {
      const deviceId = params.deviceId!;
      // A closed or reloaded page says no goodbye, so its calls end with its audio.
      const onLost = () => {
        pbx.findLeg((leg) => leg.person.uid === person.uid && leg.deviceId === deviceId)?.leg.hangUp();
        void pbx.desktops.disconnect(person, deviceId);
      };
      return { type: 'offer', sdp: await pbx.desktops.connect(person, deviceId, onLost) };
    },
    'PATCH /peer/:deviceId': async ({ person, params, body }) => {
      const { sdp } = await body<{ sdp: string }>();
      const isKnown = await pbx.desktops.accept(person, params.deviceId!, sdp);
      if (!isKnown) throw new Refusal(404, { message: 'No such peer' });
    },
    'DELETE /peer/:deviceId': ({ person, params }) => pbx.desktops.disconnect(person, params.deviceId!),
  });
}
