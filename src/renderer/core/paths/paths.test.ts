/*
 * Checks that ids and phone numbers survive being put into REST, document and route paths without
 * changing the path's structure.
 */
import { expect, test } from 'vitest';
import { documentPaths, getRouteChannelId, inboxEventPath, restPath, routePaths } from '.';

// A URL parser reads "%2e%2e" as "..", so the percent sign itself is encoded and gives
// "%252e%252e".
test.each([
  ['x/../../users', '/call/x%2F..%2F..%2Fusers/hold'],
  ['a?b#c', '/call/a%3Fb%23c/hold'],
  ['%2e%2e', '/call/%252e%252e/hold'],
  ['+49221', '/call/%2B49221/hold'],
])('the id %s stays one segment of a REST path', (id, path) => {
  // The URL parser resolves dot segments, so an id that escaped its place would shorten this
  // pathname.
  expect(new URL(restPath`/call/${id}/hold`, 'https://api.example').pathname).toBe(path);
});

test.each(['', '.', '..'])('the id "%s" is refused in a REST path', (id) => {
  expect(() => restPath`/call/${id}/hold`).toThrow();
});

test('a document id is kept as it is, but cannot reach into another collection', () => {
  expect(documentPaths.user('f:1@a+b')).toBe('users/f:1@a+b');
  // Two parts are the collection and one id; a slash kept from the input would make four.
  expect(documentPaths.user('u1/favorites/f1').split('/')).toHaveLength(2);
});

test.each([
  ['+49221', undefined, 'number/+49221'],
  ['*31#', undefined, 'number/*31%23'],
  ['+49221', 'CRM:a/b', 'contact/CRM%3Aa%2Fb'],
  ['anonymous', 'c1', 'anonymous/e1'],
])('the thread of %s with contact %s is %s', (number, contactId, thread) => {
  expect(inboxEventPath('sales', 'e1', number, contactId)).toBe(`/main/channels/sales/inbox/${thread}`);
});

test('the channel is read back from its route', () => {
  expect(getRouteChannelId(routePaths.inbox('a b/c'))).toBe('a b/c');
  expect(getRouteChannelId(routePaths.contacts)).toBeUndefined();
});
