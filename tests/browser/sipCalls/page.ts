/*
 * Runs in the browser and puts the app's call manager, without screens, within reach of the tests.
 * `window.softphone` is there from loading and covers signing in; its `start` creates
 * `window.phone`, whose methods read or drive the latest call. `Audio` and `getUserMedia` are
 * replaced while the page loads, before a phone can be created, so that the voice being played and
 * the opened microphones can be found later.
 */
import { completeSignIn, signInToCloud, startSignIn } from '@/renderer/core/auth';
import { addLogSink } from '@/renderer/core/logging/createLogger';
import type { ChannelDocument } from '@/renderer/data';
import {
  type AppExtension,
  createUserStore,
  loadChannels,
  loadPhones,
  type Phone,
  setExtension,
  setPreferredInputDevice,
  updateAccountFeatureFlags,
  updateDevices,
  updateFeatureFlags,
} from '@/renderer/store';
import { listAudioDevices } from '@/renderer/telephony/audio/devices';
import type { CallModel } from '@/renderer/telephony/contracts';
import { createCallManager } from '@/renderer/telephony/manager/createCallManager';
import { measureSound } from './measureSound';

export interface PhoneSetup {
  /** Decides which engine the calls run on. */
  hasZelPbx: boolean;
  extension: AppExtension;
  /** Of the classic PBX; calls are placed with the first. */
  phones: Phone[];
  accountId: string;
  userId: string;
  channels: (ChannelDocument & { id: string })[];
}

/** The engine as the app runs it, without the app's screens. */
async function createPhone(setup: PhoneSetup) {
  const { hasZelPbx, extension, phones, accountId, userId, channels } = setup;
  // The store is filled before the manager is created, so the manager starts with the flags,
  // channels, devices, extension and phones in place.
  const store = createUserStore(userId);
  store.dispatch(updateAccountFeatureFlags({ hasZelPbx }));
  store.dispatch(updateFeatureFlags({ isTestAccount: true }));
  store.dispatch(loadChannels({ channels, hasContactCenterAnalytics: false }));
  store.dispatch(updateDevices(await listAudioDevices()));
  store.dispatch(setExtension(extension));
  store.dispatch(loadPhones(phones));
  const user = { id: userId, masterSipId: accountId, getPhoneNumberRegion: () => 'DE' };
  const manager = createCallManager({ store, getUser: () => user });

  const errors: string[] = [];
  const statuses: string[] = [];
  /** Every state of the latest call, in order. */
  let states: string[] = [];
  // Stays set after the call has ended, so its info and states can still be read then.
  let latest: CallModel | undefined;
  let isDialling = false;
  manager.on('onCallError', ({ error }) => errors.push(error));
  manager.on('sessionConnectionChanged', (status) => statuses.push(status));
  manager.on('callsChanged', () => {
    const call = manager.getManagedCalls()[0]?.callModel;
    // The list also changes without a new first call. Returning here keeps the recorded states and
    // avoids a second listener on the same call.
    if (!call || call === latest) return;
    latest = call;
    states = [call.getState()];
    call.on('onStateChange', () => {
      // Repeated reports of one state count once: A, A, B is recorded as A, B.
      if (call.getState() !== states.at(-1)) states.push(call.getState());
    });
  });
  const getCall = () => {
    if (!latest) throw new Error('There was no call');
    return latest;
  };

  return {
    errors,
    statuses,
    getStates: () => states,
    getStatus: () => manager.getSessionConnectionStatus(),
    getInfo: () => (latest ? { ...latest.getCallInfo(), dtmf: latest.getActionsInfo().dtmf } : undefined),
    getActions: () => {
      const { isMuted, recordingState } = getCall().getActionsInfo();
      return { isMuted, recordingState };
    },
    canTransfer: () => manager.canTransfer(),
    isDialling: () => isDialling,
    /** A call that was hung up early can leave the screen before the request that placed it is answered. */
    isIdle: () => !isDialling && manager.getManagedCalls().length === 0,
    dial: async (toNumber: string, preferredPhoneId = phones[0]?.id) => {
      // Set before the first `await`, so `isIdle` is false as soon as `dial` has been called.
      isDialling = true;
      await manager.dial({ toNumber, preferredPhoneId });
      isDialling = false;
    },
    /** Runs an operation of the call and tells the code of its failure. */
    press: async (operation: keyof CallModel, ...args: unknown[]) => {
      // Stands outside the `try`: with no call yet, `press` rejects instead of returning a code.
      const run = getCall()[operation] as (...args: unknown[]) => unknown;
      try {
        // `apply` gives the looked-up method its call back as `this`, and `await` brings rejected
        // promises into the `catch` as well.
        await run.apply(getCall(), args);
        return undefined;
      } catch (error) {
        // A failure carrying `{ error: 'x' }` gives 'x'; one without that field gives its text.
        return (error as { error?: string }).error ?? String(error);
      }
    },
    listen: () => measureSound(findVoice()),
    // Stopped tracks stay in the list, so only those still live are counted.
    countOpenMicrophones: () => microphones.filter(({ readyState }) => readyState === 'live').length,
    /** The next attempt to open it fails, as when another program holds it. */
    refuseMicrophone: () => {
      isMicrophoneBusy = true;
    },
    isMicrophoneRefusalPending: () => isMicrophoneBusy,
    chooseMicrophone: (name: string) => {
      const device = store.getState().settings.devices.find((known) => known.name === name);
      if (device) store.dispatch(setPreferredInputDevice(device));
    },
    changeExtension: (changed: AppExtension) => store.dispatch(setExtension(changed)),
    close: () => manager.shutdown(),
  };
}

