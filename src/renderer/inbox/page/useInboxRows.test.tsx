/*
 * Tests when `useInboxRows` reports loading. The worker is replaced by events emitted by hand and
 * the clock is fake, so each test decides whether the rows or the 240 ms of the placeholders come
 * first.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, expect, it, vi } from 'vitest';
import {
  type CurrentUser,
  CurrentUserContext,
  createUserStore,
  type InboxViewState,
  inboxWorkerClient,
} from '@/renderer/store';
import { useInboxRows } from './useInboxRows';

const user = { masterSipId: '1', getLocale: () => 'en-GB', getPhoneNumberRegion: () => 'DE' } as CurrentUser;

afterEach(() => vi.useRealTimers());

const answer = () => void inboxWorkerClient.emit('grouped-inbox-events', []);
/**
 * Exactly the hook's placeholder delay. A shorter step would leave its timer pending.
 */
const wait = () => void vi.advanceTimersByTime(240);

function openChannel() {
  vi.useFakeTimers();
  // Nothing is asked of the worker, so rows come only through `answer`.
  vi.spyOn(inboxWorkerClient, 'loadGroupedEvents').mockImplementation(() => {});
  const store = createUserStore('lena');
  return renderHook((filter: InboxViewState) => useInboxRows('sales', filter), {
    initialProps: 'all',
    wrapper: ({ children }) => (
      <Provider store={store}>
        <CurrentUserContext value={user}>{children}</CurrentUserContext>
      </Provider>
    ),
  });
}

it('takes the placeholders away when the rows come at the very moment that they appear', () => {
  const { result, rerender } = openChannel();
  act(answer);
  act(wait);

  rerender('unresolved');
  // Both run in one `act`, so the hook renders again only after the timer has turned the
  // placeholders on and the answer has ended the waiting. They then stay for another 240 ms.
  act(() => {
    wait();
    answer();
  });
  expect(result.current.isLoading).toBe(true);
  act(wait);
  expect(result.current.isLoading).toBe(false);
});

it('shows the rows at once when their contacts took longer than the placeholders', () => {
  const { result } = openChannel();
  // This ends the waiting but brings no list, so after 240 ms only the missing list keeps
  // `isLoading` true.
  act(() => void inboxWorkerClient.emit('inbox-received'));
  act(wait);
  expect(result.current.isLoading).toBe(true);
  act(answer);
  expect(result.current.isLoading).toBe(false);
});
