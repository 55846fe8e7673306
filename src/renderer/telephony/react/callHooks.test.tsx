import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { expectStrayKeys } from '@/renderer/core/guardStrayPresses';
import { PlatformBridge } from '@/renderer/core/platform';
import { type ChannelDocument, configureDorixClient } from '@/renderer/data';
import {
  type CurrentUser,
  CurrentUserContext,
  callLogSessionManager,
  createUserStore,
  editNote,
  hideSlideover,
  loadChannels,
  loadGrantedFeatures,
  loadPhones,
  type Phone,
  type SlideOverRequest,
  setCallDetailSlideOverBehavior,
  setCallWindowBehaviorIncoming,
  setChannelSettingsPhoneId,
  setCurrentSlideover,
  updateAccountFeatureFlags,
} from '@/renderer/store';
import { SnackbarProvider } from '@/renderer/ui';
import { CallError, CallErrorCode, type CallModelState } from '../vocabulary';
import { callLoggingRequest } from './callLoggingRequest';
import { MultiCallContext } from './MultiCallContext';
import { type CallView, defaultMultiCallSnapshot } from './MultiCallSnapshot';
import { useCallLoggingOnCallEnd } from './useCallLoggingOnCallEnd';
import { useCallWindowBehavior } from './useCallWindowBehavior';
import { useDialOrTransfer } from './useDialOrTransfer';
import { useIncomingCallNotification } from './useIncomingCallNotification';

const user = {
  id: 'lena',
  webUserId: 'w101',
  integrationConfiguration: {},
  getPhoneNumberRegion: () => 'DE',
} as CurrentUser;

const channel = (id: string, channelType: string, senderNumbers: Record<string, string> = {}) =>
  ({
    id,
    name: id,
    type: 'acd',
    channelType,
    senderNumbers,
    phoneNumbers: [],
    followUpTime: 0,
  }) as unknown as ChannelDocument & { id: string };

let store: ReturnType<typeof createUserStore>;
let activeCall: CallView | null;
const dial = vi.fn(async () => {});

const ringingCall = {
  id: 'call',
  direction: 'INCOMING',
  state: 'Ringing',
  channelId: 'team',
  initialParticipant: { phoneNumber: '', contact: null },
} as unknown as CallView;

function App({ children }: { children: ReactNode }) {
  return (
    <Provider store={store}>
      <QueryClientProvider client={new QueryClient()}>
        <CurrentUserContext value={user}>
          <MultiCallContext value={{ ...defaultMultiCallSnapshot, activeCall, _dial: dial }}>
            {children}
          </MultiCallContext>
        </CurrentUserContext>
      </QueryClientProvider>
    </Provider>
  );
}

const AppWithSnackbars = ({ children }: { children: ReactNode }) => (
  <SnackbarProvider>
    <App>{children}</App>
  </SnackbarProvider>
);

const loadAccountChannels = (...channels: (ChannelDocument & { id: string })[]) =>
  store.dispatch(loadChannels({ channels, hasContactCenterAnalytics: false }));

beforeEach(() => {
  localStorage.clear();
  store = createUserStore('lena');
  activeCall = null;
  dial.mockClear();
});

