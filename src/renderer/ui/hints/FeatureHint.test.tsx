/*
 * Runs the hint on fake timers to check when it stops being inert, and that a dismissal outlasts a
 * new mount.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { FeatureHint } from './FeatureHint';
import { dismissFeatureHint } from './useFeatureHint';

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.useRealTimers();
});
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

const show = (isFloating: boolean) =>
  render(<FeatureHint id="tabs" headline="New tabs" description="Look up." isFloating={isFloating} />);

test('a floating hint gives the user five seconds before it appears', async () => {
  show(true);
  await wait(4900);
  // The text is rendered from the start but inert at 4.9 seconds; at 5.1 it no longer is.
  expect(screen.getByText('New tabs').closest('[inert]')).not.toBeNull();
  await wait(200);
  expect(screen.getByText('New tabs').closest('[inert]')).toBeNull();
});

test.each([true, false])('a dismissed hint (floating: %s) never comes back', async (isFloating) => {
  const { unmount } = show(isFloating);
  // Dismissing another id has to leave this hint in place, or the Close button below wouldn't be
  // found.
  act(() => dismissFeatureHint('another'));
  // Goes past the five seconds that a floating hint waits.
  await wait(6000);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  await wait(200);
  expect(screen.queryByText('New tabs')).toBeNull();
  unmount();
  show(isFloating);
  expect(screen.queryByText('New tabs')).toBeNull();
});
