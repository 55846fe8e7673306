/*
 * Tests when `useThreadKeeping` widens the "unresolved" filter for an open thread that has no row
 * in the list. The route comes from a memory router, the rows change through `rerender`, and the
 * calls of `showAll` are counted.
 */
import { renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { createUserStore } from '@/renderer/store';
import { createInboxEvent } from '@/renderer/workers/inbox/inboxFixtures';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { useThreadKeeping } from './useThreadKeeping';

const event = createInboxEvent('a', { unresolved: true });
/**
 * An undefined `contactId` means that the CRM hasn't answered yet, null that it knows no contact.
 */
const rowOf = (contactId: string | null | undefined) =>
  ({ ...event, contactId, groupedCalls: [event], e164Number: '+493023125001' }) as GroupedInboxEvent;

function renderKeeping(thread: string, ...firstRows: GroupedInboxEvent[]) {
  const showAll = vi.fn();
  const store = createUserStore('lena');
  const keep = (rows: GroupedInboxEvent[]) =>
    useThreadKeeping({ channelId: 'sales', rows, filter: 'unresolved', showAll, isNarrow: false });
  const { rerender } = renderHook(keep, {
    initialProps: firstRows,
    wrapper: ({ children }) => (
      <Provider store={store}>
        <MemoryRouter initialEntries={[`/main/channels/sales/inbox/${thread}`]}>{children}</MemoryRouter>
      </Provider>
    ),
  });
  return { showAll, rerender };
}

it.each([
  ['CRM_1', 0],
  [null, 1],
])('judges a reloaded contact’s thread only when the CRM has told the contacts', (late, count) => {
  // The first address counts as requested, so the thread is kept without a row. With `contactId`
  // undefined the row may still turn out to be the contact's, so the filter stays. Then "CRM_1"
  // matches the thread, while null rules it out and calls `showAll` once.
  const { showAll, rerender } = renderKeeping('contact/CRM_1', rowOf(undefined));
  expect(showAll).not.toHaveBeenCalled();
  rerender([rowOf(late)]);
  expect(showAll).toHaveBeenCalledTimes(count);
});

it.each([
  ['contact/CRM_1', 'keeps its filter', 0],
  ['anonymous/a', 'needs all calls, as it has no number to list them by', 1],
])('after a call the thread %s %s', (thread, _name, count) => {
  const { showAll, rerender } = renderKeeping(thread, { ...rowOf('CRM_1'), type: 'activeCall' });
  const other = createInboxEvent('b', { unresolved: true });
  // The ended call's row gives way to one that holds only event "b", so neither thread finds its
  // row any more.
  rerender([{ ...rowOf('CRM_2'), ...other, groupedCalls: [other] }]);
  expect(showAll).toHaveBeenCalledTimes(count);
});
