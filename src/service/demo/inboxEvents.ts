import type { DorixContact } from '@/renderer/data';
import type { DemoChannel } from './channels';
import { getContacts, homeOf } from './contacts';
import { CONVERSATIONS, type Conversation, VOICEMAILS } from './conversations';
import { NORDHAUS } from './people';
import { createRandom, type Random } from './random';
import type { InboxEventRecord } from './records';
import { toTimestamp } from './time';

type Call = InboxEventRecord['call'];
type Documentation = NonNullable<InboxEventRecord['documentation']>;
type Outcome = Pick<Call, 'direction' | 'state' | 'terminatedReason'> & {
  forwardingInfo?: Call['forwardingInfo'];
};

const MINUTE_MS = 60_000;
const OPENS_AT = 8;
const CLOSES_AT = 18;

/** Steps back from one call to the one before, over nights and weekends. */
function stepBack(ms: number, minutes: number): number {
  const time = new Date(ms - minutes * MINUTE_MS);
  while (time.getHours() < OPENS_AT || time.getHours() >= CLOSES_AT || time.getDay() % 6 === 0) {
    if (time.getHours() < OPENS_AT || time.getDay() % 6 === 0) time.setDate(time.getDate() - 1);
    time.setHours(CLOSES_AT - 1, 59 - (minutes % 40));
  }
  return time.getTime();
}

const ANSWERED_IN: Outcome = { direction: 'INCOMING', state: 'FINISHED', terminatedReason: 'HANGUP' };
const ANSWERED_OUT: Outcome = { direction: 'OUTGOING', state: 'FINISHED', terminatedReason: 'HANGUP' };
const MISSED: Outcome = { direction: 'INCOMING', state: 'MISSED', terminatedReason: 'CANCELLED' };
const VOICEMAIL: Outcome = { ...MISSED, forwardingInfo: { type: 'VOICEMAIL', target: 'voicemail' } };

const outgoing = (state: Call['state'], terminatedReason: Call['terminatedReason']): Outcome => ({
  direction: 'OUTGOING',
  state,
  terminatedReason,
});
const forwarded = (type: NonNullable<Call['forwardingInfo']>['type'], target: string): Outcome => ({
  ...MISSED,
  forwardingInfo: { type, target },
});

/** How the calls that nobody answered ended. */
const RARE: readonly Outcome[] = [
  { direction: 'INCOMING', state: 'REJECTED', terminatedReason: 'DECLINED' },
  { direction: 'INCOMING', state: 'REJECTED', terminatedReason: 'BUSY_HERE' },
  { direction: 'INCOMING', state: 'FINISHED', terminatedReason: 'ACCEPTED_ELSEWHERE' },
  outgoing('MISSED', 'CANCELLED'),
  outgoing('MISSED', 'CANCELLED'),
  outgoing('REJECTED', 'BUSY_HERE'),
  outgoing('REJECTED', 'NOT_FOUND'),
  outgoing('MISSED', 'TEMPORARILY_UNAVAILABLE'),
  outgoing('REJECTED', 'TERMINATED'),
  forwarded('PHONENUMBER', '493023125042'),
  forwarded('AI_AGENT', 'assistant'),
  forwarded('ANNOUNCEMENT', 'closed'),
];

function pickOutcome(random: Random): Outcome {
  const dice = random.next();
  if (dice < 0.36) return ANSWERED_IN;
  if (dice < 0.62) return ANSWERED_OUT;
  if (dice < 0.76) return MISSED;
  return dice < 0.84 ? VOICEMAIL : random.pick(RARE);
}

const createWaveform = (random: Random) =>
  Array.from({ length: 80 }, (_, index) => {
    const breath = Math.abs(Math.sin(index / 6));
    return Math.round((0.1 + 0.9 * breath * random.next()) * 100) / 100;
  });

const describeAudio = (random: Random, duration: number) => ({
  status: 'processed' as const,
  waveform: createWaveform(random),
  duration,
});

function describeConversation(random: Random, conversation: Conversation, seconds: number): Documentation {
  const { headline, topics, summary, keyPoints, turns, smallTalk, todos } = conversation;
  const turnMs = (seconds * 1000) / turns.length;
  return {
    callHeadline: { status: 'success', headline },
    summary: { status: 'success', topics, text: summary, keyPoints },
    transcription: {
      status: 'success',
      items: turns.map((text, index) => ({
        speaker: index % 2 ? 0 : 1,
        startTime: Math.round(index * turnMs),
        endTime: Math.round((index + 0.9) * turnMs),
        text,
        sentiment: Math.round((random.next() * 2 - 0.6) * 10) / 10,
      })),
    },
    smallTalk: {
      status: 'success',
      items: smallTalk ? [{ id: 'small-talk-1', ...smallTalk, pinned: false, dismissed: false }] : [],
    },
    actionItem: {
      status: 'success',
      items: (todos ?? []).map((text, index) => ({
        id: `todo-${index + 1}`,
        text,
        checked: random.chance(0.3),
      })),
    },
  };
}

