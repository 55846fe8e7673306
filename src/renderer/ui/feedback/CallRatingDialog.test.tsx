/*
 * Runs the rating dialog against fake timers and a mocked analytics module, and checks what is
 * reported and when the dialog closes. `ask` renders the dialog with the call in the query of the
 * route, `press` clicks a button twice, and `readReport` asserts one closing and one report before
 * it hands the report back.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { createUserStore } from '@/renderer/store';
import { CallRatingDialog } from './CallRatingDialog';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs this object by then.
 */
const analytics = vi.hoisted(() => ({ init: () => ({ promise: Promise.resolve() }), track: vi.fn() }));
vi.mock('@amplitude/analytics-browser', () => analytics);
vi.stubEnv('VITE_AMPLITUDE_API_KEY', 'key');

/**
 * The duration is in milliseconds: 65999 is expected as 65, so the rest of a second is cut and not
 * rounded. The direction is expected in lower case.
 */
const CALL = 'callId=s1&callDuration=65999&callEngine=zel&callDirection=INCOMING';
const closeDialog = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  closeDialog.mockReset();
  analytics.track.mockReset();
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.useRealTimers();
});
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/** Twice, as many people press everything. */
function press(name: string) {
  // Looked up once, since the first click may take the button away.
  const button = screen.getByRole('button', { name });
  for (const detail of [1, 2]) fireEvent.click(button, { detail });
}

async function ask(query = CALL, isTyping = false) {
  // The field lies outside the dialog and takes the focus before the dialog is mounted, as if the
  // user were typing.
  render(<input aria-label="Search" ref={(input) => void (isTyping && input?.focus())} />);
  render(
    <Provider store={createUserStore('rating')}>
      <MemoryRouter initialEntries={[`/dialogs/call-rating?${query}`]}>
        <CallRatingDialog closeDialog={closeDialog} />
      </MemoryRouter>
    </Provider>,
  );
  await wait(100);
}

async function readReport() {
  await wait(100);
  // As `press` clicks twice, the exact counts also prove that the second click reported nothing
  // more.
  expect(closeDialog).toHaveBeenCalledTimes(1);
  expect(analytics.track).toHaveBeenCalledTimes(1);
  return analytics.track.mock.calls[0];
}

test('a good call is one click', async () => {
  await ask();
  press('👍');
  expect(await readReport()).toMatchObject([
    'Call Rating Submitted',
    {
      call_rating_value: 'good',
      call_rating_reason: 'no_reason',
      call_id: 's1',
      call_duration: 65,
      call_engine: 'zel',
      call_direction: 'incoming',
    },
  ]);
});

test.each([
  ['Skips', undefined, { call_rating_reason: 'dropout' }],
  ['Other', 'An echo', { call_rating_reason: 'other', call_rating_reason_text: 'An echo' }],
  ['Other', '', { call_rating_reason: 'other' }],
])('a bad call waits for its reason: %s %s', async (reason, note, expected) => {
  await ask();
  press('👎');
  // Tab goes on to the first reason.
  expect(document.activeElement).toBe(screen.getByRole('group', { name: 'What was the problem?' }));
  // Far beyond the 8 seconds after which an unanswered question closes.
  await wait(60_000);
  expect(closeDialog).not.toHaveBeenCalled();
  press(reason);
  if (note !== undefined) {
    fireEvent.change(screen.getByRole('textbox'), { target: { value: note } });
    press('Submit');
  }
  const [, properties] = (await readReport()) as [string, object];
  expect(properties).toMatchObject({ call_rating_value: 'bad', ...expected });
  // `toMatchObject` ignores surplus properties, so an empty note needs this check that its key is
  // absent.
  expect('call_rating_reason_text' in properties).toBe('call_rating_reason_text' in expected);
});

test.each([
  [true, 'Search'],
  [false, '👍'],
])('with the caret in a field (%s), the keys go on to %s', async (isTyping, name) => {
  await ask(CALL, isTyping);
  expect(document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.textContent).toBe(
    name,
  );
  // A screen reader goes on reading it.
  expect(document.activeElement!.closest('[aria-hidden=true]')).toBeNull();
});

test.each([
  ['goes by itself when nobody answers', CALL, 8000],
  ['is not asked about an unknown call', 'callEngine=zel', 0],
])('the question %s', async (_, query, afterMs) => {
  await ask(query);
  await wait(afterMs);
  expect(closeDialog).toHaveBeenCalledTimes(1);
  expect(analytics.track).not.toHaveBeenCalled();
});
