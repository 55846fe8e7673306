/*
 * Tests the way from a worker's answer to the store. FakeRelay takes the place of Worker and notes
 * the subscription id for each requested path; a test subscribes, lets the relay answer for a path
 * and then looks at the state. A test has to subscribe before it answers, because the answer needs
 * the noted id. Each one starts with empty localStorage, a new relay and a new store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type {
  DocumentCopy,
  FirestoreWorkerAnswer,
  SubscriptionRequest,
} from '@/renderer/workers/firestoreWorkerMessages';
import {
  type AppStore,
  createUserStore,
  firestoreWorkerClient,
  setChannelSettingsPhoneId,
  setClick2DialSettings,
  setMicrosoftPresenceConnector,
  subscribeToAccountFeatureFlags,
  subscribeToChannels,
  subscribeToExperimentalFlags,
  subscribeToFavorites,
  subscribeToPhones,
  updateAccountFeatureFlags,
} from '..';

/** The far side of the relay: answers as the database would. */
class FakeRelay {
  /**
   * The client constructs its worker itself, so this list is how a test gets hold of it. terminate
   * takes a relay out again, which keeps running[0] the current one.
   */
  static running: FakeRelay[] = [];
  onmessage?: (event: { data: FirestoreWorkerAnswer[] }) => void;
  /**
   * A path keeps its id after the subscription is cleared, so a test can still send an answer that
   * comes too late.
   */
  readonly paths = new Map<string, string>();
  readonly cleared: string[] = [];

  constructor() {
    FakeRelay.running.push(this);
  }

  postMessage(request: SubscriptionRequest) {
    if (request.type === 'CLEAR_SUBSCRIPTION') this.cleared.push(request.subscriptionId);
    else
      this.paths.set(
        request.type === 'ON_DOC' ? request.queryDoc : request.queryCollection,
        request.subscriptionId,
      );
  }

  terminate() {
    FakeRelay.running.splice(FakeRelay.running.indexOf(this), 1);
  }

  answers(path: string, data: DocumentCopy | DocumentCopy[]) {
    const snapshot = Array.isArray(data)
      ? { type: 'collection' as const, data }
      : { type: 'doc' as const, data };
    const subscriptionId = this.paths.get(path)!;
    // The clone gives new objects each time, as a real message does. A record that is kept can
    // therefore not owe it to its data being the same object.
    this.onmessage?.({
      data: [{ type: 'SNAPSHOT_DATA', subscriptionId, snapshot: structuredClone(snapshot) }],
    });
  }
}

let store: AppStore;
let relay: FakeRelay;

beforeEach(() => {
  localStorage.clear();
  vi.stubGlobal('Worker', FakeRelay);
  // The stub has to be in place before this call, which constructs the Worker.
  firestoreWorkerClient.createWorker();
  relay = FakeRelay.running[0]!;
  store = createUserStore('anna');
});
afterEach(() => {
  firestoreWorkerClient.destroy();
  vi.unstubAllGlobals();
});

const channel = (id: string, fields: object = {}) => ({
  id,
  data: { name: id, type: 'acd', channelType: 'shared', followUpTime: 0, members: ['w1'], ...fields },
});
const followChannels = (hasZelPbx: boolean, isTestAccount = false) =>
  subscribeToChannels('a1', 'w1', hasZelPbx, isTestAccount, true, store.dispatch);
const channelIds = () => store.getState().account.channels.map(({ id }) => id);

test('only one relay runs, and without one nothing is listened to', () => {
  // beforeEach has started a relay already; this call ends that one before it starts its own.
  firestoreWorkerClient.createWorker();
  expect(FakeRelay.running).toHaveLength(1);
  firestoreWorkerClient.destroy();
  expect(FakeRelay.running).toHaveLength(0);
  // Subscribing and stopping must both go through without a worker, and neither may throw.
  followChannels(true)();
});

test('a late message is dropped, and its data stay off the console', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const onUpdate = vi.fn();
  const stop = firestoreWorkerClient.onDocSnapshot('users/anna', onUpdate, () => {});
  stop();
  expect(relay.cleared).toEqual([relay.paths.get('users/anna')]);
  // The id is no longer in the client's map, so the client warns with the id and the type of the
  // answer and leaves out its data.
  relay.answers('users/anna', { id: 'anna', data: { appExtension: { password: 'sip-secret' } } });
  expect(onUpdate).not.toHaveBeenCalled();
  expect(warn).toHaveBeenCalledOnce();
  expect(JSON.stringify(warn.mock.calls)).not.toContain('sip-secret');
});

test('a broken document costs only itself, an unchanged one keeps its record', () => {
  followChannels(true);
  const path = 'Accounts/a1/channels';
  relay.answers(path, [channel('support'), channel('broken', { members: 'w1' }), channel('sales')]);
  // The broken channel is missing because its members are a string instead of a list. The other
  // two come in the order of their names, not in the order sent.
  expect(channelIds()).toEqual(['sales', 'support']);
  const [sales, support] = store.getState().account.channels;

  relay.answers(path, [channel('support', { name: 'Help' }), channel('sales')]);
  // Help sorts before sales, so the renamed channel has moved from second place to first.
  const [help, sameSales] = store.getState().account.channels;
  expect(help!.getName()).toBe('Help');
  expect(help).not.toBe(support);
  expect(sameSales).toBe(sales);
});

