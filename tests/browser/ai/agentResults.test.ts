/*
 * Takes the list of assistant results and its detail view through sorting, filtering, slow and
 * refused requests, and the loss of rights. The tests run in order on one page and one set of
 * documents: the first opens the list and leaves the Open filter on, and later ones count on what
 * earlier ones marked as done. Documents are changed directly in the service to see that the page
 * follows live, while refuse and hold disturb requests until the function they return is called.
 */
import { expect, test } from 'vitest';
import { LENA } from '../harness';
import { AiDriver, FAILURE } from './AiDriver';

const ai = new AiDriver(LENA);
const WAITING_ROOM = 'AssistantConfigs/empfang/Results/waiting-room';

const rows = () => ai.page.locator('[data-assistant-result]');
const row = (id: string) => ai.page.locator(`[data-assistant-result="${id}"]`);
/**
 * Reads the ids in the order of the page, so toEqual checks the sorting as well. It returns the
 * poll itself, and the caller adds the matcher and awaits it.
 */
const listed = () =>
  expect.poll(() =>
    rows().evaluateAll((all) => all.map((each) => each.getAttribute('data-assistant-result'))),
  );
const detail = () => ai.page.locator('[data-detail-page-layout]');

test('after a refusal the results of both agents list live, sort and filter', async () => {
  const allow = ai.service.requests.refuse('READ AssistantConfigs');
  await ai.go('ai-assistant');
  await ai.button('Try again').waitFor();
  allow();
  await listed().toEqual(['waiting-room', 'flicker', 'chat', 'hung-up', 'abroad']);
  await row('waiting-room').getByText('Ärztehaus Süd').waitFor();
  expect(await ai.findAccessibilityFaults('main')).toEqual([]);

  const byContact = ai.page.locator('main').getByRole('button', { name: 'Contact', exact: true });
  await byContact.click();
  // Compares just two rows: the first click puts hung-up before waiting-room, the second turns
  // them round.
  await listed().toSatisfy((ids: string[]) => ids.indexOf('waiting-room') > ids.indexOf('hung-up'));
  await byContact.click();
  await listed().toSatisfy((ids: string[]) => ids.indexOf('waiting-room') < ids.indexOf('hung-up'));

  await ai.button('Name provided').click();
  await listed().toEqual(['hung-up', 'chat', 'abroad', 'flicker', 'waiting-room']);
  // Moves one result to the done ones behind the page's back. The Open list is left with four,
  // which the next test counts on.
  ai.service.documents.update('AssistantConfigs/service/Results/abroad', { state: 'DONE' });
  await ai.button('Done').click();
  await listed().toEqual(['broken-glass', 'abroad', 'gallery']);
  await ai.button('Open').click();
});

test('of many results only those in view are drawn', async () => {
  const { documents } = ai.service;
  const paths = Array.from({ length: 300 }, (_, index) => `AssistantConfigs/empfang/Results/many-${index}`);
  const result = documents.get(WAITING_ROOM)!;
  // The 300 copies and the four open results make 304, the size that the list reports although
  // fewer than 30 rows are in the page.
  for (const path of paths) documents.set(path, { ...result, createdAt: new Date(0) });
  await ai.page.locator('[aria-setsize="304"]').first().waitFor();
  expect(await rows().count()).toBeLessThan(30);
  // The wheel acts on what lies under the pointer, so the pointer has to be over the list first.
  await ai.page.locator('[data-assistant-result]').last().hover();
  await ai.page.mouse.wheel(0, 100_000);
  await ai.page.locator('[aria-posinset="304"]').waitFor();
  for (const path of paths) documents.delete(path);
  await listed().toHaveLength(4);
});

test("the next caller gets neither the last one's slow transcript nor their note", async () => {
  // Holds the transcript of the first result only. The second one's loads meanwhile, and the late
  // answer then arrives while the wrong caller is open.
  const release = ai.service.requests.hold('GET /v0/b/ride-rivaravur-ududozoruze/o/transcripts%2Fempfang');
  await row('waiting-room').click();
  await ai.field('Write a note').fill('Call back at noon');
  expect(await detail().textContent()).not.toContain('blendfreie');
  await row('flicker').click();
  await detail().getByText('sobald man sie dimmt').waitFor();
  release();
  // The note was never sent by hand: changing rows has to store it, and with the result it was
  // written for.
  await ai.stored(WAITING_ROOM).toMatchObject({ note: { content: '<p>Call back at noon</p>' } });
  expect(await detail().textContent()).not.toMatch(/blendfreie|at noon/);
  await ai.page.keyboard.press('Escape');
  await detail().waitFor({ state: 'detached' });
});

test('refused feedback keeps its comment, and done is said only when it is so', async () => {
  const { requests } = ai.service;
  await row('waiting-room').click();
  await detail().getByRole('button', { name: 'Playbook' }).click();
  await ai.page.getByRole('menuitem', { name: 'Termin' }).click();
  await detail().getByText('Termin', { exact: true }).waitFor();

  const allowFeedback = requests.refuse('POST /agent-api/', 500);
  await ai.button('Bad').click();
  await ai.field('What can we do better?').fill('Too short');
  await ai.button('Send').click();
  await ai.seeSnackbar(FAILURE);
  allowFeedback();
  // The comment is not typed again, so the stored text proves that the form kept it through the
  // refusal.
  await ai.button('Send').click();
  await ai.stored(WAITING_ROOM).toMatchObject({ feedback: { rating: 0, comment: 'Too short' } });
  await ai.text('Are you satisfied').waitFor({ state: 'detached' });

  const allowWriting = requests.refuse('WRITE AssistantConfigs');
  await ai.button('Mark as done').click();
  await ai.seeSnackbar(FAILURE);
  // Comes after the failure notice, when the outcome is known; earlier, a missing message would
  // prove nothing.
  expect(await ai.text('marked as done').count()).toBe(0);
  allowWriting();
  await ai.button('Mark as done').click();
  await ai.text('marked as done').waitFor();
  await detail().waitFor({ state: 'detached' });
  await row('waiting-room').waitFor({ state: 'detached' });
});

test('rights that are taken away take transcript, results and open detail with them', async () => {
  const { documents } = ai.service;
  await row('flicker').click();
  await detail().getByText('sobald man sie dimmt').waitFor();
  documents.update('users/lena-brandt', { canSeeAssistantTranscripts: false });
  await detail().getByText('sobald man sie dimmt').waitFor({ state: 'detached' });
  documents.update('users/lena-brandt', { assistantIds: ['empfang'] });
  // Only chat is left: flicker belongs to the other agent, and waiting-room was marked as done by
  // the test before.
  await listed().toEqual(['chat']);
  await detail().waitFor({ state: 'detached' });
});
