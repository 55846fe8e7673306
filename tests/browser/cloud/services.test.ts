/*
 * Runs the real cloud clients in a browser against the local service: push channels, files,
 * functions, remote configuration, live queries and tokens. The tests share one signed-in page and
 * one service, and run in order. What arrives in a page through callbacks is logged in sdk.seen,
 * which the tests wait on and compare; the first test empties it again for the one that reads its
 * last entry.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { startCloudPages } from './startCloudPages';

const folder = mkdtempSync(join(tmpdir(), 'parlona-'));
let pages: Awaited<ReturnType<typeof startCloudPages>>;
let page: Page;
beforeAll(async () => {
  pages = await startCloudPages({ keepIn: folder });
  page = await pages.open();
  await pages.signIn(page, 'Lena Brandt');
});
// The optional call matters when the start failed and pages was never set: the folder is still
// removed then.
afterAll(async () => {
  await pages?.close();
  rmSync(folder, { recursive: true });
});

test('private push channels open only for those who may listen, and encrypted ones arrive readable', async () => {
  const clients = await page.evaluateHandle(async () => {
    const connect = (key: string, endpoint: string, getToken: () => Promise<string>) =>
      new sdk.Pusher(key, {
        cluster: 'eu',
        wsHost: location.hostname,
        wsPort: Number(location.port),
        forceTLS: false,
        enabledTransports: ['ws'],
        channelAuthorization: {
          endpoint,
          transport: 'ajax',
          // Asks for the token at the moment a channel is authorized, not when the client is
          // built, so a subscription made later doesn't carry an outdated one.
          customHandler: async ({ socketId, channelName }, callback) => {
            const body = new URLSearchParams({ socket_id: socketId, channel_name: channelName });
            const headers = { authorization: `Bearer ${await getToken()}` };
            const response = await fetch(endpoint, { method: 'POST', body, headers });
            if (response.ok) callback(null, await response.json());
            else callback(new Error(`Status ${response.status}`), null);
          },
        },
      });
    const calls = connect('calls', '/gateway/websocket/auth', sdk.getFirebaseIdToken);
    const channels = connect('channels', '/api/pusher/auth', sdk.getAccessToken);
    const follow = (pusher: typeof calls, name: string) =>
      new Promise<void>((resolve) => {
        const channel = pusher.subscribe(name);
        channel.bind('news', (data: unknown) => sdk.seen.push(`${name} ${JSON.stringify(data)}`));
        // Either outcome resolves the promise, so a refused channel is logged and the next one
        // gets its turn, where waiting for success alone would hang.
        const report = (word: string) => () => {
          sdk.seen.push(`${name} ${word}`);
          resolve();
        };
        channel.bind('pusher:subscription_succeeded', report('open'));
        channel.bind('pusher:subscription_error', report('refused'));
      });
    // One after the other, because the test compares the log in order, and answers to parallel
    // subscriptions could arrive in any.
    await follow(calls, 'private-encrypted-lena-brandt');
    await follow(calls, 'private-encrypted-mats-olsen');
    await follow(channels, 'private-beratung');
    await follow(channels, 'private-office');
    // Returned as a handle, so the clients stay alive in the page after this call and can be
    // disconnected when the test ends.
    return [calls, channels];
  });
  // They would subscribe again after a later restart of the service, and report that too.
  onTestFinished(() =>
    clients.evaluate((all) => {
      for (const client of all) client.disconnect();
    }),
  );
  const { push } = pages.service;
  // The result is 1 for the two channels that were opened and 0 for the one whose subscription was
  // refused.
  expect(push.trigger('private-encrypted-lena-brandt', 'news', { from: 'Jürgen 🎧' })).toBe(1);
  expect(push.trigger('private-beratung', 'news', JSON.stringify({ waiting: 2 }))).toBe(1);
  expect(push.trigger('private-encrypted-mats-olsen', 'news', {})).toBe(0);
  // Four subscription outcomes and two messages make six entries; the third trigger adds none.
  await page.waitForFunction(() => sdk.seen.length === 6);
  // Reads and empties the log in one step. The second payload was triggered as a string and
  // arrives as one, which is why its quotes are escaped in the entry.
  expect(await page.evaluate(() => sdk.seen.splice(0))).toEqual([
    'private-encrypted-lena-brandt open',
    'private-encrypted-mats-olsen refused',
    'private-beratung open',
    'private-office refused',
    'private-encrypted-lena-brandt {"from":"Jürgen 🎧"}',
    'private-beratung "{\\"waiting\\":2}"',
  ]);
});

test('files come back as they went, functions answer, and remote configuration is followed live', async () => {
  const files = await page.evaluate(async () => {
    const { getBytes, ref, uploadBytes, uploadBytesResumable } = sdk.storage;
    const storage = await sdk.getCloudStorage();
    const isSame = (buffer: ArrayBuffer, bytes: Uint8Array) =>
      buffer.byteLength === bytes.length &&
      new Uint8Array(buffer).every((byte, index) => byte === bytes[index]);
    // A pattern that shows bytes lost or out of place: byte 36 is 252, byte 37 is 259 % 256 = 3.
    const createBytes = (size: number) => new Uint8Array(size).map((_, index) => (index * 7) % 256);
    // A resumable upload sends files of up to 256 KiB in a single request, so it takes one as
    // large as 700,000 bytes to have it go up in parts.
    const [small, large] = [createBytes(10), createBytes(700_000)];
    const [smallFile, largeFile] = [
      ref(storage, 'files/lena-brandt/small.bin'),
      ref(storage, 'files/lena-brandt/größer.bin'),
    ];
    await uploadBytes(smallFile, small, { contentType: 'audio/x' });
    await uploadBytesResumable(largeFile, large);
    return [
      isSame(await getBytes(smallFile), small),
      isSame(await getBytes(largeFile), large),
      await getBytes(ref(storage, 'files/lena-brandt/none')).catch((error) => error.code),
    ];
  });
  expect(files).toEqual([true, true, 'storage/object-not-found']);

  await page.evaluate(() => sdk.callCloudFunction('writeCallWebRTCStats', { callId: 'c1' }));
  expect(pages.service.functions.callQualityReports).toEqual([{ callId: 'c1' }]);

  // The first wait sees the value the service starts with. The second follows a change that the
  // page was not told to fetch, and the third shows that the value is also kept in local storage,
  // as text.
  await page.evaluate(() => sdk.startRemoteConfig());
  await page.waitForFunction(() => sdk.getRemoteConfigNumber('NEW_ZEL_TRANSFER') === 100);
  pages.service.remoteConfig.set('NEW_ZEL_TRANSFER', '30');
  await page.waitForFunction(() => sdk.getRemoteConfigNumber('NEW_ZEL_TRANSFER') === 30);
  await page.waitForFunction(() => localStorage.getItem('remoteConfig:NEW_ZEL_TRANSFER') === '30');
});

test('two windows follow each other, and the service after a restart', async () => {
  const second = await pages.open();
  // Both windows belong to one browser context, so the second finds the sign-in of the first and
  // never sees the login.
  await second.waitForFunction(() => sdk.isSignedIn);
  const both = [page, second];
  for (const each of both) {
    await each.evaluate(() => {
      const { collection, onSnapshot, query, where } = sdk;
      const calls = collection(sdk.getDatabase(), 'users/lena-brandt/calls');
      // Without includeMetadataChanges, no snapshot would come when only its source changes, say
      // from pending to server, and settle would wait for an entry that is never logged.
      onSnapshot(
        query(calls, where('state', '==', 'ringing')),
        { includeMetadataChanges: true },
        (snapshot) => {
          const { hasPendingWrites, fromCache } = snapshot.metadata;
          const source = hasPendingWrites ? 'pending' : fromCache ? 'cache' : 'server';
          sdk.seen.push(`${snapshot.docs.map(({ id }) => id).join(' ')}/${source}`);
        },
      );
    });
  }
  // Looks at the last entry alone, since any number of cache and pending ones may come before it.
  // With call 1 ringing that is "1/server"; with none ringing it is "/server".
  const settle = (ids: string) =>
    Promise.all(
      both.map((each) => each.waitForFunction((wanted) => sdk.seen.at(-1) === wanted, `${ids}/server`)),
    );
  await settle('');
  const ring = (from: Page, id: string) =>
    from.evaluate((call) => {
      const { doc, setDoc } = sdk;
      // Not awaited: setDoc resolves once the server has confirmed the write, which can't happen
      // while the service is stopped.
      void setDoc(doc(sdk.getDatabase(), `users/lena-brandt/calls/${call}`), { state: 'ringing' });
    }, id);
  await ring(second, '1');
  await settle('1');
  pages.service.documents.update('users/lena-brandt/calls/1', { state: 'ended' });
  await settle('');

  // A write made while the service is away is kept and sent later.
  await pages.stop();
  await ring(page, '2');
  await pages.restart();
  // Call 1 doesn't come back into the result, because the service has kept its ended state over
  // the restart.
  await settle('2');
  expect(pages.service.documents.get('users/lena-brandt/calls/1')).toEqual({ state: 'ended' });
  await second.close();
});

test('a refresh may be refused, and after logging out the old tokens are worth nothing', async () => {
  const ask = () =>
    page.evaluate(async () => {
      // Read once, before the logout, so that the second round of requests sends the very same
      // tokens.
      const tokens = { access: sdk.readTokens()?.accessToken, id: await sdk.getFirebaseIdToken() };
      const status = async (path: string, token = '', method = 'GET') =>
        (await fetch(path, { method, headers: { authorization: `Bearer ${token}` } })).status;
      // Each token is tried where it belongs and, for the first two paths, where the other one
      // does. The last request carries an ID token whose signature has been changed at its end.
      const askAll = async () => [
        await status('/api/v3/acds', tokens.access),
        await status('/api/v3/acds', tokens.id),
        await status('/gateway/auth/firebase-token', tokens.access, 'POST'),
        await status('/gateway/auth/firebase-token', tokens.id, 'POST'),
        await status('/pendrel/contacts.list?limit=1', tokens.id),
        await status('/pendrel/contacts.list?limit=1', `${tokens.id.slice(0, -4)}AAAA`),
      ];
      const before = await askAll();
      await sdk.logout();
      return [before, await askAll()];
    });
  pages.service.login.refusesRefresh = true;
  // With the token in use as second argument, the call has to fetch a new one, which the service
  // refuses now.
  const refused = await page.evaluate(() =>
    sdk.getAccessToken('test', sdk.readTokens()?.accessToken).catch((error) => error.code),
  );
  expect(refused).toBe('SESSION_EXPIRED');
  pages.service.login.refusesRefresh = false;

  // The login server still knows the user and asks nothing.
  await page.evaluate(() => void sdk.startSignIn());
  await page.waitForFunction(() => globalThis.sdk?.isSignedIn);
  expect(await ask()).toEqual([
    [200, 401, 200, 401, 200, 401],
    [401, 401, 401, 401, 401, 401],
  ]);
  await pages.signIn(page, 'Mats Olsen');
  expect(await page.evaluate(() => sdk.getCurrentUid())).toBe('mats-olsen');
  pages.service.login.endSessions('mats-olsen');
  // The first row was asked before the logout, so it is the end of the sessions on the service
  // alone that makes the tokens void.
  expect((await ask())[0]).toEqual([401, 401, 401, 401, 401, 401]);
});
