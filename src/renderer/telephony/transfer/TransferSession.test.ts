/*
 * Drives a `TransferSession` against a hand-made PBX and push channel, and the classic client
 * against a list of recorded tones. A test decides when the start request is answered and when an
 * event arrives, so either can come first. What the session emits lands in `heard`, what it asks
 * of the PBX in `stopped` and `changed`. Time is faked, so limits of several seconds pass at once.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { createClassicTransferClient } from './classicTransferClient';
import type { TransferClient } from './TransferClient';
import { TransferSession } from './TransferSession';

/**
 * Leaves out `internalNumber` and `id`, which the event schema turns into null instead of refusing
 * the event.
 */
const party = (role: string, number: string | null = '4940123') => ({ role, number });
const createEvent = (transferId: string, fields: object) => ({
  callSid: 'call',
  transferId,
  accountId: '4712300',
  timestamp: 1,
  transferType: 'ATTENDED',
  transferOrigin: 'SOFTWARE',
  ...fields,
});

/** The push channel and the PBX behind it. */
function createPbx() {
  const handlers = new Map<string, (payload: unknown) => void>();
  // The promise below runs its callback at once, so the real resolver has replaced this no-op
  // before the returned object copies it.
  let answerStart = (_transferId: string) => {};
  const startAnswer = new Promise<string>((resolve) => {
    answerStart = resolve;
  });
  const stopped: string[] = [];
  const changed: string[] = [];
  const client: TransferClient = {
    type: 'zel',
    startTransfer: () => startAnswer,
    stopTransfer: async (_sessionId, transferId) => void stopped.push(transferId),
    switchActiveLine: async (_sessionId, transferId) => void changed.push(transferId),
    startConference: async (_sessionId, transferId) => void changed.push(transferId),
  };
  const channel = {
    bind: (name: string, handler: (payload: unknown) => void) => handlers.set(name, handler),
    unbind: (name: string) => handlers.delete(name),
  };
  return {
    client,
    channel: channel as never,
    answerStart,
    stopped,
    changed,
    // Calls the session's handler synchronously, so a test can check `heard` right after it,
    // without awaiting anything.
    reports: (name: string, transferId: string, fields: object) =>
      handlers.get(name)?.(createEvent(transferId, fields)),
  };
}

let pbx: ReturnType<typeof createPbx>;
let session: TransferSession;
let heard: string[];

beforeEach(() => {
  // Fakes `Date` too, by which the session judges the age of held events.
  vi.useFakeTimers();
  pbx = createPbx();
  heard = [];
  session = new TransferSession({
    sessionId: 'rez-1',
    ownPhoneNumber: '+494066969100',
    channelId: 'sales',
    phoneNumberRegion: 'DE',
    client: pbx.client,
    channel: pbx.channel,
  });
  session.on('TransferTargetAnswered', ({ target }) => heard.push(`answered ${target.number}`));
  session.on('TransferFailed', ({ reason }) => heard.push(reason));
  session.on('TransferFinished', ({ reason }) => heard.push(reason));
});
afterEach(() => vi.useRealTimers());

// While the start request is open, 'real' differs from 'made-up' and is held back. The answer
// makes 'real' the active id and replays both events before `startTransfer` resolves; the failure
// then clears the id.
test('events that overtake the answer to the start request are heard after it', async () => {
  const started = session.startTransfer('made-up', '+4940555');
  pbx.reports('TransferTargetAnswered', 'real', { target: party('TARGET') });
  pbx.reports('TransferFailed', 'real', { reason: 'TARGET_BUSY' });
  expect(heard).toEqual([]);
  pbx.answerStart('real');
  await started;
  expect(heard).toEqual(['answered +4940123', 'TARGET_BUSY']);
  expect(session.transferId).toBeUndefined();
});

// The stop clears the active id at once but waits for the answer, as 'made-up' means nothing to
// this PBX. 'real' stays a known id, so its end is still heard.
test('aborting while the transfer still starts stops it as soon as it has an id', async () => {
  void session.startTransfer('made-up', '+4940555');
  const stopped = session.stopTransfer();
  expect(pbx.stopped).toEqual([]);
  pbx.answerStart('real');
  await stopped;
  expect(pbx.stopped).toEqual(['real']);
  pbx.reports('TransferFinished', 'real', { reason: 'ABORTED', connectedParticipants: [] });
  expect(heard).toEqual(['ABORTED']);
});

