/*
 * Checks that a pending consent question resolves to false once a different confirm dialog
 * replaces it. The hook and the dispatch share one store, because the displacement is noticed
 * through the store's dialog state.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { createUserStore, showDialog } from '@/renderer/store';
import { useAiPrivacyConsent } from './useAiPrivacyConsent';

test('a consent that another question has displaced counts as declined', async () => {
  const store = createUserStore('lena');
  const { result } = renderHook(useAiPrivacyConsent, {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  let answer: Promise<boolean> | undefined;
  act(() => {
    answer = result.current();
  });
  act(() => void store.dispatch(showDialog({ type: 'confirm', params: { text: 'Record?', onAction() {} } })));
  expect(await answer).toBe(false);
});
