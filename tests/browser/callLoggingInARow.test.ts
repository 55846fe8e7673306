/*
 * Takes thirty calls one after the other while the CRM's requests are delayed and some of them
 * refused, and checks that each note arrives once and unchanged. Every round types a note across
 * the hang-up and then ends it in one of three ways. `typed` collects what is expected, and only
 * after the last round is it compared with the entries and tasks in the service. Both the agent
 * and the app are shared by the whole file.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createRandom } from '@/service/demo/random';
import { type Agent, DRAFT_EDITS, startAgent, type TakenCall } from './callLogging/Agent';
import { zel } from './calls/pbxs';
import type { RunningApp } from './harness';

const CALLS = 30;
/**
 * Forty minutes on a slow CPU and ten otherwise, for the test as a whole.
 */
const LIMIT_MS = process.env.SLOW_CPU ? 2_400_000 : 600_000;
const ENDINGS = ['push key', 'dialog', 'next call'] as const;

let app: RunningApp;
let agent: Agent;
beforeAll(async () => {
  ({ app, agent } = await startAgent(zel, { reviewsEveryCall: true }));
  await app.page.emulateMedia({ reducedMotion: 'reduce' });
});
afterAll(() => app.close());

test('thirty calls in a row reach a slow and unreliable CRM once each, as they were typed', {
  timeout: LIMIT_MS,
}, async () => {
  const { page, service } = app;
  // The argument is fixed, and the order of the draws below is part of the scenario: an added or
  // moved draw changes the rounds after it.
  const random = createRandom(16);
  const typed: { call: TakenCall; note: string; hasTask: boolean }[] = [];
  const retries = page.getByRole('button', { name: 'Try again' });
  const isThrough = (call: TakenCall) => agent.entriesOf(call).length > 0;

  for (let number = 1; number <= CALLS; number++) {
    const endDelay = service.requests.delay('POST /pendrel/', random.below(600));
    const isRefused = random.chance(0.3);
    const hasTask = random.chance(0.3);
    // The last call has no successor that could end its log, so it always takes the push key.
    const ending = number === CALLS ? 'push key' : random.pick(ENDINGS);
    const call = await agent.takeCall();
    // Begins after the call was taken, so it meets the requests of the log and not those of the
    // ringing. The delay above covers both.
    const endRefusal = isRefused
      ? service.requests.refuse(random.pick([DRAFT_EDITS, 'POST /pendrel/']))
      : undefined;

    await agent.openLog(call);
    if (hasTask) {
      await agent.choose('Type', 'To-do');
      await agent.log.getByLabel('Subject').fill(`Task ${number}`);
      // Filling in the subject moved the focus there; without this click the keyboard would type
      // the note into the task.
      await agent.note.click();
    }
    await page.keyboard.type(`Call ${number} before`);
    // The hang-up falls between two halves of one sentence, so a log that loses text or focus when
    // the call ends shows up in the compared note.
    call.caller.hangUp();
    await page.keyboard.type(' and aft');
    await agent.pushButton.waitFor();
    typed.push({ call, note: `<p>Call ${number} before and aft</p>`, hasTask });

    if (ending === 'push key') await page.keyboard.press('Control+Enter');
    if (ending === 'dialog') {
      await agent.log.getByRole('button', { name: 'Close', exact: true }).click();
      await page.getByRole('dialog').getByRole('button', { name: 'Save & close' }).click();
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    }
    // The failure has to be visible before the refusal is lifted, or the push might get through
    // and nothing would have been refused.
    if (isRefused && ending === 'push key') {
      await page.getByText('Data could not be saved.', { exact: true }).first().waitFor();
    }
    if (isRefused && ending === 'dialog') await page.getByText(`Call Log (${call.name})`).waitFor();
    endRefusal?.();
    endDelay();
  }

  // What was refused is still on the screen, or its snackbar offers another try.
  await expect
    .poll(
      async () => {
        // The button may vanish between the count and the click, so a failed click is ignored and
        // the next poll tries again.
        if (await agent.pushButton.count())
          await agent.pushButton.dispatchEvent('click', {}, { timeout: 500 }).catch(() => {});
        await retries.evaluateAll((buttons) => buttons.map((button) => (button as HTMLElement).click()));
        // Returns the notes that are still missing, so that a timeout names them.
        return typed.filter(({ call }) => !isThrough(call)).map(({ note }) => note);
      },
      { interval: 500 },
    )
    .toEqual([]);

  const { crms } = service.pendrel;
  // Compares whole lists: a second entry for a call fails just as a missing one does, and so does
  // a note filed under another contact.
  expect(typed.map(({ call }) => agent.entriesOf(call).map(({ entity, note }) => [entity.id, note]))).toEqual(
    typed.map(({ call, note }) => [[call.contact.id, note]]),
  );
  expect(crms.callEntries()).toHaveLength(CALLS);
  // Tasks are polled because an entry may be there before its task. Index 0 stands for call 1,
  // hence `Task ${index + 1}`.
  await expect
    .poll(() => typed.map(({ call }) => crms.tasks(call.sessionId).map(({ title }) => title)))
    .toEqual(typed.map(({ hasTask }, index) => (hasTask ? [`Task ${index + 1}`] : [])));
});
