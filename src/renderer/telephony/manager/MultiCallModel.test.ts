/*
 * Drives the call manager through a fake PBX and a real user store, on fake timers. A test lets
 * `Pbx` ring, answer or hang up, which goes through the callbacks that the manager handed to its
 * session manager, and then checks the managed calls, the refusals and the reported errors. The
 * setup loads devices and channels before it creates the manager, so calls aren't held back unless
 * a test empties a list. Where the manager waits, the test has to move the clock itself, or the
 * awaited promise never settles.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import type { ChannelDocument } from '@/renderer/data';
import {
  createUserStore,
  loadChannels,
  setPreferredInputDevice,
  setPreferredOutputDevice,
  updateAccountFeatureFlags,
  updateDevices,
  updateZelPbxAccountMigrationStatus,
} from '@/renderer/store';
import type { CallEvent, SessionManagerCallbacks } from '../contracts';
import { MockCallEngine } from '../mock/MockCallEngine';
import { MockCallModel } from '../mock/MockCallModel';
import { MockSessionManager } from '../mock/MockSessionManager';
import type { CallError } from '../vocabulary';
import { MultiCallModel } from './MultiCallModel';

/**
 * The id joins type and name, so the two sides of one headset differ: `input-Headset` and
 * `output-Headset`.
 */
const device = (type: AudioDevice['type'], name: string, isDefault = false): AudioDevice => ({
  id: `${type}-${name}`,
  groupId: name,
  name,
  type,
  default: isDefault,
});
const devices = [
  device('input', 'Desk', true),
  device('output', 'Desk', true),
  device('input', 'Headset'),
  device('output', 'Headset'),
];

const channel = (id: string, channelType: 'personal' | 'shared', phoneNumber: string) =>
  ({
    id,
    name: id,
    type: 'acd',
    channelType,
    phoneNumbers: [phoneNumber],
    followUpTime: 0,
  }) as unknown as ChannelDocument & { id: string };
const PERSONAL_NUMBER = '+4930200300';
const SHARED_NUMBER = '+4930200301';

/** The PBX and its connections, with a verb for everything that it can do. */
class Pbx {
  /**
   * Older connections stay in the list after an engine change, so that a test can still let them
   * speak.
   */
  connections: { manager: MockSessionManager; callbacks: SessionManagerCallbacks; isClosed: boolean }[] = [];
  engineKinds: string[] = [];
  /**
   * What was passed to `rejectCall`, in order. The session is `undefined` for a call that came
   * without an invitation.
   */
  refusals: [callId: string, session: unknown, code?: number][] = [];
  deviceChanges: string[] = [];
  dialFailure: unknown;

  createEngine = (kind: string) => {
    // Inside the methods of `Engine`, `this` is the engine, so the PBX needs a name of its own.
    const pbx = this;
    this.engineKinds.push(kind);
    class Engine extends MockCallEngine {
      override readonly kind = kind as 'mock-engine';
      override createSessionManager(callbacks: SessionManagerCallbacks) {
        const manager = new MockSessionManager(callbacks);
        const connection = { manager, callbacks, isClosed: false };
        pbx.connections.push(connection);
        // Replaces the methods on the manager object itself, so `connection.manager` and the
        // returned manager are the same recording object.
        return Object.assign(manager, {
          cleanup: async () => {
            connection.isClosed = true;
          },
          rejectCall: async (...refusal: [string, unknown, number?]) => void pbx.refusals.push(refusal),
        });
      }
      override createCallModel(options: Parameters<MockCallEngine['createCallModel']>[0]) {
        return Object.assign(new MockCallModel(options.callEvent, options.inboxEventIdentifier), {
          changeInputDevice: async (id: string) => void pbx.deviceChanges.push(id),
          changeOutputDevice: async (id: string) => void pbx.deviceChanges.push(id),
        });
      }
      override async dial(...args: Parameters<MockCallEngine['dial']>) {
        // Fails after the manager has stored the call, so the test can see whether the call is
        // taken away again.
        if (pbx.dialFailure) throw pbx.dialFailure;
        await super.dial(...args);
      }
    }
    return new Engine();
  };

  get connection() {
    return this.connections.at(-1)!;
  }

  /**
   * The promise lasts until the manager has decided about the call. A test that has to move the
   * clock or hang up meanwhile keeps it and awaits it later.
   */
  rings(callId: string, event: Partial<CallEvent> = {}, sipSession?: object): Promise<void> {
    return this.connection.callbacks.onCallReceived(createEvent(callId, event), sipSession as never);
  }

