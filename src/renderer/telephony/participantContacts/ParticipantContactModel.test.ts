/*
 * Tests the contact look-up of a call from the store down to the HTTP request, with only fetch and
 * the clock replaced. Each request waits in a list until the test answers it, which lets a test
 * choose the order of the answers. The fake clock makes the deadline exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { type ConnectedIntegration, configureDorixClient, Timestamp } from '@/renderer/data';
import { createUserStore, loadConnectedIntegrations } from '@/renderer/store';
import type { CallParticipant } from '../vocabulary';
import { ParticipantContactModel } from './ParticipantContactModel';

const CALLER = '+4917139200001';

/** The CRMs behind the integration platform: they answer one look-up after the other, when the test says so. */
class Crm {
  /**
   * The index is the order in which the requests were made, starting at 0.
   */
  lookups: { number: string | null; answer: (names: string[]) => void }[] = [];

  fetch = (url: string | URL | Request) =>
    new Promise<Response>((resolve) => {
      const number = new URL(String(url)).searchParams.get('phoneNumber');
      const answer = (names: string[]) => {
        const list = names.map((name) => ({ id: name, source: 'CRM', name, phoneNumbers: [] }));
        resolve(Response.json({ list }));
      };
      this.lookups.push({ number, answer });
    });

  async answers(lookup: number, ...names: string[]) {
    this.lookups[lookup]!.answer(names);
    // Moving the clock by zero lets waiting promises run on, so the model has taken in the answer
    // before the test continues.
    await vi.advanceTimersByTimeAsync(0);
  }
}

/**
 * Each number stands for one connected integration and its last contact change in milliseconds, so
 * a different list looks like a change in the CRMs.
 */
const connected = (...changedAt: number[]) =>
  loadConnectedIntegrations(
    changedAt.map((ms, index) => ({
      id: `crm-${index}`,
      lastContactChangeAt: Timestamp.fromMillis(ms),
    })) as ConnectedIntegration[],
  );

let crm: Crm;
let store: ReturnType<typeof createUserStore>;
let model: ParticipantContactModel;

const createModel = (preferredContact?: ContactRecord) =>
  new ParticipantContactModel(store, {
    sessionId: 'session',
    callId: 'call',
    remotePhoneNumber: CALLER,
    region: 'DE',
    preferredContact,
  });
const getName = async () => (await model.getContact())?.name;

beforeEach(() => {
  // Comes before any look-up, so that the deadline timer is a fake one.
  vi.useFakeTimers();
  crm = new Crm();
  vi.stubGlobal('fetch', crm.fetch);
  configureDorixClient({ baseUrl: 'http://crm.test', headers: async () => ({}) });
  store = createUserStore('lena');
  model = createModel();
});

afterEach(() => {
  // Ends the store subscription before fetch and the timers are put back.
  model.destroyAndCleanup();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a call screen waits no longer than 800 ms for a name, and gets a later one all the same', async () => {
  const onContactChanged = vi.fn();
  model.on('onContactChanged', onContactChanged);
  // Two callers at once must share one look-up, as the single number in the list shows below.
  const waiting = [getName(), getName()];
  await vi.advanceTimersByTimeAsync(800);
  expect(await Promise.all(waiting)).toEqual([undefined, undefined]);
  expect(crm.lookups.map(({ number }) => number)).toEqual([CALLER]);
  // The answer arrives after the deadline; of its two contacts the first is taken.
  await crm.answers(0, 'Emily', 'Noah');
  expect(onContactChanged).toHaveBeenCalledOnce();
  expect(await getName()).toBe('Emily');
});

test('when the CRMs change, only the newest look-up counts, also when it finds nobody', async () => {
  const first = getName();
  await vi.advanceTimersByTimeAsync(0);
  await crm.answers(0, 'Emily');
  expect(await first).toBe('Emily');
  store.dispatch(connected(1));
  // The two changes start look-ups 1 and 2, as number 0 was the first getName.
  store.dispatch(connected(1, 2));
  await vi.advanceTimersByTimeAsync(0);
  // The newest look-up is answered first and finds nobody; Noah then arrives from the older one
  // and must not be taken.
  await crm.answers(2);
  await crm.answers(1, 'Noah');
  expect(await getName()).toBeUndefined();
});

test('a contact that the dialler knew and an anonymous caller are never looked up', async () => {
  // The model from beforeEach has no preferred contact, so it is replaced.
  model.destroyAndCleanup();
  model = createModel({ id: 'CRM_Lina', name: 'Lina', source: 'CRM' } as ContactRecord);
  expect(await getName()).toBe('Lina');
  for (const phoneNumber of ['anonymous', 'Suppressed', '']) {
    const participant = { phoneNumber, role: 'TARGET' } as CallParticipant;
    expect(await model.getContactForParticipant(participant)).toBeNull();
  }
  // An empty list proves that no request was sent, neither for Lina nor for the three hidden
  // numbers.
  expect(crm.lookups).toEqual([]);
});
