/*
 * Calls the app's store functions in a signed-in page and then reads the documents in the
 * service's database, so that the tests see what was really stored. They share one service, and
 * documents left by one test are still there in the next.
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
afterAll(() => pages?.close());

const read = (path: string) => pages.service.documents.get(path);

test('a header taken off a webhook is gone, and fields that were not given stay', async () => {
  const path = 'AccountSettings/4712300/webhooks/hook';
  const url = 'https://hooks.test';
  pages.service.documents.set(path, {
    url,
    method: 'POST',
    headers: { Authorization: 'old', 'X-Team': 'sales' },
  });
  // The headers are replaced as a whole. Merging them key by key would leave the old Authorization
  // in place, while url and method, which are not given, have to stay.
  await page.evaluate(() => sdk.setWebhookConfig('4712300', 'hook', { headers: { 'X-Team': 'sales' } }));
  expect(read(path)).toEqual({ url, method: 'POST', headers: { 'X-Team': 'sales' } });
  // A field that is given as undefined is removed, unlike one that is left out.
  await page.evaluate(() => sdk.setWebhookConfig('4712300', 'hook', { headers: undefined }));
  expect(read(path)).toEqual({ url, method: 'POST' });
});

test('a sender number changes for its webuser alone', async () => {
  const path = 'Accounts/4712300/channels/studio';
  pages.service.documents.set(path, { name: 'Studio', senderNumbers: { w101: '1', w102: '2' } });
  // The number is typed as one would dial it in Germany and stored with the country code but no
  // plus: 040 66969100 becomes 494066969100.
  await page.evaluate(() => sdk.setChannelSenderNumber('4712300', 'studio', 'w101', '040 66969100', 'DE'));
  expect(read(path)).toEqual({ name: 'Studio', senderNumbers: { w101: '494066969100', w102: '2' } });
});

test('a new set of smart answers keeps its times', async () => {
  const id = await page.evaluate(() => {
    // Sixty seconds have to come out as a date of 60,000 milliseconds, also inside the array of
    // questions, and not as a plain object with seconds in it.
    const createdAt = new sdk.records.Timestamp(60, 0);
    const questions = [{ id: 'a', question: 'Budget?', createdAt }];
    return sdk.createSmartAnswersSet('lena-brandt', { title: 'First call', questions, createdAt });
  });
  expect(read(`SmartAnswersConfigs/lena-brandt/sets/${id}`)).toMatchObject({
    createdAt: new Date(60_000),
    questions: [{ createdAt: new Date(60_000) }],
  });
});

test('a set of smart answers takes its references along, and loses its blank questions', async () => {
  const root = 'SmartAnswersConfigs/lena-brandt';
  const question = (id: string, text: string) => ({ id, question: text, createdAt: new Date(0) });
  const { documents } = pages.service;
  // Clears away the set of the test before, since the title expected below leaves room for two
  // sets at most.
  for (const { id } of documents.list(`${root}/sets`)) documents.delete(`${root}/sets/${id}`);
  documents.set(`${root}/sets/real`, {
    title: ' ',
    questions: [question('a', 'Budget?'), question('b', ' ')],
  });
  documents.set(`${root}/sets/blank`, { title: 'Blank', questions: [question('c', '')] });
  documents.set(`${root}/channels/one`, { inboundSetId: 'blank', outboundSetId: 'real' });
  documents.set(`${root}/channels/two`, { inboundSetId: 'blank', outboundSetId: 'blank' });

  // The three run at once, so the blank set may or may not be gone when the other gets its title;
  // hence #1 or #2.
  const deleted = await page.evaluate(() =>
    Promise.all(['real', 'blank', 'missing'].map((id) => sdk.cleanUpSmartAnswersSet('lena-brandt', id))),
  );
  // The answer tells whether the set was deleted. One that keeps a question is not, and one that
  // doesn't exist is no error.
  expect(deleted).toEqual([false, true, false]);
  expect(read(`${root}/sets/blank`)).toBeUndefined();
  expect(read(`${root}/sets/real`)).toMatchObject({
    title: expect.stringMatching(/^Question set #[12]$/),
    questions: [{ question: 'Budget?' }],
  });
  expect(read(`${root}/channels/one`)).toEqual({ outboundSetId: 'real' });
  expect(read(`${root}/channels/two`)).toEqual({});
});

test('what is typed into a set again while it is cleaned up stays', async () => {
  const path = 'SmartAnswersConfigs/lena-brandt/sets/reopened';
  const { documents, requests } = pages.service;
  const ask = (...texts: string[]) => texts.map((question) => ({ question }));
  documents.set(path, { title: 'Reopened', questions: ask('Budget?', '') });
  const release = requests.hold(`WRITE ${path}`);
  const cleaned = page.evaluate(() => sdk.cleanUpSmartAnswersSet('lena-brandt', 'reopened'));
  // The clean-up has now read the set and decided what to write, but its write is still held. The
  // update that follows makes that decision outdated, and after the release it must not remove the
  // second question.
  await expect.poll(() => requests.received(`WRITE ${path}`)).toHaveLength(1);
  documents.update(path, { questions: ask('Budget?', 'Deadline?') });
  release();
  await cleaned;
  expect(read(path)).toMatchObject({ questions: ask('Budget?', 'Deadline?') });
});
