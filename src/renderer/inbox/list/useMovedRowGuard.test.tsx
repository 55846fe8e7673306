/*
 * Drives the guard through fake time: every ring lets 450 ms pass and puts a new row on top, and a
 * made-up click then tells by preventDefault whether the listener held it back.
 */
import { renderHook } from '@testing-library/react';
import type { MouseEvent } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useMovedRowGuard } from './useMovedRowGuard';

afterEach(() => void vi.useRealTimers());

test('a click is held back until half a second after the last of several callers, and the next one hits', () => {
  vi.useFakeTimers();
  const list = document.createElement('ol');
  const listRef = { current: list };
  const listRows = (ids: string) => [...ids].map((id) => ({ id }));
  const hook = renderHook((rows) => useMovedRowGuard(rows, listRef, 1), { initialProps: listRows('abc') });
  const isHeldBack = () => {
    const preventDefault = vi.fn();
    const event = { target: list, detail: 1, clientY: 2, timeStamp: performance.now(), preventDefault };
    hook.result.current({ ...event, stopPropagation() {} } as unknown as MouseEvent);
    return preventDefault.mock.calls.length > 0;
  };
  const ring = (ids: string) => {
    vi.advanceTimersByTime(450);
    hook.rerender(listRows(ids));
  };

  vi.advanceTimersByTime(1000);
  ring('1abc');
  ring('21abc');
  vi.advanceTimersByTime(100);
  // The last move is 100 ms old, so the click at y 2 meant b of 1abc but would hit a of 21abc. It
  // also empties the moves, so the second click passes.
  expect([isHeldBack(), isHeldBack()]).toEqual([true, false]);
  ring('321abc');
  vi.advanceTimersByTime(500);
  expect(isHeldBack()).toBe(false);
});
