/*
 * Drives `useGuardedNavigate` with a real store and an in-memory router, to show that a focus
 * request is set only once the navigation goes ahead.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { consumeFocusRequest } from '@/renderer/core/focusRequests';
import { setCurrentSlideover } from '..';
import { createUserStore } from '../createUserStore';
import { setFormState } from '../slices/slideoverSlice';
import { useGuardedNavigate } from './useGuardedNavigate';

test('only a page that really opens takes the focus, not a later one', async () => {
  const store = createUserStore('guardedNavigate');
  const { result } = renderHook(useGuardedNavigate, {
    wrapper: ({ children }) => (
      <Provider store={store}>
        <MemoryRouter>{children}</MemoryRouter>
      </Provider>
    ),
  });
  store.dispatch(setCurrentSlideover({ type: 'contactCreate', params: {} }));
  store.dispatch(setFormState('unsaved'));
  // The slideover holds unsaved contact text and shall be hidden, so this call ends in a question
  // instead of navigating.
  act(() => result.current('/main/contacts', true, { focus: 'contacts' }));
  const question = store.getState().dialog.confirmDialog;
  expect(consumeFocusRequest('contacts')).toBe(false);

  // Answering the question runs the postponed navigation, which sets the focus request first.
  await act(async () => question?.params.onAction(false));
  expect(consumeFocusRequest('contacts')).toBe(true);
});
