/*
 * Checks the store of last used numbers against an in-memory IndexedDB, which the first import
 * installs globally.
 */
import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { lastUsedNumberDb } from './LastUsedNumberDb';

test('keeps the last number of each contact, by channel', async () => {
  await lastUsedNumberDb.save('anna', 'sales', '+4940111');
  // Same contact and channel, so this replaces the first number.
  await lastUsedNumberDb.save('anna', 'sales', '+4940222');
  await lastUsedNumberDb.save('anna', 'support', '+4940333');
  expect(await lastUsedNumberDb.getByChannelId('sales')).toEqual(new Map([['anna', '+4940222']]));
});
