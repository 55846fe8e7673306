/*
 * Edits drafts of call logs through the route and checks when and with what they reach the CRM.
 * Each test uses session ids of its own on one shared channel; the event, the log and the CRM
 * entry of a call are all found by that id. An edit is merged into the stored draft, and
 * `readyToSend` starts the push, so the selected records go from no state to `PENDING` and then
 * `SUCCESSFUL`. How the call ended is taken from its event.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Service } from '@/service';
import { Client, startBareService } from './Client';

const CHANNEL = 'Accounts/4712300/channels/own-w101';
const LOGS = `${CHANNEL}/call-logs`;
const EVENTS = `${CHANNEL}/inbox-events`;
const record = (id: string) => ({ id, type: 'deals', source: 'HUBSPOT' });

let service: Service;
let lena: Client;
beforeAll(async () => {
  service = await startBareService();
  lena = await Client.signIn(service, 'lena-brandt');
});
afterAll(() => service.close());

const edit = (sessionId: string, fields: object) =>
  lena.ask('POST /pendrel/call-log-drafts.edit', {
    correlationAttributes: { sessionId, channelId: 'own-w101' },
    ...fields,
  });
/**
 * Gives id and state of the records selected for a draft. The state is undefined as long as
 * nothing has been sent.
 */
const statesOf = (sessionId: string) =>
  service.documents.list(`${LOGS}/${sessionId}/entities`).map(({ data }) => [data.id, data.state]);

test('edits are merged and reach the CRM only when the draft is ready; a second push changes the entry', async () => {
  service.documents.set(`${EVENTS}/merged`, {});
  const entries = () => service.pendrel.crms.callEntries('merged');
  await edit('merged', { note: '<p>One</p>', integrationEntities: [record('taken back')] });
  // The note of the first edit stays, as this one doesn't name it, but the list of records is
  // replaced as a whole: `taken back` is gone and `kept` remains.
  await edit('merged', { outcome: 'BUSY', summary: 'Not included', integrationEntities: [record('kept')] });
  expect(statesOf('merged')).toEqual([['kept', undefined]]);

  await edit('merged', { readyToSend: true });
  // `PENDING` is there as soon as the edit is answered, while the entry in the CRM follows later
  // and has to be polled for.
  expect(statesOf('merged')).toEqual([['kept', 'PENDING']]);
  // The draft has a summary, but it stays out of the entry until `shouldIncludeSummary` is set.
  await expect.poll(entries).toMatchObject([{ note: '<p>One</p>', outcome: 'BUSY', summary: undefined }]);
  expect(statesOf('merged')).toEqual([['kept', 'SUCCESSFUL']]);

  // The list of records is empty this time, and still the entry that exists must change.
  // `toMatchObject` also compares the length of the list, so a second entry would fail the test.
  await edit('merged', {
    summary: 'Included',
    shouldIncludeSummary: true,
    integrationEntities: [],
    readyToSend: true,
  });
  await expect.poll(entries).toMatchObject([{ note: '<p>One</p>', summary: 'Included' }]);
});

test('how the call ended is known from its event, also when the draft was edited before', async () => {
  const call = {
    direction: 'OUTGOING',
    establishedAt: null,
    terminatedAt: new Date(),
    terminatedReason: 'BUSY_HERE',
  };
  service.documents.set(`${EVENTS}/engaged`, { call });
  // The edit claims `CONNECTED`, but the event has no `establishedAt` and ends with `BUSY_HERE`,
  // so the entry must say `BUSY`.
  await edit('engaged', { note: '<p>While it rang</p>', state: 'CONNECTED' });
  await edit('engaged', { integrationEntities: [record('deal')], readyToSend: true });
  await expect
    .poll(() => service.pendrel.crms.callEntries('engaged'))
    .toMatchObject([{ note: '<p>While it rang</p>', state: 'BUSY' }]);
});

test.each([
  { name: 'a short outgoing call is skipped', direction: 'OUT', seconds: 9, isByHand: false, isSent: false },
  {
    name: 'a short outgoing call is logged by hand',
    direction: 'OUT',
    seconds: 9,
    isByHand: true,
    isSent: true,
  },
  {
    name: 'one as long as the minimum is logged',
    direction: 'OUT',
    seconds: 10,
    isByHand: false,
    isSent: true,
  },
  { name: 'a short incoming call is logged', direction: 'IN', seconds: 1, isByHand: false, isSent: true },
])('$name', async ({ name, direction, seconds, isByHand, isSent }) => {
  // The minimum is in seconds, while the times of the call are in milliseconds: 10 seconds run
  // from 1000 to 11000. A call of exactly the minimum is logged, one of 9 seconds is not.
  service.documents.update('users/lena-brandt', { loggedCallDuration: 10 });
  const sessionId = name.replaceAll(' ', '-');
  service.documents.set(`${EVENTS}/${sessionId}`, {});
  const selection = { integrationEntities: [record('deal')] };
  const call = { direction, startTime: 1000, endTime: 1000 + seconds * 1000 };
  await edit(sessionId, { ...call, ...selection });
  // Logging by hand differs only in what comes along with `readyToSend`: the data of the call
  // instead of the selected records. The first edit is the same for every row.
  await edit(sessionId, { ...(isByHand ? call : selection), readyToSend: true });
  expect(statesOf(sessionId)).toEqual([['deal', isSent ? 'PENDING' : undefined]]);
});

test.each([
  ['zel', 'DELETE /api/v3/channels/own-w101/events'],
  ['classic', 'DELETE /gateway/accounts/4712300/channels/own-w101/inbox'],
])(
  'a call deleted on the %s PBX takes its log along, which a CRM gets all the same',
  async (kind, address) => {
    const sessionId = `deleted-${kind}`;
    const entries = () => service.pendrel.crms.callEntries(sessionId);
    const call = { direction: 'INCOMING', establishedAt: new Date(1000), terminatedAt: new Date(2000) };
    service.documents.set(`${EVENTS}/${sessionId}`, { call });
    service.documents.set(`${CHANNEL}/tasks/${sessionId}`, { title: 'Call back' });
    await edit(sessionId, { note: '<p>One</p>', integrationEntities: [record('deal')], readyToSend: true });
    // The event, the log and the task are separate documents under the same id, and the log has
    // its records below it. Deleting the call has to remove all of them.
    const isGone = () => {
      for (const collection of [EVENTS, LOGS, `${CHANNEL}/tasks`])
        expect(service.documents.get(`${collection}/${sessionId}`)).toBeUndefined();
      expect(statesOf(sessionId)).toEqual([]);
    };
    await lena.ask(`${address}/${sessionId}`);
    isGone();
    // There is no polling here: the push that was still pending must be done by the time the
    // deletion is answered.
    expect(entries()).toMatchObject([{ note: '<p>One</p>', direction: 'IN', endTime: 2000 }]);

    // Edits that arrive after the deletion still change the entry in the CRM, but they must not
    // bring any of the documents back.
    await edit(sessionId, { note: '<p>Two</p>' });
    await edit(sessionId, { direction: 'IN', endTime: 3000, readyToSend: true });
    expect(entries()).toMatchObject([{ note: '<p>Two</p>', endTime: 3000 }]);
    isGone();
  },
);