  /**
   * The default id counts as this device. Any other, such as `mobile`, means that the call was
   * answered elsewhere.
   */
  answers(callId: string, deviceId = 'mock-device-id') {
    this.connection.callbacks.onCallAccepted(createEvent(callId, { deviceId }));
  }

  hangsUp(callId: string) {
    this.connection.callbacks.onCallTerminated(createEvent(callId, { reason: 'HANGUP' }));
  }
}

const createEvent = (callId: string, event: Partial<CallEvent>): CallEvent => ({
  callId,
  sessionId: `session-${callId}`,
  remotePhoneNumber: '+4917139200001',
  onPhoneNumber: PERSONAL_NUMBER,
  direction: 'INCOMING',
  deviceId: '',
  phoneId: 'phone',
  ...event,
});

const user = { id: 'lena', masterSipId: '1000001', getPhoneNumberRegion: () => 'DE' };

let store: ReturnType<typeof createUserStore>;
let pbx: Pbx;
let manager: MultiCallModel;
let errors: CallError[];

const callIds = () => manager.getManagedCalls().map(({ callModel }) => callModel.id);
const callState = () => manager.getManagedCalls()[0]?.callModel.getState();

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  store = createUserStore('lena');
  store.dispatch(updateDevices(devices));
  store.dispatch(
    loadChannels({
      channels: [channel('own', 'personal', PERSONAL_NUMBER), channel('team', 'shared', SHARED_NUMBER)],
      hasContactCenterAnalytics: false,
    }),
  );
  pbx = new Pbx();
  errors = [];
  manager = new MultiCallModel({ getUser: () => user, store, createEngine: pbx.createEngine });
  manager.on('onCallError', (error) => errors.push(error));
  // `canDial` demands a connected session, so without this it would be false in every test.
  pbx.connection.callbacks.onConnectionStatus('CONNECTED');
});

afterEach(async () => {
  await manager.shutdown();
  vi.useRealTimers();
});

// The new engine needs the feature flag and no migration in progress: a status of `null` doesn't
// hold it back, while a completed migration without the flag changes nothing.
test.each([
  { hasZelPbx: true, status: null, kind: 'zel' },
  { hasZelPbx: true, status: 'COMPLETED', kind: 'zel' },
  { hasZelPbx: true, status: 'IN_PROGRESS', kind: 'classic' },
  { hasZelPbx: false, status: 'COMPLETED', kind: 'classic' },
])(
  'with the zel PBX $hasZelPbx and its migration $status the engine is $kind',
  ({ hasZelPbx, status, kind }) => {
    store.dispatch(updateAccountFeatureFlags({ hasZelPbx }));
    store.dispatch(
      updateZelPbxAccountMigrationStatus({
        parlonaAccountMigrationStatus: status,
        inboxMigrationStatus: null,
      }),
    );
    expect(manager.getEngine().kind).toBe(kind);
  },
);

