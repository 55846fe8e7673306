/*
 * Runs the countdown hook with fake timers, a real store and a hand-made session, and counts the
 * calls of onEnd. startReview renders the hook inside a slide-over that takes the focus, wait
 * moves the clock, and store dispatches stand for changed settings or presence. Since onEnd is
 * shared, its count covers every review started within one test.
 */
import { act, renderHook } from '@testing-library/react';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChannelDocument, WebuserDocument } from '@/renderer/data';
import {
  type CallLogSession,
  createUserStore,
  loadChannels,
  loadWebusers,
  setCallDetailSlideOverBehavior,
} from '@/renderer/store';
import { SLIDE_OVER_TITLE_ID } from '@/renderer/ui';
import { useReviewCountdown } from './useReviewCountdown';

let store: ReturnType<typeof createUserStore>;
const onEnd = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  store = createUserStore('lena');
  onEnd.mockClear();
});
afterEach(() => void vi.useRealTimers());

/** Takes the focus as soon as its content is there, as on a slow computer. */
function SlideOver({ children }: { children: ReactNode }) {
  const closeButton = useRef<HTMLButtonElement>(null);
  // A child's layout effects run before its parent's, so the hook looks at the focus before this
  // button takes it. The other way round, the hook would take the button for a user at work and
  // not start.
  useLayoutEffect(() => closeButton.current?.focus(), []);
  return (
    <section aria-labelledby={SLIDE_OVER_TITLE_ID}>
      <button type="button" ref={closeButton} />
      {children}
    </section>
  );
}

function startReview(direction: 'INCOMING' | 'OUTGOING', loadingSeconds = 0) {
  let noteLoading = loadingSeconds > 0;
  const session = {
    call: { direction, inboxEventIdentifier: { channelId: 'hotline' } },
    identifier: { owner: 'w101' },
    getViewState: () => ({ hasPushFailed: false, noteLoading }),
    // The log arrives loadingSeconds after the hook subscribes. With 0 seconds the listener still
    // runs, but noteLoading was false already and nothing changes.
    subscribe(listener: () => void) {
      const timer = setTimeout(() => {
        noteLoading = false;
        listener();
      }, loadingSeconds * 1000);
      return () => clearTimeout(timer);
    },
  } as unknown as CallLogSession;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Provider store={store}>
      <SlideOver>{children}</SlideOver>
    </Provider>
  );
  return renderHook(() => useReviewCountdown(session, true, onEnd), { wrapper }).result;
}
const wait = (seconds: number) => act(() => void vi.advanceTimersByTime(seconds * 1000));

test('a review that the user has stopped stays open, also when the settings for it are changed', () => {
  expect(startReview('OUTGOING').current.pause()).toBe(true);
  act(() => void store.dispatch(setCallDetailSlideOverBehavior('open-after-call')));
  wait(20);
  expect(onEnd).not.toHaveBeenCalled();
});

test('a review whose stored log comes late leaves its full time, unless the user has stopped it by then', () => {
  startReview('OUTGOING', 5);
  // A step of its own: React renders the arrival when act ends, and only then does the countdown
  // start. The three seconds therefore run from second 5, and two more aren't enough.
  wait(5);
  wait(2);
  expect(onEnd).not.toHaveBeenCalled();
  wait(1);
  expect(onEnd).toHaveBeenCalledOnce();

  startReview('OUTGOING', 5).current.pause();
  wait(5);
  wait(20);
  // Still the one call from the first review; the paused one has added none.
  expect(onEnd).toHaveBeenCalledOnce();
});

// With 30 seconds of follow-up, going online after 28 leaves 2 on the countdown, within the 5
// seconds of lag that the hook allows, so it runs out. After 15 seconds, 15 are left, which counts
// as cut short and pauses it.
test.each([
  ['ends with a follow-up that has run out a moment earlier', 28, 1],
  ['stays open when the agent ends the follow-up early', 15, 0],
])('a review in a contact center %s', (_, followUpSeconds, ends) => {
  const setStatus = (zelPbxStatus: string) =>
    act(
      () =>
        void store.dispatch(loadWebusers([{ id: 'w101', zelPbxStatus } as WebuserDocument & { id: string }])),
    );
  const hotline = {
    id: 'hotline',
    type: 'acd',
    channelType: 'contact_center',
    phoneNumbers: [],
    followUpTime: 30,
  };
  const channels = [hotline as unknown as ChannelDocument & { id: string }];
  store.dispatch(loadChannels({ channels, hasContactCenterAnalytics: false }));
  // Set before the review starts, because a user who is out of follow-up with 30 seconds left
  // would have the countdown paused at once.
  setStatus('FOLLOW_UP');
  startReview('INCOMING');
  wait(followUpSeconds);
  setStatus('ONLINE');
  wait(30);
  expect(onEnd).toHaveBeenCalledTimes(ends);
});
