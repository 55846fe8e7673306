import { renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { createUserStore } from '@/renderer/store';
import { createInboxEvent } from '@/renderer/workers/inbox/inboxFixtures';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { useThreadKeeping } from './useThreadKeeping';

const event = createInboxEvent('a', { unresolved: true });
const rowOf = (contactId: string | null | undefined) =>
  ({ ...event, contactId, groupedCalls: [event], e164Number: '+493023125001' }) as GroupedInboxEvent;

it.each([
  [undefined, 'CRM_1', 0],
  [undefined, null, 1],
])('judges a reloaded contact’s thread only when the CRM has told the contacts', (early, late, count) => {
  const showAll = vi.fn();
  const store = createUserStore('lena');
  const keep = (contactId: string | null | undefined) =>
    useThreadKeeping({
      channelId: 'sales',
      rows: [rowOf(contactId)],
      filter: 'unresolved',
      showAll,
      isNarrow: false,
    });
  const { rerender } = renderHook(keep, {
    initialProps: early as string | null | undefined,
    wrapper: ({ children }) => (
      <Provider store={store}>
        <MemoryRouter initialEntries={['/main/channels/sales/inbox/contact/CRM_1']}>{children}</MemoryRouter>
      </Provider>
    ),
  });
  expect(showAll).not.toHaveBeenCalled();
  rerender(late);
  expect(showAll).toHaveBeenCalledTimes(count);
});