test('whoever leaves while the PBX doesn’t start the transfer keeps the first party', async () => {
  // The rejection needs its handler before the clock moves, or it would count as unhandled.
  const failed = expect(session.startTransfer('made-up', '+4940555')).rejects.toThrow();
  const settled = session.whenSettled();
  await vi.advanceTimersByTimeAsync(10_000);
  await failed;
  expect(await settled).toBe(false);
  // The session gave up after ten seconds, yet a transfer that begins afterwards has to be stopped
  // under its late id.
  pbx.answerStart('late');
  await vi.advanceTimersByTimeAsync(0);
  expect(pbx.stopped).toEqual(['late']);
});

test('swapping the lines and joining them wait until the transfer has an id', async () => {
  void session.startTransfer('made-up', '+4940555');
  // Both calls read the id only after their wait; read earlier, it would be 'made-up'.
  const changes = [session.switchActiveLine(true), session.startConference()];
  pbx.answerStart('real');
  await Promise.all(changes);
  expect(pbx.changed).toEqual(['real', 'real']);
});

test('the snapshot of an incoming transfer is applied before the newer events', () => {
  pbx.reports('TransferFinished', 'offered', { reason: 'COMPLETED', connectedParticipants: [] });
  session.initializeFromMetadata('offered', 'TARGET', () => heard.push('snapshot'));
  expect(heard).toEqual(['snapshot', 'COMPLETED']);
});

test('of the events held back only the last twenty of the last five seconds count', () => {
  const answer = (number: number) =>
    pbx.reports('TransferTargetAnswered', 'offered', { target: party('TARGET', String(number)) });
  answer(1);
  // One millisecond beyond the lifetime of 5000, so number 1 is too old to be replayed.
  vi.advanceTimersByTime(5001);
  for (let number = 101; number <= 125; number++) answer(number);
  session.initializeFromMetadata('offered', 'TARGET');
  expect(heard).toHaveLength(20);
  // 25 events came in, 101 to 125; the last 20 begin with 106.
  expect(heard[0]).toBe('answered 106');
});

test('events of other transfers and malformed ones are dropped, a missing number is a withheld one', () => {
  session.initializeFromMetadata('offered', 'TARGET');
  // With an active transfer and no open start request, an event for another id is skipped, not
  // held.
  pbx.reports('TransferFailed', 'other', { reason: 'TIMEOUT' });
  // The role isn't in the schema's enum, so the whole event fails validation.
  pbx.reports('TransferTargetAnswered', 'offered', { target: party('STRANGER') });
  pbx.reports('TransferTargetAnswered', 'offered', { target: party('TARGET', null) });
  expect(heard).toEqual(['answered suppressed']);
});

describe('the classic PBX', () => {
  const keys: string[] = [];
  const client = createClassicTransferClient(
    async (key) => void keys.push(key),
    () => {},
  );
  const start = () => client.startTransfer({ transferId: 't', sessionId: 's', targetNumber: '+4930123' });

  // Empties the array in place, because the client shared by these tests writes to this very one.
  beforeEach(() => void keys.splice(0));

  // `startTransfer` resolves after the code alone; the number follows on its own timer, with '+'
  // turned into '00' and '#' at its end.
  test('takes the number two seconds after the code', async () => {
    expect(await start()).toBe('t');
    await vi.advanceTimersByTimeAsync(1999);
    expect(keys.join('')).toBe('*3');
    await vi.advanceTimersByTimeAsync(1);
    expect(keys.join('')).toBe('*3004930123#');
  });

  // The stop aborts the pending wait before it sends its own code, so even five seconds later no
  // digits follow.
  test('isn’t sent the number of a transfer that was aborted meanwhile', async () => {
    await start();
    await client.stopTransfer('s', 't');
    await vi.advanceTimersByTimeAsync(5000);
    expect(keys.join('')).toBe('*3*8');
  });
});