/**
 * Weak references, so that this list doesn't keep players alive which the app has let go.
 */
const players: WeakRef<HTMLAudioElement>[] = [];
/**
 * Gives the first player that has a stream and isn't paused, or null, which `measureSound` reports
 * as level 0.
 */
const findVoice = () =>
  players.map((player) => player.deref()).find((player) => player?.srcObject && !player.paused) ?? null;
// `extends Audio` is evaluated before the assignment, so the base is the browser's own class.
window.Audio = class extends Audio {
  constructor() {
    super();
    players.push(new WeakRef(this));
  }
};

const microphones: MediaStreamTrack[] = [];
let isMicrophoneBusy = false;
/**
 * Kept before the replacement below, and bound because the browser's method needs `mediaDevices`
 * as its `this`.
 */
const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
navigator.mediaDevices.getUserMedia = async (constraints) => {
  if (isMicrophoneBusy) {
    // Cleared before throwing, so one refusal fails one attempt and the next opens the microphone
    // again.
    isMicrophoneBusy = false;
    throw new DOMException('Could not start audio source', 'NotReadableError');
  }
  const stream = await openMicrophone(constraints);
  microphones.push(...stream.getTracks());
  return stream;
};

const log: string[] = [];
addLogSink(({ level, msg, error }) => log.push(`${level} ${msg} ${error?.message ?? ''}`));

const page = {
  log,
  signIn: startSignIn,
  isSignedIn: false,
  start: async (setup: PhoneSetup) => {
    // `window.phone` is set only once the phone is complete, so await `start` before using it.
    window.phone = await createPhone(setup);
  },
};

declare global {
  interface Window {
    softphone: typeof page;
    phone: Awaited<ReturnType<typeof createPhone>>;
  }
}

// Set before the awaits below, so the page can be found while signing in is still being completed.
window.softphone = page;
const answer = new URLSearchParams(location.search);
if (answer.has('code')) {
  await completeSignIn(answer);
  await signInToCloud();
  // Comes last: whoever waits for this flag can rely on both steps above having finished.
  page.isSignedIn = true;
}