describe('the end of a call', () => {
  const contact = { id: 'HUBSPOT_7', source: 'HUBSPOT', name: 'Voss', relatesTo: [] };
  let pushes: unknown[];

  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    pushes = [];
    const { supportedIntegrations } = store.getState().integrations;
    store.dispatch(loadGrantedFeatures({ grants: { CALL_EVENT: ['HUBSPOT'] }, supportedIntegrations }));
    configureDorixClient({ baseUrl: 'https://platform.test', headers: async () => ({}) });
    vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
      if (JSON.parse(body).readyToSend) pushes.push(body);
      return new Response('');
    });
  });
  afterEach(() => {
    callLogSessionManager.clearCallLogSession('session');
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  const view = (state: CallModelState, change: Partial<CallView> = {}): CallView =>
    ({
      state,
      direction: 'INCOMING',
      establishedAt: 1,
      inboxEventIdentifier: { accountId: '', channelId: 'team', docId: 'session' },
      initialParticipant: { phoneNumber: '110', contact },
      participants: [],
      ...change,
    }) as CallView;

  /** What the screens are shown, and when the call manager says that the call has ended. */
  const runCall = async (steps: (CallView | { ended: CallView } | null)[], between = () => {}) => {
    const { rerender } = renderHook(useCallLoggingOnCallEnd, { wrapper: App });
    for (const next of steps) {
      if (next && 'ended' in next) {
        act(() => void defaultMultiCallSnapshot.eventEmitter.emit('onCallEnded', next.ended));
      } else {
        activeCall = next;
        rerender();
      }
      between();
      await vi.advanceTimersByTimeAsync(10_000);
    }
  };
  const getSlideover = () => store.getState().slideover.currentSlideover;

  test.each([
    { name: 'is published at once', type: 'shared', behavior: 'suppress-opening-after-call', published: 1 },
    { name: 'opens the review when set so', type: 'shared', behavior: 'open-after-call', published: 0 },
    {
      name: 'in a contact center is reviewed',
      type: 'contact_center',
      behavior: 'suppress-opening-after-call',
      published: 0,
    },
  ] as const)('an answered call $name, once', async ({ type, behavior, published }) => {
    loadAccountChannels(channel('team', type));
    store.dispatch(setCallDetailSlideOverBehavior(behavior));
    const ended = view('Terminated', { terminatedAt: 5 });
    const hungUp = view('Terminating');
    await runCall([view('Established'), { ended: hungUp }, hungUp, ended, null]);
    expect(pushes).toHaveLength(published);
    // The review shows how the call ended.
    expect(getSlideover()).toEqual(
      published ? null : expect.objectContaining({ params: expect.objectContaining({ call: ended }) }),
    );
  });

  test('a call in review leaves its engine and audio to be freed', async () => {
    loadAccountChannels(channel('team', 'contact_center'));
    const engine = { accept: vi.fn(), terminate: vi.fn(), reject: vi.fn() };
    const ended = view('Terminated', engine);
    await runCall([view('Established', engine), { ended }, ended, null]);
    const review = getSlideover() as Extract<SlideOverRequest, { type: 'callLogging' }>;
    const session = callLogSessionManager.getSession('session');
    expect([review.params.call, session?.call]).toEqual([view('Terminated'), view('Terminated')]);
  });

  test('a review that was closed stays closed', async () => {
    loadAccountChannels(channel('team', 'contact_center'));
    const hungUp = view('Terminating');
    await runCall([view('Established'), hungUp, { ended: hungUp }, view('Terminated')], () =>
      store.dispatch(hideSlideover()),
    );
    expect(getSlideover()).toBeNull();
    expect(pushes).toHaveLength(1);
  });

  test('a call that was over before a screen could show it is published', async () => {
    await runCall([null, { ended: view('Terminated') }]);
    expect(pushes).toHaveLength(1);
  });

  test('a call that another device has answered a moment earlier is logged there', async () => {
    const ended = view('AcceptedElsewhere', { establishedAt: null });
    store.dispatch(setCurrentSlideover(callLoggingRequest(view('Established'), 'w101')));
    await runCall([view('Established'), { ended }, ended, null]);
    expect([pushes, getSlideover()]).toEqual([[], null]);
  });

  test('a missed call is not logged', async () => {
    const missed = { establishedAt: null };
    const ended = view('Terminated', missed);
    await runCall([view('Ringing', missed), ended, { ended }, null]);
    expect(pushes).toEqual([]);
    expect(getSlideover()).toBeNull();
  });
});

function useWindow() {
  useCallWindowBehavior();
  return useLocation().pathname;
}

const contactForm: SlideOverRequest = { type: 'contactCreate', params: {} };
const eventDetail: SlideOverRequest = {
  type: 'inboxEventDetail',
  params: {
    inboxEventIdentifier: { accountId: 'account', channelId: 'team', docId: 'older' },
    owner: 'w101',
  },
};