const UNFINISHED = ['waiting', 'loading', 'error', 'disabled', 'deleted'] as const;

/** Most conversations were understood; of the others, each state occurs. */
function document(
  random: Random,
  outcome: Outcome,
  seconds: number,
  accountId: string,
): Documentation | undefined {
  if (outcome.forwardingInfo?.type === 'VOICEMAIL') {
    return {
      voicemail: {
        visual: describeAudio(random, random.below(40) + 8),
        transcription: { status: 'processed', text: random.pick(VOICEMAILS) },
      },
    };
  }
  if (!seconds) return undefined;
  const audio = random.chance(0.4) ? { status: 'success' as const } : undefined;
  const isZel = accountId === NORDHAUS.accountId;
  const recording = audio && {
    [isZel ? random.pick(['manualRecording', 'automaticRecording']) : 'recording']: audio,
  };
  if (random.chance(0.7)) {
    return {
      ...describeConversation(random, random.pick(CONVERSATIONS[homeOf(accountId)]), seconds),
      ...recording,
    };
  }
  const status = random.pick(UNFINISHED);
  return { summary: { status }, transcription: { status }, callHeadline: { status }, ...recording };
}

function pickNumber(random: Random, regulars: readonly DorixContact[], accountId: string): string {
  const dice = random.next();
  if (dice < 0.03) return 'anonymous';
  const unknown = homeOf(accountId) === 'DE' ? '4989999987' : '4411349607';
  if (dice < 0.12) return `${unknown}${String(random.below(100)).padStart(2, '0')}`;
  return random.pick(regulars).phoneNumbers[0]!.e164.replace('+', '');
}

const TRANSFER_TARGETS: readonly NonNullable<Call['transferTarget']>[] = [
  { type: 'external', remotePhoneNumber: '493023125077' },
  { type: 'channel', channelId: 'werkstatt', remotePhoneNumber: '494066969150' },
  { type: 'mobile', extensionId: 'sim-w102', remotePhoneNumber: '491713920099' },
  { type: 'register', extensionId: 'extension-w102', remotePhoneNumber: '102' },
];

const createId = (random: Random) =>
  [8, 4, 4, 4, 12]
    .map((length) => Array.from({ length }, () => random.below(16).toString(16)).join(''))
    .join('-');

/** The last weeks of a channel, newest first. */
export function createInboxEvents({
  id,
  accountId,
  record,
  calls,
  openCalls,
}: DemoChannel): Record<string, InboxEventRecord> {
  const random = createRandom([...id].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 17) | 0);
  const contacts = getContacts(accountId).filter(
    ({ isTeam, phoneNumbers }) => !isTeam && phoneNumbers.length,
  );
  // People call again, so that their threads have something to tell.
  const regulars = Array.from({ length: Math.ceil(calls / 3) }, () => random.pick(contacts));
  const events: Record<string, InboxEventRecord> = {};
  let startedAt = Date.now();
  let openLeft = openCalls;
  for (let index = 0; index < calls; index++) {
    startedAt = stepBack(startedAt, 4 + random.below(index < 12 ? 35 : 160));
    const outcome = pickOutcome(random);
    const isEstablished = outcome.terminatedReason === 'HANGUP';
    const ringMs = 4000 + random.below(18_000);
    const seconds = isEstablished ? 25 + Math.round(random.next() ** 2 * 900) : 0;
    const isOpen = openLeft > 0 && outcome.direction === 'INCOMING' && outcome.state === 'MISSED';
    if (isOpen) openLeft--;
    const sessionId = createId(random);
    events[sessionId] = {
      call: {
        ...outcome,
        sessionId,
        onPhoneNumber: record.phoneNumbers?.[0] ?? 'anonymous',
        remotePhoneNumber: pickNumber(random, regulars, accountId),
        startedAt: toTimestamp(startedAt),
        establishedAt: isEstablished ? toTimestamp(startedAt + ringMs) : null,
        terminatedAt: toTimestamp(startedAt + ringMs + seconds * 1000),
        transferTarget: isEstablished && random.chance(0.06) ? random.pick(TRANSFER_TARGETS) : null,
      },
      documentation: document(random, outcome, seconds, accountId),
      unresolved: isOpen,
      owner: isEstablished || outcome.direction === 'OUTGOING' ? random.pick(record.members) : null,
    };
  }
  return events;
}
