/*
 * Plays calls against a `CallJournal` and checks what it writes into the call's event document:
 * the states of the AI results and the target of a transfer. `answerCall` builds the legs, lets
 * the journal follow Lena's one and answers it. Delayed work is held in a queue, so a test moves
 * the processing on by one `step` at a time instead of waiting. The flags of Lena's documents
 * decide which results appear, and as the tests share one service, flags that one sets are still
 * there for the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Service } from '@/service';
import type { ServiceContext } from '@/service/backEnd';
import { Switchboard } from '@/service/pbx/audio/Switchboard';
import { Call } from '@/service/pbx/calls/Call';
import { CallJournal } from '@/service/pbx/calls/CallJournal';
import { PlayedLeg } from '@/service/pbx/calls/PlayedLeg';
import { startBareService } from './Client';

const switchboard = new Switchboard();
let service: Service;
beforeAll(async () => {
  service = await startBareService();
});
afterAll(() => {
  switchboard.close();
  return service.close();
});

/** A call that Lena has answered; `step` lets the time pass until the service's next piece of work. */
async function answerCall() {
  const { documents } = service;
  const waiting: (() => void)[] = [];
  // The journal gets a context with nothing but the documents and `later`, which the cast hides
  // from the compiler. If the journal comes to need another part of the context, it has to be
  // added here.
  const journal = new CallJournal({
    documents,
    // The delay is ignored and the work queued in the order it was asked for, so the tests need no
    // real or faked time.
    later: (_delayMs, work) => void waiting.push(work),
  } as Partial<ServiceContext> as ServiceContext);
  const own = new PlayedLeg('+494066969150', {});
  const call = new Call(new PlayedLeg('+4940555123', {}), own, switchboard, {});
  // The journal follows the leg before it is answered, so that it can notice the answer.
  journal.follow(own, {
    person: service.people.find(({ uid }) => uid === 'lena-brandt')!,
    channelId: 'werkstatt',
    sessionId: crypto.randomUUID(),
    direction: 'INCOMING',
    ownNumber: own.number,
    remoteNumber: '+4940555123',
  });
  own.answer();
  await own.answered;
  // Reads the document anew on each call, so that a test sees the state after its latest step. It
  // relies on the journal having given the leg its `eventPath`.
  const read = () => documents.get(own.eventPath!)!;
  return {
    own,
    call,
    read,
    hangUp() {
      own.hangUp();
      return own.ended;
    },
    // Takes the oldest piece of work and runs it; with none waiting it does nothing.
    step: () => waiting.shift()?.(),
    // Reduces the documentation to names and states, for example `{ summary: 'loading' }`. An
    // event without documentation gives an empty object.
    statuses: () =>
      Object.fromEntries(
        Object.entries((read().documentation ?? {}) as Record<string, { status: string }>).map(
          ([name, { status }]) => [name, status],
        ),
      ),
  };
}

test('the parts that are switched on pass through their states, and a deleted one stays deleted', async () => {
  // With these two switched off, four parts are left, which the last check lists in full.
  service.documents.update('ExperimentalFlags/lena-brandt', {
    hasCallActionItems: false,
    hasCallSmallTalk: false,
  });
  service.documents.set('SmartAnswersConfigs/lena-brandt/channels/werkstatt', { inboundSetId: 'complaint' });
  const { own, hangUp, step, statuses } = await answerCall();
  await hangUp();
  expect(new Set(Object.values(statuses()))).toEqual(new Set(['waiting']));
  step();
  step();
  expect(statuses()).toMatchObject({ transcription: 'success', summary: 'loading' });
  // The headline is deleted while the summary is still loading, before the step that finishes the
  // parts. That step must not turn `deleted` back into `success`.
  service.documents.update(own.eventPath!, { 'documentation.callHeadline': { status: 'deleted' } });
  step();
  expect(statuses()).toEqual({
    transcription: 'success',
    summary: 'success',
    callHeadline: 'deleted',
    smartAnswers: 'success',
  });
});

test('a call that AI was kept away from gets no results', async () => {
  const { own, hangUp, step, statuses } = await answerCall();
  // Has to be set before hanging up, because the results are planned from the leg's state when the
  // call ends. The summary is then disabled together with the transcription it builds on.
  own.isTranscribed = false;
  await hangUp();
  step();
  expect(statuses()).toEqual({ transcription: 'disabled', summary: 'disabled' });
});

test('a call that was handed over names the channel that got it', async () => {
  const { own, call, hangUp, read } = await answerCall();
  // The number of the target leg is the one that the journal must turn into the channel
  // `beratung`.
  const target = new PlayedLeg('+494066969100', {});
  call.startTransfer(own, target);
  target.answer();
  // Lena's leg goes first, which leaves the caller with the target; the event must then count as
  // resolved. Ending the call afterwards only clears up the other legs.
  await hangUp();
  call.hangUp();
  expect(read()).toMatchObject({
    unresolved: false,
    call: { transferTarget: { type: 'channel', channelId: 'beratung' } },
  });
});

const SWITCHES = [
  ['users', 'hasCallSummary', 'summary'],
  ['FeatureFlags', 'hasCallHeadline', 'callHeadline'],
  ['FeatureFlags', 'hasSmartAnswers', 'smartAnswers'],
  ['ExperimentalFlags', 'hasCallActionItems', 'actionItem'],
  ['ExperimentalFlags', 'hasCallSmallTalk', 'smallTalk'],
];

test.each(SWITCHES)('%s.%s alone brings %s, and nothing without transcripts', async (_, flag, part) => {
  const { documents } = service;
  documents.set('SmartAnswersConfigs/lena-brandt/channels/werkstatt', { inboundSetId: 'complaint' });
  // Writes all five flags for each case and switches on just the one under test, so nothing left
  // from an earlier test or row can add a part.
  for (const [collection, each] of SWITCHES)
    documents.update(`${collection}/lena-brandt`, { [each!]: each === flag });
  for (const hasCallTranscription of [false, true]) {
    documents.update('users/lena-brandt', { hasCallTranscription });
    const { hangUp, statuses } = await answerCall();
    await hangUp();
    // The comparison includes the order: the transcription comes first, then the part. Without
    // transcription the event has no documentation at all, although the flag is on.
    expect(Object.keys(statuses())).toEqual(hasCallTranscription ? ['transcription', part] : []);
  }
});
