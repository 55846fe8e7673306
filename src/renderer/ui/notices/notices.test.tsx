/*
 * Runs the snackbar and toast providers on fake timers and looks at the page as a user would find
 * it. Screen catches both context values during its render, so the tests can call them from
 * outside React. Times are counted from the moment a notice is shown, and the waits in the helpers
 * count too.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { NotificationTone } from './NotificationTone';
import { type SnackbarContextValue, useSnackbar } from './SnackbarContext';
import { SnackbarProvider } from './SnackbarProvider';
import { type ToastRequest, useToast } from './ToastContext';
import { ToastProvider } from './ToastProvider';

let snackbars: SnackbarContextValue;
let toasts: ReturnType<typeof useToast>;

function Screen() {
  snackbars = useSnackbar();
  toasts = useToast();
  return <p>Page</p>;
}

beforeEach(() => {
  vi.useFakeTimers();
  // jsdom calls its page hidden, where notices hold their time.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});
/**
 * Moves the fake clock inside act, so that the state changes caused by the timers are drawn before
 * the next check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/**
 * Takes the arguments of showSnackbar. The 50 ms give the stack time to draw the notice, and they
 * are part of its duration.
 */
async function show(...[message, tone, options]: Parameters<SnackbarContextValue['showSnackbar']>) {
  const id = snackbars.showSnackbar(message, tone, options);
  await wait(50);
  return id;
}

test('a snackbar goes after its time, a held one soon after, an endless one when told', async () => {
  render(<Screen />, { wrapper: SnackbarProvider });
  await show('Short', NotificationTone.SUCCESS);
  // With the 50 ms of show this makes 5550 ms, short of the default 6000. The next 1500 go past it
  // and leave room for the removal.
  await wait(5500);
  expect(screen.getByRole('status').textContent).toBe('Short');
  await wait(1500);
  expect(screen.queryByText('Short')).toBeNull();

  await show('Held', NotificationTone.INFO);
  await show('Held too', NotificationTone.INFO);
  // The pointer on the list stops the stack's own timers, so only the provider's fallback at twice
  // the duration, 12000 ms, can end the notice. It is still there after about 9100 ms and
  // dismissed by 12600.
  fireEvent.mouseEnter(screen.getByText('Held').closest('ol')!);
  await wait(9000);
  expect(screen.getByText('Held')).toBeDefined();
  await wait(3500);
  await wait(500);
  expect(screen.queryByText('Held')).toBeNull();

  const renderActions = (id: string | number) => (
    <button type="button" onClick={() => snackbars.closeSnackbar(id)}>
      Retry
    </button>
  );
  const duration = Number.POSITIVE_INFINITY;
  await show('Endless', NotificationTone.CRITICAL, { duration, renderActions });
  await show('Other', NotificationTone.WARNING, { duration });
  await wait(100_000);
  // getByRole fails on several matches, so this also checks that the warning shown beside it is
  // not an alert.
  expect(screen.getByRole('alert').textContent).toContain('Endless');
  fireEvent.click(screen.getByText('Retry'));
  await wait(500);
  // A second wait, because the removal may start a timer only after the first one has been drawn.
  await wait(500);
  expect(screen.queryByText('Endless')).toBeNull();
  expect(screen.getByText('Other')).toBeDefined();
});

test('the stack of snackbars spreads out as long as one of them has the focus', async () => {
  render(<Screen />, { wrapper: SnackbarProvider });
  await show('First', NotificationTone.CRITICAL);
  await show('Second', NotificationTone.CRITICAL);
  const isSpread = () => screen.getByText('First').closest('li')!.dataset.expanded;
  // Nothing has the focus yet, so the stack is still folded.
  expect(isSpread()).toBe('false');
  const close = screen.getAllByRole('button').at(-1)!;
  act(() => close.focus());
  expect(isSpread()).toBe('true');
  act(() => close.blur());
  expect(isSpread()).toBe('false');
});

test('a closed snackbar hands the focus to the next one, and the last gives it back to the page', async () => {
  render(<Screen />, { wrapper: SnackbarProvider });
  // The stack brings back what an earlier test has left there.
  await wait(50);
  snackbars.closeSnackbar();
  // Clears the stack in two steps, so that the notices of earlier tests do not join the order
  // checked below.
  for (let round = 0; round < 2; round++) await wait(500);
  const page = screen.getByText('Page');
  // A paragraph takes the focus only with a tabindex. It stands for the place the focus came from.
  page.tabIndex = -1;
  page.focus();
  for (const message of ['One', 'Two', 'Three']) await show(message, NotificationTone.CRITICAL);
  const close = async (message: string) => {
    const button = screen.getByText(message).closest('li')!.querySelector('button')!;
    act(() => button.focus());
    fireEvent.click(button);
    for (let round = 0; round < 2; round++) await wait(500);
    return document.activeElement?.textContent;
  };
  // The newest notice comes first in the list: Three, Two, One. Closing Two passes the focus to
  // its next sibling One. One has none after it, so the previous one, Three, gets it. After Three
  // no notice is left and the focus returns to the paragraph.
  expect([await close('Two'), await close('One'), await close('Three')]).toEqual(['One', 'Three', 'Page']);
});

test('outside a provider nothing is shown and nothing fails', () => {
  render(<Screen />);
  expect(snackbars.showSnackbar('Lost', NotificationTone.INFO)).toBe('');
});

test('each toast has its full time, and a click outside closes it once it has settled', async () => {
  render(<Screen />, { wrapper: ToastProvider });
  const calls: string[] = [];
  const showToast = (message: string) => {
    const request: ToastRequest = {
      message,
      button: { label: 'Undo', handleClick: () => calls.push(`undo ${message}`) },
      onClose: () => calls.push(`close ${message}`),
    };
    return act(() => toasts.showToastNotification(request));
  };

  showToast('one');
  await wait(3000);
  showToast('two');
  // Toast one would have ended at 5000 ms, but two replaced it at 3000 and got its own timer. At
  // 7900 two is still there, and at 8000 it closes. No close is recorded for one, as it was
  // replaced.
  await wait(4900);
  expect(screen.getByRole('alert').textContent).toContain('two');
  await wait(100);
  expect(calls).toEqual(['close two']);

  showToast('three');
  // Comes before the 300 ms are over, so the toast does not listen for outside clicks yet and
  // stays.
  fireEvent.click(screen.getByText('Page'));
  await wait(300);
  fireEvent.click(screen.getByText('three'));
  expect(screen.getByRole('alert')).toBeDefined();
  fireEvent.click(screen.getByText('Page'));
  expect(screen.queryByRole('alert')).toBeNull();

  showToast('four');
  fireEvent.click(screen.getByText('Undo'));
  // The button's handler runs at once, while the close follows 100 ms later. The slice skips the
  // entry of toast two.
  expect(calls.slice(1)).toEqual(['close three', 'undo four']);
  await wait(100);
  expect(calls.at(-1)).toBe('close four');
});