describe('incoming calls', () => {
  test('a second caller is refused and the first call goes on', async () => {
    await pbx.rings('first');
    pbx.answers('first');
    // The first call is established and no longer rings, so the manager doesn't wait for a CANCEL
    // and the clock can stand still.
    await pbx.rings('second');
    expect(pbx.refusals).toEqual([['second', undefined, 603]]);
    expect(callIds()).toEqual(['first']);
    expect(callState()).toBe('Established');
  });

  test('after sleep, a caller who has given up takes no place from the one who still rings', async () => {
    await pbx.rings('gone');
    const second = pbx.rings('waiting');
    // The second caller is waiting in steps of 100 ms by now. The hang-up after 300 ms ends that
    // wait at its next check, long before the limit of 2000 ms.
    await vi.advanceTimersByTimeAsync(300);
    pbx.hangsUp('gone');
    await vi.advanceTimersByTimeAsync(2000);
    await second;
    expect(callIds()).toEqual(['waiting']);

    // Here nobody gives up: `waiting` still rings after all 20 steps, so the third caller is
    // refused.
    const third = pbx.rings('third');
    await vi.advanceTimersByTimeAsync(2000);
    await third;
    expect(pbx.refusals).toEqual([['third', undefined, 603]]);
  });

  test('only the second invitation of a call that arrives twice is refused', async () => {
    const again = {};
    // Both pass the first check for a known id, as neither call exists yet. The one that gets
    // through second finds the call of the other and is refused with its own session.
    await Promise.all([pbx.rings('call', {}, {}), pbx.rings('call', {}, again)]);
    expect(pbx.refusals).toEqual([['call', again, 480]]);
    // Without an invitation there is only the live call to refuse.
    await pbx.rings('call');
    expect(pbx.refusals).toHaveLength(1);
    expect(callState()).toBe('Ringing');
  });

  test.each([
    ['the far side', () => pbx.hangsUp('first')],
    ['the user', () => manager.getManagedCalls()[0]!.callModel.terminate()],
  ])('a call that %s has just ended holds up neither a caller nor the user', async (_who, hangUp) => {
    await pbx.rings('first');
    pbx.answers('first');
    await hangUp();
    // The ended call is still shown for its closing animation. No timer is advanced in this test,
    // so it can only go because the next call needs its place.
    expect(callIds()).toEqual(['first']);
    await pbx.rings('second');
    expect(pbx.refusals).toEqual([]);
    expect(callIds()).toEqual(['second']);
    pbx.answers('second');
    pbx.hangsUp('second');
    // The same must hold for the user's own call: `second` has ended but not left when dialling
    // starts.
    await manager.dial({ toNumber: '110' });
    expect(errors).toEqual([]);
    expect(callState()).toBe('Ringing');
  });

  test('a caller who gives up while the call before is put away never rings', async () => {
    await pbx.rings('first');
    pbx.hangsUp('first');
    // Not awaited, so the hang-up in the next line reaches a call that is held in `EarlyCalls` and
    // has no model yet.
    const ringing = pbx.rings('second');
    pbx.hangsUp('second');
    await ringing;
    expect(callIds()).toEqual([]);
  });

  test.each([
    { onPhoneNumber: PERSONAL_NUMBER, shownForMs: 2300 },
    { onPhoneNumber: SHARED_NUMBER, shownForMs: 0 },
  ])(
    'a call to $onPhoneNumber that was taken elsewhere stays for $shownForMs ms',
    async ({ onPhoneNumber, shownForMs }) => {
      await pbx.rings('call', { onPhoneNumber });
      pbx.answers('call', 'mobile');
      // For the personal number this stops at 2299 ms, one before the limit, and the call must
      // still be there. For the shared one it advances by 0, which only lets pending promises run,
      // and the call must be gone.
      await vi.advanceTimersByTimeAsync(shownForMs && shownForMs - 1);
      expect(callIds()).toHaveLength(shownForMs ? 1 : 0);
      await vi.advanceTimersByTimeAsync(1);
      expect(callIds()).toHaveLength(0);
    },
  );

  test('a call during a slow start rings once the audio devices are listed', async () => {
    store.dispatch(updateDevices([]));
    // The call comes at 15 s and the devices at 20 s. Both limits are kept: the call is held for 5
    // of its 10 seconds, and an empty device list counts as not yet loaded until 30 s.
    await vi.advanceTimersByTimeAsync(15_000);
    const ringing = pbx.rings('call');
    await vi.advanceTimersByTimeAsync(5000);
    store.dispatch(updateDevices(devices));
    await ringing;
    expect(callState()).toBe('Ringing');
  });

  test('without a microphone the caller is left to other devices', async () => {
    // The list isn't empty, so nothing is held back: the call fails at once when its model is to
    // be created, before anything is stored.
    store.dispatch(updateDevices(devices.filter(({ type }) => type === 'output')));
    await pbx.rings('call');
    expect(errors.map(({ error }) => error)).toEqual(['INPUT_DEVICE_NOT_FOUND']);
    expect(pbx.refusals).toEqual([['call', undefined, 480]]);
    expect(callIds()).toEqual([]);
  });
});