test('a long list is read in slices, is overtaken by a newer one and ends with its listener', () => {
  vi.useFakeTimers();
  const stop = followChannels(true);
  // With slices of 100, a list of 250 is read as 0 to 99 at once, then 100 to 199 and 200 to 249,
  // each on a timer of its own.
  const answer = (prefix: string) =>
    relay.answers(
      'Accounts/a1/channels',
      Array.from({ length: 250 }, (_, index) => channel(`${prefix}${index}`)),
    );
  answer('old');
  answer('new');
  // Only the first slice of each list has been read by now, and the second answer has cleared the
  // timer of the first.
  expect(channelIds()).toEqual([]);
  vi.runAllTimers();
  expect(channelIds()).toHaveLength(250);
  expect(channelIds()[0]).toBe('new0');

  answer('late');
  stop();
  vi.runAllTimers();
  // late0 would sort before new0, so this would show a list that was still delivered after the
  // stop.
  expect(channelIds()[0]).toBe('new0');
  vi.useRealTimers();
});

test.each([
  { name: 'zel PBX', hasZelPbx: true, ids: ['mine', 'centre', 'shared'] },
  { name: 'classic PBX', hasZelPbx: false, ids: ['list', 'centre', 'shared'] },
  {
    name: 'test account that sees all',
    hasZelPbx: true,
    isTestAccount: true,
    ids: ['list', 'mine', 'centre', 'shared'],
  },
])('channels on the $name', ({ hasZelPbx, isTestAccount, ids }) => {
  // This is set in all three cases, yet the full list is expected only for the test account: the
  // setting alone changes nothing.
  localStorage.setItem('showAllChannels', 'true');
  followChannels(hasZelPbx, isTestAccount);
  relay.answers('Accounts/a1/channels', [
    channel('shared'),
    channel('centre', { name: 'zz', channelType: 'contact_center' }),
    channel('mine', { channelType: 'personal' }),
    { id: 'list', data: { name: null, type: 'PRIVATE', members: ['w1'] } },
  ]);
  // centre is named zz and still comes before shared, so the kind of channel counts before the
  // name.
  expect(channelIds()).toEqual(ids);
});

test('moving to the other PBX while the app was closed resets the choices made for the old one, once', () => {
  // Stands for flags kept from an earlier run. As false is not null, resetForPbx takes the change
  // to true for a move.
  store.dispatch(updateAccountFeatureFlags({ hasZelPbx: false }));
  // Keeps the reset from going on to deleteMicrosoftPresenceConnector, which a move would
  // otherwise lead to.
  store.dispatch(setMicrosoftPresenceConnector(false));
  const choose = () => {
    store.dispatch(setChannelSettingsPhoneId({ channelId: 'c1', phoneId: 'p1' }));
    store.dispatch(setClick2DialSettings({ channelId: 'c1', phoneId: 'p1' }));
  };
  choose();
  subscribeToAccountFeatureFlags(store.dispatch, 'a1', 'anna');
  const flags = { id: 'a1', data: { hasZelPbx: true } };
  relay.answers('AccountFeatureFlags/a1', flags);
  expect(store.getState().account.channelSettings).toEqual({});
  expect(store.getState().settings.click2DialSettings).toBeNull();

  // Chosen after the move: the stored and the incoming hasZelPbx are now both true, so resetForPbx
  // returns early and these choices stay.
  choose();
  relay.answers('AccountFeatureFlags/a1', { ...flags, data: { hasZelPbx: true, hasWebhook: true } });
  expect(store.getState().account.channelSettings).toEqual({ c1: { selectedPhoneId: 'p1' } });
  // A string fails the schema. Since hasZelPbx is already known, startWithoutFlags changes nothing
  // and hasWebhook stays on as well.
  relay.answers('AccountFeatureFlags/a1', { id: 'a1', data: { hasZelPbx: 'yes' } });
  expect(store.getState().accountFeatureFlags).toMatchObject({ hasZelPbx: true, hasWebhook: true });
  expect(store.getState().account.channelSettings).toEqual({ c1: { selectedPhoneId: 'p1' } });
});

test('older favourites, phone numbers without "+" and missing flags are read as meant', () => {
  subscribeToFavorites(store.dispatch, 'anna');
  const favorite = (id: string, contactId: string) => ({
    id,
    data: { contactId, integrationName: 'HUBSPOT' },
  });
  relay.answers('users/anna/favorites', [favorite('f1', '123'), favorite('f2', 'HUBSPOT_123')]);
  // 123 gets the name of its integration in front; the id that has it already is left alone.
  expect(store.getState().favorites.favorites.map(({ contactId }) => contactId)).toEqual([
    'HUBSPOT_123',
    'HUBSPOT_123',
  ]);

  subscribeToPhones(store.dispatch, 'anna');
  const phone = (id: string, callerId?: string) => ({
    id,
    data: { id: 1, name: id, username: 'u', registrar: 'r', outboundProxy: 'o', state: 'REGISTER', callerId },
  });
  relay.answers('users/anna/phones', [phone('p1', '493012345678'), phone('p2', '12345'), phone('p3', '')]);
  // Only the twelve-digit number gains a plus. The short 12345 stays as it is, and an empty caller
  // id becomes undefined.
  expect(store.getState().phones.phones.map(({ id, callerId }) => [id, callerId])).toEqual([
    ['p1', '+493012345678'],
    ['p2', '12345'],
    ['p3', undefined],
  ]);

  subscribeToExperimentalFlags(store.dispatch, 'anna');
  relay.answers('ExperimentalFlags/anna', {
    id: 'anna',
    data: { hasWebhook: true, hasPopoutCallWindow: true },
  });
  // An answer without data, as for a document that doesn't exist.
  relay.answers('ExperimentalFlags/anna', { id: 'anna' });
  // hasPopoutCallWindow, on a moment ago, must be off again, while hasWebhook is on even without a
  // document.
  expect(Object.entries(store.getState().experimentalFlags).filter(([, isOn]) => isOn)).toEqual([
    ['hasWebhook', true],
  ]);
});
