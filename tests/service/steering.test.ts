/*
 * Holds and refuses requests from outside to check the moments between sending and taking effect.
 * The tests share one service and one client, so what one changes stays for the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Service } from '@/service';
import { Client, queryOf, startBareService } from './Client';

let service: Service;
let lena: Client;
beforeAll(async () => {
  service = await startBareService();
  lena = await Client.signIn(service, 'lena-brandt');
});
afterAll(() => service.close());

test('a held write is seen at once and takes effect when it is released', async () => {
  const { requests, documents } = service;
  const release = requests.hold('WRITE users/lena-brandt');
  // Not awaited yet, as it can't finish before the release.
  const writing = lena.update('users/lena-brandt', { isDnd: true });
  await expect.poll(() => requests.received('WRITE users/')).toMatchObject([{ body: { isDnd: true } }]);
  expect(documents.get('users/lena-brandt')?.isDnd).toBe(false);
  release();
  await writing;
  expect(documents.get('users/lena-brandt')?.isDnd).toBe(true);
});

test('a held request can still be refused, and so can a listener', async () => {
  const { requests } = service;
  const release = requests.hold('POST /gateway/feedback');
  const sending = lena.ask('POST /gateway/feedback', { text: 'Hello' });
  await expect.poll(() => requests.received('/gateway/feedback')).toHaveLength(1);
  // Refused after it has arrived but before its release, so the refusal has to be looked up on
  // release. The empty feedback below shows that the route never ran.
  requests.refuse('/gateway/feedback', 503);
  release();
  expect((await sending).status).toBe(503);
  expect(service.gateway.feedback).toEqual([]);

  requests.refuse('READ users/lena-brandt/favorites');
  await expect.poll(await lena.listen(queryOf('users/lena-brandt/favorites'))).toContain('PERMISSION_DENIED');
});
