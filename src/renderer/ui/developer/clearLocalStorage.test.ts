/*
 * Clears the storage under a store that is being saved, then changes the store and stops the
 * saving, and expects no key to return.
 */
import { expect, test } from 'vitest';
import { createPersistor, createUserStore, setBadgeEnabled } from '@/renderer/store';
import { clearLocalStorage } from './clearLocalStorage';

test('the running store writes nothing back', () => {
  const store = createUserStore('tester');
  const stopSaving = createPersistor(store);
  localStorage.setItem('loginTokens', '{}');
  store.dispatch(setBadgeEnabled(false));
  clearLocalStorage();
  store.dispatch(setBadgeEnabled(true));
  stopSaving();
  expect(localStorage).toHaveLength(0);
});
