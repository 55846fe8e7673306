/*
 * Checks that useFeatureAnnouncements still has its news when it is mounted again an hour later.
 * Both mounts share one QueryClient and one user, and a stubbed fetch under fake timers feeds the
 * first.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type CurrentUser, CurrentUserContext } from '@/renderer/store';
import { useFeatureAnnouncements } from './useFeatureAnnouncements';

test('a dialog that opens long after the start has the news at once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(() => void vi.unstubAllGlobals());
  const fields = { key: 'notes', mainContent: { nodeType: 'document', data: {}, content: [] } };
  vi.stubGlobal('fetch', async () => Response.json({ items: [{ fields }] }));
  const client = new QueryClient();
  const user = { getLocale: () => 'en-GB' } as CurrentUser;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>
      <CurrentUserContext value={user}>{children}</CurrentUserContext>
    </QueryClientProvider>
  );
  renderHook(useFeatureAnnouncements, { wrapper });
  // One hour is far beyond the five minutes after which React Query drops unused data by default.
  await act(() => vi.advanceTimersByTimeAsync(3_600_000));
  // No timer runs after this mount, so the news can only come from the cache.
  const { result } = renderHook(useFeatureAnnouncements, { wrapper });
  expect(result.current.newAnnouncements).toMatchObject([{ key: 'notes' }]);
});