describe('outgoing calls', () => {
  test('two clicks make one call, to the digits alone', async () => {
    // Both clicks pass their waits before either has stored a call. The first then checks and
    // stores without a pause, so the second finds it.
    await Promise.all([
      manager.dial({ toNumber: '+49 (171) 392-00001' }),
      manager.dial({ toNumber: '+49 (171) 392-00001' }),
    ]);
    expect(errors.map(({ error }) => error)).toEqual(['DIAL_ERROR_ALREADY_IN_CALL']);
    expect(
      manager.getManagedCalls().map(({ callModel }) => callModel.getInitialParticipant().phoneNumber),
    ).toEqual(['+4917139200001']);
    // A different number is refused too, because the running call takes the only place.
    expect(manager.canDial('+4917139200002')).toBe(false);
  });

  test('whoever has hung up can call again while the card still shows the end', async () => {
    await manager.dial({ toNumber: '+4917139200001' });
    expect(manager.canDial('+4917139200001')).toBe(false);
    pbx.hangsUp(callIds()[0]!);
    // Moves no time, but lets the handling of the hang-up finish. The cleanup timer of 2300 ms is
    // still pending.
    await vi.advanceTimersByTimeAsync(0);
    expect(callIds()).toHaveLength(1);
    expect(manager.canDial('+4917139200001')).toBe(true);
    await manager.dial({ toNumber: '+4917139200001' });
    expect(errors).toEqual([]);
    expect(callState()).toBe('Ringing');
  });

  // `Lena` fails before an input device is chosen, so the error names none. For `110` the device
  // is known when dialling fails, and its name goes into the message.
  test.each([
    { toNumber: 'Lena', failure: undefined, error: 'INVALID_PHONE_NUMBER', replacements: [] },
    {
      toNumber: '110',
      failure: new DOMException('Could not start audio source', 'NotReadableError'),
      error: 'MICROPHONE_ERROR',
      replacements: ['Desk'],
    },
  ])(
    'dialling $toNumber can fail with $error and leaves no call',
    async ({ toNumber, failure, error, replacements }) => {
      pbx.dialFailure = failure;
      await manager.dial({ toNumber });
      expect(errors).toMatchObject([{ error, translationReplacements: replacements }]);
      expect(callIds()).toEqual([]);
    },
  );
});

test('the engine changes once the last call is gone, and the old one has no say any more', async () => {
  const [old] = pbx.connections;
  const statuses: string[] = [];
  await manager.dial({ toNumber: '110' });
  manager.on('sessionConnectionChanged', (status) => statuses.push(status));
  store.dispatch(updateAccountFeatureFlags({ hasZelPbx: true }));
  // The flag alone changes nothing while the call is managed. The closing animation counts as
  // well, so the switch comes only after the 2300 ms below.
  expect(pbx.engineKinds).toEqual(['classic']);
  pbx.hangsUp(callIds()[0]!);
  await vi.advanceTimersByTimeAsync(2300);
  expect(pbx.engineKinds).toEqual(['classic', 'zel']);
  expect(old!.isClosed).toBe(true);
  pbx.connection.callbacks.onConnectionStatus('CONNECTED');
  // Reported by the replaced connection: it must not appear among the statuses.
  old!.callbacks.onConnectionStatus('DISCONNECTED');
  expect(statuses).toEqual(['CONNECTING', 'CONNECTED']);
});

test('a running call follows the chosen devices', async () => {
  await manager.dial({ toNumber: '110' });
  // Each choice changes one side only, so the call gets two changes and not four.
  store.dispatch(setPreferredInputDevice(devices[2]!));
  store.dispatch(setPreferredOutputDevice(devices[3]!));
  expect(pbx.deviceChanges).toEqual(['input-Headset', 'output-Headset']);
});

test('a hundred calls leave nothing behind that listens or waits', async () => {
  let listeners = 0;
  // The manager subscribed during the setup, before this wrapper, so its lasting subscription
  // isn't counted. Only those made for single calls are, and they must all be given back.
  const { subscribe } = store;
  store.subscribe = (listener) => {
    const unsubscribe = subscribe(listener);
    listeners++;
    return () => {
      listeners--;
      unsubscribe();
    };
  };
  // Each round makes one incoming and one outgoing call and lets both closing animations run out,
  // which gives the hundred calls after 50 rounds.
  for (let index = 0; index < 50; index++) {
    await pbx.rings(`call-${index}`);
    pbx.answers(`call-${index}`);
    pbx.hangsUp(`call-${index}`);
    await vi.advanceTimersByTimeAsync(2300);
    await manager.dial({ toNumber: '110' });
    pbx.hangsUp(callIds()[0]!);
    await vi.advanceTimersByTimeAsync(2300);
  }
  expect(callIds()).toEqual([]);
  expect(listeners).toBe(0);
  expect(vi.getTimerCount()).toBe(0);
});
