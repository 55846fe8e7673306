/*
 * Checks how the telephone side of a service behaves at its edges: phones that follow the app's
 * connection, competing offers, calls without audio and transfers that go wrong. Each test starts
 * a service of its own, acts through a signed-in client or directly on classicPbx, and reads the
 * result from its calls and partners or from the documents. Many effects come with a delay and are
 * polled for; those checked at once have to be there already.
 */
import { once } from 'node:events';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { Client, startBareService } from './Client';

const [ON, OFF] = ['REGISTER_SUCCESS', 'UNREGISTER_SUCCESS'];

test('phones go offline with the last app of a user who wants that, and come back with it', async () => {
  const service = await startBareService();
  onTestFinished(() => service.close());
  const { documents, classicPbx, people } = service;
  const states = (uid: string) => documents.list(`users/${uid}/phones`).map(({ data }) => data.state);
  // Signs in and connects as an app does. The greeting is JSON whose data is itself JSON text,
  // hence the two parses. The returned function closes the socket and waits until one member fewer
  // is left, so no other app may connect or leave meanwhile.
  async function openApp(uid: string) {
    const client = await Client.signIn(service, uid);
    const socket = new WebSocket(`${service.url.replace('http', 'ws')}/app/key`);
    const [greeting] = await once(socket, 'message');
    await client.ask('POST /gateway/websocket/auth', JSON.parse(JSON.parse(greeting).data));
    return async () => {
      const count = service.push.members().length;
      socket.close();
      await expect.poll(() => service.push.members()).toHaveLength(count - 1);
    };
  }
  const tom = people.find(({ uid }) => uid === 'tom-hughes')!;
  documents.update('users/emily-carter', { turnPhonesOfflineOnDisconnect: true });

  // Tom leaves first, so his turn is over when hers has come.
  await (await openApp(tom.uid))();
  await (await openApp('emily-carter'))();
  await expect.poll(() => states('emily-carter')).toEqual([OFF, OFF]);
  // Tom has not asked for this, so closing his app has left his phones as they were.
  expect(states(tom.uid)).toEqual([ON, OFF]);

  const numbers = { phoneNumber: '+441174960201', senderPhoneNumber: '+441174960202' };
  classicPbx.place(tom, { ...numbers, clientId: 'c', callId: 'c', sessionId: 's' });
  expect(classicPbx.calls.size).toBe(1);
  // Nobody hangs up here: the call has to end by itself.
  await expect.poll(() => classicPbx.calls.size).toBe(0);

  // The second phone is one that she has disconnected herself.
  await openApp('emily-carter');
  expect(states('emily-carter')).toEqual([ON, OFF]);
});

test('of several offers that one device asks for at once, only the newest can be answered', async () => {
  const service = await startBareService();
  onTestFinished(() => service.close());
  const { classicPbx, people } = service;
  // All three calls are made before any is awaited, and Promise.all keeps their order, so the last
  // entry belongs to the newest offer.
  const ask = () => classicPbx.desktops.connect(people[0]!, 'desk', () => {});
  expect(await Promise.all([ask(), ask(), ask()])).toEqual([
    undefined,
    undefined,
    expect.stringContaining('a=ice-ufrag'),
  ]);
});

test('a call ends whose page was closed before it had its audio', async () => {
  const service = await startBareService();
  onTestFinished(() => service.close());
  const { classicPbx, people } = service;
  // Faked only after the start, and only these two, so the clock and the other timers stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Runs before the close registered above, which therefore has real timers again.
  onTestFinished(() => void vi.useRealTimers());
  const emily = people.find(({ uid }) => uid === 'emily-carter')!;
  const numbers = { phoneNumber: '600', senderPhoneNumber: '441174960201' };
  classicPbx.place(emily, { ...numbers, clientId: 'c', callId: 'c', sessionId: 's' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(classicPbx.partnersOf('w201')[0]?.isAnswered).toBe(true);
  // After 20 seconds the call was answered but had no audio; after 40 in all it has to be gone.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(classicPbx.calls.size).toBe(0);
});

test('the keys for a transfer do nothing while one is running', async () => {
  const service = await startBareService();
  onTestFinished(() => service.close());
  const emily = await Client.signIn(service, 'emily-carter');
  const ids = { clientId: 'c', callId: 'c', sessionId: 's' };
  await emily.ask('PUT /gateway/call', { ...ids, phoneNumber: '600', senderPhoneNumber: '441174960201' });
  const press = (sequence: string) => emily.ask('POST /gateway/call/c/dtmf', { sequence });
  // The presses are awaited one after the other. The first brings in 601; the second is accepted
  // with 204 as well, yet 602 never joins the partners.
  expect([(await press('*3601#')).status, (await press('*3602#')).status]).toEqual([204, 204]);
  expect(service.classicPbx.partnersOf('w201').map(({ number }) => number.slice(-3))).toEqual(['600', '601']);
});

test('a transfer that fails after its end leads back to the customer, if only as a missed call', async () => {
  const service = await startBareService();
  onTestFinished(() => service.close());
  const emily = await Client.signIn(service, 'emily-carter');
  const ids = { clientId: 'c', callId: 'c', sessionId: 's', channelId: 'own-w201' };
  await emily.ask('PUT /gateway/call', { ...ids, phoneNumber: '600', senderPhoneNumber: '441174960201' });
  const [customer] = service.classicPbx.partnersOf('w201');
  await customer!.answered;
  await emily.ask('POST /gateway/call/c/dtmf', { sequence: '*3601#' });
  const [, target] = service.classicPbx.partnersOf('w201');
  // Emily leaves before the target has accepted, which completes the transfer without her.
  await emily.ask('DELETE /gateway/call/c');
  target!.hangUp('declined');
  // Checked without waiting: the customer has to be back with her as soon as the target declines.
  expect(service.classicPbx.partnersOf('w201')).toEqual([customer]);
  customer!.hangUp();
  const inbox = 'Accounts/4498100/channels/own-w201/inbox-events';
  expect(service.documents.get(`${inbox}/s`)?.call).toMatchObject({
    state: 'FINISHED',
    transferTarget: null,
  });
  // The call that came back has an entry of its own, incoming from 600 and missed, because the
  // customer hung up before she took it.
  await expect
    .poll(() => service.documents.list(inbox))
    .toContainEqual({
      id: expect.any(String),
      data: expect.objectContaining({
        unresolved: true,
        call: expect.objectContaining({
          direction: 'INCOMING',
          remotePhoneNumber: '600',
          state: 'MISSED',
          terminatedReason: 'CANCELLED',
        }),
      }),
    });
});
