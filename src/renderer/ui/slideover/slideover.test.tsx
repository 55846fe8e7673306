/*
 * Drives the real layout and router through a store, with small views registered in place of the
 * app's own. Each test dispatches slide-over or dialog requests and then looks at the region's
 * name, the focused element or the store. The views cover the ways a load can go: it succeeds,
 * fails or never ends. Since focus moves partly in effects and partly on an interval, some checks
 * are made at once and others wait.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  createUserStore,
  hideDialogComplete,
  hideSlideover,
  type SlideOverParams,
  setCurrentSlideover,
  showDialog,
  useDialogState,
  useSlideoverState,
} from '@/renderer/store';
import { DialogShell } from '../dialogs/DialogShell';
import { SlideOverHeader } from './SlideOverHeader';
import { SlideOverLayout } from './SlideOverLayout';
import { SlideOverRouter } from './SlideOverRouter';
import { slideOverViews } from './slideOverViews';

function EventDetail({ inboxEventIdentifier: { docId }, activeTab }: SlideOverParams['inboxEventDetail']) {
  // State keeps the docId of the first mount, which makes a reused view visible: moved from
  // "first" to "second" without a remount, its headline would still begin with "first".
  const [firstDocId] = useState(docId);
  return <SlideOverHeader headline={`${firstDocId} ${activeTab}`} />;
}
const ChannelSettings = () => <input aria-label="Name" />;
// Registered once for the whole file. The rejected promise stands for a view that can't be
// fetched, and the one that never settles keeps the loading placeholder on screen.
slideOverViews.register({
  inboxEventDetail: async () => EventDetail,
  channelSettings: async () => ChannelSettings,
  smartAnswers: () => Promise.reject(new Error('offline')),
  contactEdit: () => new Promise(() => {}),
});

/**
 * The slide-over sits beside a button and two text fields, so that the focus has places to come
 * from and return to. Whether it is hidden follows from the store alone.
 */
function Layout() {
  const { currentSlideover } = useSlideoverState();
  return (
    <>
      <button type="button">Opener</button>
      <input aria-label="Search" />
      <textarea aria-label="Feedback" />
      <SlideOverLayout hide={!currentSlideover}>
        <SlideOverRouter />
      </SlideOverLayout>
      {useDialogState().currentDialog && (
        <DialogShell type="favorites" animatingOut={false}>
          <input aria-label="Contact" />
        </DialogShell>
      )}
    </>
  );
}

function start() {
  const store = createUserStore('slideover');
  render(
    <Provider store={store}>
      <Layout />
    </Provider>,
  );
  // Each call builds a new request object, even for the same event, so the router's focus effect
  // runs again.
  const showEvent = (docId: string, activeTab: 'details' | 'ci') =>
    act(() => {
      const inboxEventIdentifier = { accountId: 'a', channelId: 'c', docId };
      const params = { inboxEventIdentifier, owner: null, activeTab };
      store.dispatch(setCurrentSlideover({ type: 'inboxEventDetail', params }));
    });
  return { store, showEvent };
}

// The tab alone changes first, and the headline follows as the params reach the mounted view. The
// new docId then changes the view's key, so a fresh mount reads "second ci" where an update in
// place would read "first ci".
test('a new request for the shown event updates it, another event gets a fresh view', async () => {
  const { showEvent } = start();
  showEvent('first', 'details');
  await screen.findByRole('region', { name: 'first details' });
  showEvent('first', 'ci');
  await screen.findByRole('region', { name: 'first ci' });
  showEvent('second', 'ci');
  await screen.findByRole('region', { name: 'second ci' });
});

test('the focus goes to the last view that was opened and back to where it came from', async () => {
  const { store, showEvent } = start();
  const opener = screen.getByText('Opener');
  await userEvent.click(opener);
  showEvent('first', 'details');
  // Replaces the first view before its focus interval has fired. The slide-over stays open in
  // between, so the opener remembered for the way back has to remain the button.
  act(
    () => void store.dispatch(setCurrentSlideover({ type: 'channelSettings', params: { channelId: 'c' } })),
  );
  // The field gets the focus only on a tick of the router's interval, 250 ms apart, and only once
  // the lazy view has rendered.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('Name')));
  act(() => void store.dispatch(hideSlideover()));
  expect(document.activeElement).toBe(opener);
});

test.each(['Search', 'Feedback'])(
  'the caret stays in "%s" when the slide-over opens and closes by itself',
  async (name) => {
    // Frames, too: jsdom draws them with an interval, which would stand still after the test.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'requestAnimationFrame'] });
    // Real timers come back even if an expectation fails, so the tests after this one can wait
    // again.
    onTestFinished(() => void vi.useRealTimers());
    const { store, showEvent } = start();
    const hide = () => act(() => void store.dispatch(hideSlideover()));
    const field = screen.getByLabelText(name);

    field.focus();
    showEvent('first', 'details');
    await screen.findByRole('region', { name: 'first details' });
    // A full second covers four ticks of the 250 ms interval, enough for the router to have tried
    // to take the focus.
    act(() => void vi.advanceTimersByTime(1000));
    expect(document.activeElement).toBe(field);
    hide();

    // Here the opening does take the focus, as a button isn't a place to type. Somebody then moves
    // on to the field, and closing must not pull them back to the button.
    screen.getByText('Opener').focus();
    showEvent('first', 'details');
    field.focus();
    hide();
    expect(document.activeElement).toBe(field);
  },
);

test('a dialog that opens the slide-over hands the focus over, not back to the page', async () => {
  const { store, showEvent } = start();
  screen.getByText('Opener').focus();
  act(() => void store.dispatch(showDialog({ type: 'favorites' })));
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('Contact')));
  // One outer act holds both dispatches, so the dialog goes as the slide-over comes. The focus has
  // to end up inside the open section, not on the button that had it before the dialog.
  await act(async () => {
    store.dispatch(hideDialogComplete('favorites'));
    showEvent('first', 'details');
  });
  expect(document.activeElement?.closest('[data-slide-over=open]')).toBeTruthy();
});

test('a view that cannot be loaded closes the slide-over alone', async () => {
  // React logs errors that a boundary catches, and the rejected load is expected here.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { store } = start();
  const inboxEventIdentifier = { accountId: 'a', channelId: 'c', docId: 'd' };
  act(() => {
    store.dispatch(setCurrentSlideover({ type: 'smartAnswers', params: { inboxEventIdentifier } }));
  });
  // The failed load reaches the router's error boundary, whose handler dispatches hideSlideover.
  // The button beside it must survive.
  await vi.waitFor(() => expect(store.getState().slideover.currentSlideover).toBeNull());
  expect(screen.getByText('Opener')).toBeDefined();
});

test('Escape closes the slide-over while its view is still loading', async () => {
  const { store } = start();
  act(() => void store.dispatch(setCurrentSlideover({ type: 'contactEdit', params: { id: 'c' } })));
  // The load never settles, so only the placeholder can be listening for Escape. Its hotkey is
  // enabled because no dialog is open and the request isn't for a call log.
  await userEvent.keyboard('{Escape}');
  expect(store.getState().slideover.currentSlideover).toBeNull();
});