test.each([
  ['opens its thread and its log', 'shared', 'Established', undefined, 'callLogging'],
  ['opens its thread and leaves a contact form open', 'shared', 'Established', contactForm, 'contactCreate'],
  ['opens its thread beside an unsaved note', 'shared', 'Established', eventDetail, 'inboxEventDetail'],
  ['on another device opens no log here', 'personal', 'AcceptedElsewhere', undefined, undefined],
  ['by a colleague leaves the page as it is', 'shared', 'AcceptedElsewhere', undefined, undefined],
] as const)('a call that is taken %s', (_, kind, state, open, shown) => {
  loadAccountChannels(channel('team', kind));
  store.dispatch(
    setCallWindowBehaviorIncoming({ openContactHistory: true, openCallLogging: true, focusWindow: false }),
  );
  if (open) store.dispatch(setCurrentSlideover(open));
  if (open === eventDetail) store.dispatch(editNote({ note: '<p>Call back</p>' }));
  const wrapper = ({ children }: { children: ReactNode }) => (
    <MemoryRouter>
      <App>{children}</App>
    </MemoryRouter>
  );
  const { result } = renderHook(useWindow, { wrapper });
  const call = {
    state,
    direction: 'INCOMING',
    inboxEventIdentifier: { accountId: 'account', channelId: 'team', docId: 'session' },
    initialParticipant: { phoneNumber: '+4940555123', contact: null },
  } as unknown as CallView;
  act(() => void defaultMultiCallSnapshot.eventEmitter.emit('onCallAccepted', call));
  const isColleagues = kind === 'shared' && state === 'AcceptedElsewhere';
  expect(result.current).toMatch(isColleagues ? /^\/$/ : /^\/main\/channels\/team\//);
  expect(store.getState().slideover.currentSlideover?.type).toBe(shown);
  expect(store.getState().dialog.confirmDialog).toBeFalsy();
});

test('a call without a number is notified too, and says so when it can’t be accepted from there', async () => {
  loadAccountChannels(channel('team', 'shared'));
  const accept = () => Promise.reject(new CallError(CallErrorCode.ACCEPT_FAILED, 'Refused'));
  activeCall = { ...ringingCall, accept };
  const onCallAccepted = vi.spyOn(PlatformBridge.notification, 'onCallAccepted');
  const incomingCall = vi.spyOn(PlatformBridge.notification, 'incomingCall');
  const clearIncomingCall = vi.spyOn(PlatformBridge.notification, 'clearIncomingCall');
  const { rerender } = renderHook(useIncomingCallNotification, { wrapper: AppWithSnackbars });
  // The name comes late, while the pointer may be on its way to the notification.
  activeCall = { ...activeCall, initialParticipant: { phoneNumber: '+49401', contact: null } } as CallView;
  rerender();
  expect(incomingCall.mock.calls.map(([{ message }]) => message)).toEqual(['', '+49401']);
  expect(clearIncomingCall).not.toHaveBeenCalled();
  act(() => onCallAccepted.mock.lastCall![0]('call'));
  expect((await screen.findByRole('alert')).textContent).toContain('The call could not be accepted.');
});

test('the key that was meant to hang up a call that has just ended doesn’t decline the next one', () => {
  loadAccountChannels(channel('team', 'shared'));
  const reject = vi.fn(async () => {});
  activeCall = { ...ringingCall, reject };
  const onCallRejected = vi.spyOn(PlatformBridge.notification, 'onCallRejected');
  expectStrayKeys();
  renderHook(useIncomingCallNotification, { wrapper: AppWithSnackbars });
  const pressKey = onCallRejected.mock.lastCall![0];
  pressKey('call');
  expect(reject).not.toHaveBeenCalled();
  const later = performance.now() + 800;
  vi.spyOn(performance, 'now').mockReturnValue(later);
  pressKey('call');
  expect(reject).toHaveBeenCalledOnce();
});

describe('a dial button', () => {
  const own = channel('own', 'personal', { w101: '4930200300' });
  const team = channel('team', 'shared', { w101: '4930200301' });
  const silent = channel('silent', 'shared');
  const colleague = { id: 'PARLONA_w102', isTeam: true } as ContactRecord;

  test.each([
    { name: 'calls from its channel', channels: [own, team], contact: null, from: ['team', '+4930200301'] },
    {
      name: 'calls a colleague from the personal channel',
      channels: [own, team],
      contact: colleague,
      from: ['own', '+4930200300'],
    },
    { name: 'without a sender lets the user choose', channels: [own, silent], contact: null, from: null },
    {
      name: 'of the only channel calls from there',
      channels: [own],
      contact: null,
      from: ['own', '+4930200300'],
    },
  ])('$name on the zel PBX', async ({ channels, contact, from }) => {
    store.dispatch(updateAccountFeatureFlags({ hasZelPbx: true }));
    loadAccountChannels(...channels);
    const { result } = renderHook(() => useDialOrTransfer(channels.at(-1)!.id), { wrapper: App });
    await result.current.dial('dial', '+4917139200001', contact, 'inbox');
    if (from) {
      const [channelId, preferredPhoneId] = from;
      expect(dial).toHaveBeenCalledWith(expect.objectContaining({ channelId, preferredPhoneId }));
    } else {
      expect(dial).not.toHaveBeenCalled();
      expect(store.getState().dialog.currentDialog).toMatchObject({
        type: 'omnibar',
        params: { targetPhoneNumber: '+4917139200001', channelId: 'silent' },
      });
    }
  });

  test('calls from the phone that is chosen for the channel on the classic PBX', async () => {
    loadAccountChannels(team);
    store.dispatch(loadPhones([{ id: '7', callerId: '+4930200307' } as Phone]));
    store.dispatch(setChannelSettingsPhoneId({ channelId: 'team', phoneId: '7' }));
    const { result } = renderHook(() => useDialOrTransfer('team'), { wrapper: App });
    await result.current.dial('dial', '110');
    expect(dial).toHaveBeenCalledWith(expect.objectContaining({ channelId: 'team', preferredPhoneId: '7' }));
  });
});
