import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDebouncedEffect } from './useDebouncedEffect';
import { useLocalStorageState } from './useLocalStorageState';

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

test('a burst of changes runs a debounced effect once, with the newest values, and never after unmounting', () => {
  vi.useFakeTimers();
  const save = vi.fn();
  const { rerender, unmount } = renderHook(({ text }) => useDebouncedEffect(() => save(text), [text], 300), {
    initialProps: { text: 'a' },
  });
  for (const text of ['b', 'c', 'd']) {
    vi.advanceTimersByTime(100);
    rerender({ text });
  }
  vi.advanceTimersByTime(299);
  expect(save).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  rerender({ text: 'd' });
  vi.advanceTimersByTime(1000);
  expect(save.mock.calls).toEqual([['d']]);
  rerender({ text: 'e' });
  unmount();
  vi.advanceTimersByTime(1000);
  expect(save).toHaveBeenCalledOnce();
});

test('a stored value that is damaged counts as the default until the next change', () => {
  localStorage.setItem('contact-center-member-filter-status-1', '{"half');
  const { result } = renderHook(() => useLocalStorageState('contact-center-member-filter-status-1', ['ALL']));
  expect(result.current[0]).toEqual(['ALL']);
  act(() => result.current[1](['ONLINE']));
  expect(result.current[0]).toEqual(['ONLINE']);
  expect(localStorage.getItem('contact-center-member-filter-status-1')).toBe('["ONLINE"]');
});
