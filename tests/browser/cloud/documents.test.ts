/*
 * Runs the Firestore client in a signed-in page against the local cloud pages, and compares its
 * answers with those expected of the real service. The first test writes a few small documents and
 * queries them in many ways; the second takes one document through a chain of writes, each
 * starting from what the last one left. The work happens inside the page, which returns plain
 * values that are compared outside.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startCloudPages } from './startCloudPages';

let pages: Awaited<ReturnType<typeof startCloudPages>>;
let page: Page;
beforeAll(async () => {
  pages = await startCloudPages();
  page = await pages.open();
  await pages.signIn(page, 'Lena Brandt');
});
// The pages are missing if starting them failed, and that error should stay the visible one.
afterAll(() => pages?.close());

test('queries select, order and limit as asked, once and by count', async () => {
  // This function runs in the page, where sdk is a global; variables of the test file can't be
  // reached from it.
  const results = await page.evaluate(async () => {
    const { collection, collectionGroup, doc, documentId, endBefore, limit, limitToLast, or, orderBy } = sdk;
    const { query, startAfter, where, writeBatch, getDocs, getCountFromServer } = sdk;
    const database = sdk.getDatabase();
    const own = doc(database, 'users/lena-brandt');
    // Uneven on purpose: n is a whole number, a fraction or a string, and tags, at and team are
    // missing in places, so that filters meet other types and absent fields.
    const people = {
      a: { n: 1, tags: ['x'], at: new Date(5) },
      b: { n: 2.5, tags: ['x', 'y'], at: new Date(7) },
      c: { n: 3, tags: [], team: 'ü' },
      d: { n: '4' },
    };
    const batch = writeBatch(database);
    for (const [id, data] of Object.entries(people)) batch.set(doc(own, 'people', id), data);
    await batch.commit();
    const all = collection(own, 'people');
    const group = collectionGroup(database, 'member-infos');
    // The ids expected, in order, and the query. A range compares only within one type, so n >= 2
    // leaves out the string in d. Sorting puts strings after numbers, so descending order begins
    // with d, then c with 3 and b with 2.5.
    const cases = [
      ['a b c d', query(all)],
      ['b c', query(all, where('n', '>=', 2))],
      ['a c', query(all, where('n', 'in', [3, 1]))],
      ['a b', query(all, where('tags', 'array-contains', 'x'))],
      ['b d', query(all, where(documentId(), 'in', ['d', 'b', 'none']))],
      ['d c b', query(all, orderBy('n', 'desc'), limit(3))],
      ['c d', query(all, orderBy('n'), limitToLast(2))],
      ['b', query(all, orderBy('n'), startAfter(1), endBefore(3))],
      ['b', query(all, where('at', '>', new Date(5)))],
      ['a c', query(all, or(where('team', '==', 'ü'), where('n', '<', 2)))],
      ['w108 w108', query(group, where('accountId', '==', '4712300'), where('webuserId', '==', 'w108'))],
    ] as const;
    return Promise.all(
      cases.map(async ([expected, asked]) => {
        const { docs, metadata } = await getDocs(asked);
        const { count } = (await getCountFromServer(asked)).data();
        const found = docs.map(({ id }) => id).join(' ');
        // The client keeps what it wrote, so the right documents alone wouldn't prove that the
        // server answered.
        return { expected, found, isFromServer: !metadata.fromCache, count };
      }),
    );
  });
  for (const { expected, ...found } of results) {
    // The count is asked for separately and must agree with the list: a b c d stands for 4.
    expect(found).toEqual({ found: expected, isFromServer: true, count: expected.split(' ').length });
  }
});

test('writes merge, patch, transform and fail as in the cloud', async () => {
  const results = await page.evaluate(async () => {
    const { arrayRemove, arrayUnion, deleteDoc, deleteField, doc, getDocFromServer, increment } = sdk;
    const { runTransaction, setDoc, updateDoc } = sdk;
    const database = sdk.getDatabase();
    const thing = doc(database, 'users/lena-brandt/things/one');
    // Reads b and writes it back plus one, replacing the whole document. Three runs from 5 give 8
    // only if none of them overwrites another's result.
    const raise = () =>
      runTransaction(database, async (transaction) => {
        const { b } = (await transaction.get(thing)).data()!.a;
        transaction.set(thing, { a: { b: b + 1 } });
      });
    // The order matters. After the merge b is 1 and the list is p; the patch then raises b to 2,
    // drops c and adds only q, as p is already there.
    const steps: [string, () => Promise<unknown>][] = [
      ['{"a":{"b":1,"c":2},"list":["p"]}', () => setDoc(thing, { a: { b: 1, c: 2 }, list: ['p'] })],
      ['{"a":{"b":1,"c":2,"d":3},"list":["p"]}', () => setDoc(thing, { a: { d: 3 } }, { merge: true })],
      [
        '{"a":{"b":2,"d":3},"list":["p","q"]}',
        () => updateDoc(thing, { 'a.b': increment(1), 'a.c': deleteField(), list: arrayUnion('p', 'q') }),
      ],
      [
        '{"a":{"b":2.5,"d":3},"list":["q"]}',
        () => updateDoc(thing, { 'a.b': increment(0.5), list: arrayRemove('p') }),
      ],
      [
        '{"a":{"b":5},"odd-key":{"x.y":"日本 🎧"}}',
        () => setDoc(thing, { a: { b: 5 }, 'odd-key': { 'x.y': '日本 🎧' } }),
      ],
      // Of three at once, those that lose the race run again.
      ['{"a":{"b":8}}', () => Promise.all([raise(), raise(), raise()])],
      ['gone', () => deleteDoc(thing)],
      ['not-found', () => updateDoc(thing, { a: 1 })],
      [
        // What stands behind a refused write is sent again and must count once.
        '{"n":1}',
        () => {
          // The refusal is caught here, so the step is judged by the second write. The document
          // was deleted before, so the increment starts from nothing and gives 1; counted twice it
          // would be 2.
          const refused = updateDoc(doc(database, 'users/lena-brandt/things/none'), { a: 1 }).catch(() => {});
          return Promise.all([refused, setDoc(thing, { n: increment(1) }, { merge: true })]);
        },
      ],
      ['permission-denied', () => setDoc(doc(database, 'users/mats-olsen'), {})],
      ['permission-denied', () => getDocFromServer(doc(database, 'Accounts/4498100'))],
      ['permission-denied', () => setDoc(doc(database, 'Plans/FREE'), {})],
    ];
    // The order of fields carries no meaning but would change the JSON text, so keys are sorted at
    // each level. Arrays stay as they are, because their order counts.
    const sorted = (value: unknown): unknown =>
      value?.constructor === Object
        ? Object.fromEntries(
            Object.entries(value)
              .sort()
              .map(([key, item]) => [key, sorted(item)]),
          )
        : value;
    const found: [string, string][] = [];
    for (const [expected, step] of steps) {
      // The second function catches only a failure of the step itself and turns it into its code.
      // A failure while reading back still breaks the test.
      const result = await step().then(
        async () => {
          const snapshot = await getDocFromServer(thing);
          return snapshot.exists() ? JSON.stringify(sorted(snapshot.data())) : 'gone';
        },
        (error) => String(error.code),
      );
      found.push([expected, result]);
    }
    return found;
  });
  for (const [expected, found] of results) expect(found).toBe(expected);
});
