/*
 * Runs `useStartDialog` against a real user store, with fake timers and a stubbed `fetch` that
 * stays pending until the test calls `answer`. Each test can therefore choose the order in which
 * the start delay, the news, the end of a call and the list of CRMs arrive. `start` mounts the
 * hook once and returns handles to change its surroundings, and the result is read from the store
 * as the type of the current dialog. Marks in `localStorage` must be written before `start`,
 * because the hook reads them while it renders.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { markFeatureAnnouncementSeen } from '@/renderer/core/announcements';
import { PlatformBridge } from '@/renderer/core/platform';
import type { ConnectedIntegration } from '@/renderer/data';
import {
  type CurrentUser,
  CurrentUserContext,
  createUserStore,
  hideDialogComplete,
  loadConnectedIntegrations,
  loadGrantedFeatures,
  updateZelPbxAccountMigrationStatus,
} from '@/renderer/store';
import { MultiCallContext } from '@/renderer/telephony/react';
import { defaultMultiCallSnapshot } from '@/renderer/telephony/react/MultiCallSnapshot';
import { useStartDialog } from './useStartDialog';

const user = { getLocale: () => 'en-GB', integrationConfiguration: {} } as CurrentUser;
const mainContent = { nodeType: 'document', data: {}, content: [] };
const ENTRIES = [
  { key: 'notes', mainContent },
  { key: 'transfer', mainContent },
  // The editors forgot the key: it could never be marked as seen.
  { mainContent },
];

/**
 * Resolves the promise that the current test's `fetch` waits for. The promise is new for each
 * test, and its executor runs at once, so `answer` is set before the test body starts.
 */
let answer: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.stubGlobal('fetch', async () => {
    await isAnswered;
    return Response.json({ items: ENTRIES.map((fields) => ({ fields })) });
  });
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});
/**
 * The async variant also lets promises settle between timers, which the stubbed `fetch` needs, and
 * `act` flushes the state updates that follow.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

const Start = () => {
  useStartDialog();
  return null;
};

/**
 * An empty object is enough for a call, since the hook only compares `activeCall` with null.
 */
const CALL = { ...defaultMultiCallSnapshot, activeCall: {} } as typeof defaultMultiCallSnapshot;

function start({ hasMoved = false, isInCall = false, pathWithDialog = '/main' } = {}) {
  const store = createUserStore('start');
  const crm = { name: 'CLOSE' } as ConnectedIntegration;
  store.dispatch(loadGrantedFeatures({ grants: { CALL_EVENT: [crm.name] }, supportedIntegrations: [crm] }));
  if (hasMoved) {
    store.dispatch(
      updateZelPbxAccountMigrationStatus({
        parlonaAccountMigrationStatus: 'COMPLETED',
        inboxMigrationStatus: null,
      }),
    );
  }
  const queryClient = new QueryClient();
  // Every draw uses the same store, client and tree, so a rerender changes the call alone and the
  // hook keeps its state, including the request it has already handled.
  const draw = (call: typeof CALL) => (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <CurrentUserContext value={user}>
          <MemoryRouter initialEntries={[{ pathname: '/main', state: { pathWithDialog } }]}>
            <MultiCallContext value={call}>
              <Start />
            </MultiCallContext>
          </MemoryRouter>
        </CurrentUserContext>
      </QueryClientProvider>
    </Provider>
  );
  const { rerender } = render(draw(isInCall ? CALL : defaultMultiCallSnapshot));
  return {
    store,
    loadCrms: (isConnected: boolean) =>
      act(() => void store.dispatch(loadConnectedIntegrations(isConnected ? [crm] : []))),
    endCall: () => rerender(draw(defaultMultiCallSnapshot)),
    opened: () => store.getState().dialog.currentDialog?.type,
  };
}

/**
 * A mark is `FA_` plus the key of the entry. With both set nothing may open, which also proves
 * that the entry without a key does not count as new.
 */
const ALL_NEWS = { FA_notes: '1', FA_transfer: '1' };

test.each<[string, string | undefined, Record<string, string>, Parameters<typeof start>[0]?]>([
  ['news that nobody has seen', 'intro', {}],
  ['one of them still new', 'intro', { FA_notes: '1' }],
  ['an old mark without a time', 'intro', { ...ALL_NEWS, FA_notes: 'true' }],
  ['everything seen', undefined, ALL_NEWS],
  ['an account that has moved', 'zelpbx-migration-completed', {}, { hasMoved: true }],
  ['a move seen before', 'intro', { 'FA_zelpbx-migration-completed': '1' }, { hasMoved: true }],
  ['a dialog that is already open', undefined, {}, { pathWithDialog: '/main/dialogs/feedback' }],
])('with %s the app opens %s after the start', async (_case, expected, marks, options) => {
  Object.assign(localStorage, marks);
  const { opened } = start(options);
  answer();
  await wait(400);
  // The hook is ready after 500 ms: nothing may be open at 400, and the dialog must be there at
  // 600.
  expect(opened()).toBeUndefined();
  await wait(200);
  expect(opened()).toBe(expected);
});

test('the news wait for the end of a call that came first', async () => {
  const { opened, endCall } = start({ isInCall: true });
  answer();
  await wait(1000);
  expect(opened()).toBeUndefined();
  // The delay ran out during the call without the request being marked as handled, so it opens as
  // soon as the call is gone, with no further wait.
  endCall();
  expect(opened()).toBe('intro');
});

test('inside a CRM nothing opens by itself', async () => {
  vi.spyOn(PlatformBridge, 'isEmbeddedInCti').mockReturnValue(true);
  const { opened } = start({ hasMoved: true });
  answer();
  await wait(1000);
  expect(opened()).toBeUndefined();
});

test('news that load late do not bring an answered announcement back', async () => {
  const { store, opened } = start({ hasMoved: true });
  await wait(600);
  expect(opened()).toBe('zelpbx-migration-completed');
  markFeatureAnnouncementSeen('zelpbx-migration-completed');
  act(() => void store.dispatch(hideDialogComplete('zelpbx-migration-completed')));
  // The migration check is memoised on `hasMigrated` and does not notice the new mark. The request
  // therefore stays the migration one, already handled, and the late news cannot take its place.
  answer();
  await wait(1000);
  expect(opened()).toBeUndefined();
});

test.each<[string, string | undefined, Record<string, string>, boolean[]]>([
  ['a CRM that is not set up', 'call-log-config', ALL_NEWS, [true]],
  ['such a CRM and news', 'intro', {}, [true]],
  ['a CRM that is marked as done', undefined, { ...ALL_NEWS, call_log_configuration_CLOSE: '1' }, [true]],
  ['a CRM that is connected after the start', undefined, ALL_NEWS, [false, true]],
])('with %s, known late, the app opens %s', async (_case, expected, marks, snapshots) => {
  Object.assign(localStorage, marks);
  const { opened, loadCrms } = start();
  answer();
  await wait(1000);
  // The first list settles whether the wizard is due. With `[false, true]` the empty list settles
  // it as not due, and the later connection changes nothing.
  for (const isConnected of snapshots) loadCrms(isConnected);
  expect(opened()).toBe(expected);
});
