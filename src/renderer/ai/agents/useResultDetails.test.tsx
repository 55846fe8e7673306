/*
 * Checks that useResultDetails does not reopen a result that was closed in the same commit that
 * brought its change. The hook runs on a real user store, next to an effect that closes the
 * slide-over when the done result arrives.
 */
import { act, renderHook } from '@testing-library/react';
import { useEffect } from 'react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import type { AssistantConfig, AssistantResult } from '@/renderer/data';
import {
  type CurrentUser,
  CurrentUserContext,
  createUserStore,
  hideSlideover,
  useAppDispatch,
} from '@/renderer/store';
import { useResultDetails } from './useResultDetails';

const user = { getPhoneNumberRegion: () => 'DE' } as CurrentUser;
const createResult = (state: string) =>
  ({ id: 'r', assistantId: 'a', state, channelInfo: { type: 'CHAT' } }) as AssistantResult;
/**
 * Same id and assistant but two objects, so the second one makes the shown one stale.
 */
const [open, done] = [createResult('OPEN'), createResult('DONE')];

test('a result that is closed in the moment of its change stays closed', () => {
  const assistants = [{ id: 'a' } as AssistantConfig];
  const contacts = new Map();
  const data = { ids: ['a'], assistants, agents: [], isLoading: false, hasFailed: false, retry: () => {} };
  const store = createUserStore('lena');
  const { result, rerender } = renderHook(
    ({ shown }) => {
      const dispatch = useAppDispatch();
      // Stands before useResultDetails because effects run in the order of their declaration: the
      // slide-over is already closed in the store when the refresh runs, although this render
      // still saw it open.
      useEffect(() => {
        if (shown === done) dispatch(hideSlideover());
      }, [shown, dispatch]);
      return useResultDetails({ ...data, results: [shown] }, contacts);
    },
    {
      initialProps: { shown: open },
      wrapper: ({ children }) => (
        <Provider store={store}>
          <CurrentUserContext value={user}>{children}</CurrentUserContext>
        </Provider>
      ),
    },
  );
  act(() => result.current.open(open));
  expect(result.current.shownResult).toBe(open);
  rerender({ shown: done });
  // Null shows that the refresh compared the store with what it was drawn for and did not call
  // open.
  expect(store.getState().slideover.currentSlideover).toBeNull();
});
