/*
 * Checks that the button for pushing an AI summary to the CRM stays disabled until the call log
 * has arrived. The store's worker client is mocked: collections answer at once and empty, while
 * the document's answer is held back until the test releases it.
 */
import { act, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { InboxEvent } from '@/renderer/data';
import {
  type CurrentUser,
  CurrentUserContext,
  createUserStore,
  firestoreWorkerClient,
  loadGrantedFeatures,
} from '@/renderer/store';
import { PushSummaryButton } from './PushSummaryButton';

it('waits for the stored call log, whose summary it would replace', () => {
  vi.spyOn(firestoreWorkerClient, 'onCollectionSnapshot').mockImplementation((_path, onUpdate) => {
    onUpdate([]);
    return () => {};
  });
  // Does nothing until a component subscribes to a document; the mock then puts that subscriber's
  // callback here.
  let sendCallLog = () => {};
  vi.spyOn(firestoreWorkerClient, 'onDocSnapshot').mockImplementation((_path, onUpdate) => {
    sendCallLog = () => onUpdate({ id: 'talk' });
    return () => {};
  });
  const store = createUserStore('lena');
  const supportedIntegrations = [{ name: 'HUBSPOT' }];
  store.dispatch(loadGrantedFeatures({ grants: { CALL_EVENT: ['HUBSPOT'] }, supportedIntegrations }));

  render(
    <Provider store={store}>
      <CurrentUserContext value={{ webUserId: 'lena' } as CurrentUser}>
        <PushSummaryButton
          event={{ id: 'talk', owner: 'lena' } as InboxEvent}
          callLogIdentifier={{ accountId: '1', channelId: 'sales', sessionId: 'talk' }}
          contact={{ id: 'HUBSPOT_1', source: 'HUBSPOT' } as ContactRecord}
          summary="<p>Made by AI</p>"
          isLogged={false}
        />
      </CurrentUserContext>
    </Provider>,
  );
  // Read from `aria-disabled`, not from the native property; a missing attribute counts as
  // enabled.
  const isDisabled = () =>
    screen.getByRole('button', { name: 'Push to CRM' }).getAttribute('aria-disabled') === 'true';
  expect(isDisabled()).toBe(true);
  // `act` has React apply the update from the snapshot before the next check.
  act(() => sendCallLog());
  expect(isDisabled()).toBe(false);
});
