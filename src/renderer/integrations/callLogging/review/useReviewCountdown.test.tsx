import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type CallLogSession, createUserStore, setCallDetailSlideOverBehavior } from '@/renderer/store';
import { useReviewCountdown } from './useReviewCountdown';

test('a review that the user has stopped stays open, also when the settings for it are changed', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const store = createUserStore('lena');
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const session = {
    call: { direction: 'OUTGOING', inboxEventIdentifier: { channelId: 'team' } },
    identifier: { owner: 'w101' },
    getViewState: () => ({ hasPushFailed: false }),
  } as unknown as CallLogSession;
  const onEnd = vi.fn();
  const { result } = renderHook(() => useReviewCountdown(session, true, onEnd), { wrapper });
  expect(result.current.pause()).toBe(true);
  act(() => void store.dispatch(setCallDetailSlideOverBehavior('open-after-call')));
  act(() => void vi.advanceTimersByTime(20_000));
  expect(onEnd).not.toHaveBeenCalled();
});
