/*
 * Checks how an unsaved draft passes from one editor to the next with the same key. The first is
 * left while its save is pending, and the second must take up the text and queue its own save. It
 * runs for a first save that succeeds and for one that fails.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useDraft } from './useDraft';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(['accepts', 'refuses'] as const)(
  'whoever comes back before the server %s their text finds it, and adds to it',
  async (verb) => {
    // Keeps the callbacks of each promise, so that the test decides when and how a save ends.
    const requests: { value: string; accepts: () => void; refuses: () => void }[] = [];
    const save = (value: string) =>
      new Promise<void>((accepts, refuses) => requests.push({ value, accepts, refuses }));
    // The key differs between the two runs, as the left drafts live in a map outside the hook.
    const openEditor = () =>
      renderHook((stored: string) => useDraft(stored, { key: verb, delayMs: 300, save, logMessage: '' }), {
        initialProps: 'old',
      });

    const first = openEditor();
    act(() => first.result.current.edit('Sales'));
    first.unmount();
    // No delay is needed, since leaving saves at once. This just lets the queued save start.
    await act(() => vi.advanceTimersByTimeAsync(0));
    const second = openEditor();
    expect(second.result.current.value).toBe('Sales');
    act(() => second.result.current.edit(`${second.result.current.value} team`));
    await act(() => vi.advanceTimersByTimeAsync(300));
    // The second save is due by now but waits for its turn behind the first.
    expect(requests).toHaveLength(1);
    await act(async () => requests[0]![verb]());
    await act(async () => requests[1]!.accepts());
    expect(requests.map(({ value }) => value)).toEqual(['Sales', 'Sales team']);

    // Once the stored value catches up, the draft is dropped and later values from elsewhere show
    // through.
    second.rerender('Sales team');
    second.rerender('From elsewhere');
    expect(second.result.current.value).toBe('From elsewhere');
  },
);
