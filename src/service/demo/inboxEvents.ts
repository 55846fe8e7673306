/*
 * Invents the call history of a channel, from the newest call back into the past.
 * createInboxEvents draws an outcome for each call, and the length, owner and documentation depend
 * on it: an answered call gets a talk, a voicemail its audio and transcription. One random source,
 * seeded from the channel id, is handed through the helpers, which consume it in turn. An added or
 * moved draw therefore shifts what comes after it, including the rare kinds that the test expects
 * to find.
 */
import type { DorixContact } from '@/renderer/data';
import type { DemoChannel } from './channels';
import { getContacts, homeOf } from './contacts';
import { CONVERSATIONS, VOICEMAILS } from './conversations';
import { answerQuestions, describeConversation } from './documentation';
import { COLLEAGUES, NORDHAUS } from './people';
import { createRandom, type Random } from './random';
import type { InboxEventRecord } from './records';
import { MINUTE_MS, toTimestamp } from './time';
import { SMART_ANSWERS_SETS } from './userData';

type Call = InboxEventRecord['call'];
type Documentation = NonNullable<InboxEventRecord['documentation']>;
type Outcome = Pick<Call, 'direction' | 'state' | 'terminatedReason'> & {
  forwardingInfo?: Call['forwardingInfo'];
};

const RECENT_CALLS = 4;
const OPENS_AT = 8;
const CLOSES_AT = 18;

/** Steps back from one call to the one before, over nights and weekends. */
function stepBack(ms: number, minutes: number): number {
  const time = new Date(ms - minutes * MINUTE_MS);
  // Sunday (0) and Saturday (6) both leave 0 here, and hours are local time. 30 minutes back from
  // Monday 8:10 is 7:40, before opening, so the loop goes to Sunday 17:29, then Saturday 17:29,
  // and ends on Friday 17:29.
  while (time.getHours() < OPENS_AT || time.getHours() >= CLOSES_AT || time.getDay() % 6 === 0) {
    // A time after closing on a weekday keeps its date, since the last working hour of that day is
    // already earlier.
    if (time.getHours() < OPENS_AT || time.getDay() % 6 === 0) time.setDate(time.getDate() - 1);
    // The remainder is 0 to 39, so the call lands between 17:20 and 17:59 and the last calls of
    // different days vary.
    time.setHours(CLOSES_AT - 1, 59 - (minutes % 40));
  }
  return time.getTime();
}

/**
 * HANGUP occurs in the two answered outcomes and in no other; createInboxEvents takes it as the
 * sign that a talk took place.
 */
const ANSWERED_IN: Outcome = { direction: 'INCOMING', state: 'FINISHED', terminatedReason: 'HANGUP' };
const ANSWERED_OUT: Outcome = { direction: 'OUTGOING', state: 'FINISHED', terminatedReason: 'HANGUP' };
const MISSED: Outcome = { direction: 'INCOMING', state: 'MISSED', terminatedReason: 'CANCELLED' };
/**
 * createInboxEvents recognises a voicemail by comparing with this very object, so pickOutcome has
 * to return it and not a copy.
 */
const VOICEMAIL: Outcome = { ...MISSED, forwardingInfo: { type: 'VOICEMAIL', target: 'voicemail' } };

const outgoing = (state: Call['state'], terminatedReason: Call['terminatedReason']): Outcome => ({
  direction: 'OUTGOING',
  state,
  terminatedReason,
});
/**
 * Builds on MISSED, so a forwarded call counts as missed too and can be one of the open calls.
 */
const forwarded = (type: NonNullable<Call['forwardingInfo']>['type'], target: string): Outcome => ({
  ...MISSED,
  forwardingInfo: { type, target },
});

/** Where the calls of an account go on. */
const TARGETS = {
  DE: {
    channelId: 'werkstatt',
    channelNumber: '494066969150',
    colleague: '102',
    outside: '493023125042',
    mobile: '491713920099',
  },
  GB: {
    channelId: 'deliveries',
    channelNumber: '441174960120',
    colleague: '202',
    outside: '441614960042',
    mobile: '443069990199',
  },
};
type Targets = (typeof TARGETS)['DE'];

/** How the calls that nobody answered ended. */
const listRareOutcomes = ({ channelId, colleague, outside }: Targets): readonly Outcome[] => [
  { direction: 'INCOMING', state: 'REJECTED', terminatedReason: 'DECLINED' },
  { direction: 'INCOMING', state: 'REJECTED', terminatedReason: 'BUSY_HERE' },
  { direction: 'INCOMING', state: 'FINISHED', terminatedReason: 'ACCEPTED_ELSEWHERE' },
  outgoing('MISSED', 'CANCELLED'),
  outgoing('MISSED', 'CANCELLED'),
  outgoing('REJECTED', 'BUSY_HERE'),
  outgoing('REJECTED', 'NOT_FOUND'),
  outgoing('MISSED', 'TEMPORARILY_UNAVAILABLE'),
  outgoing('REJECTED', 'TERMINATED'),
  outgoing('REJECTED', 'PRECONDITION_FAILURE'),
  forwarded('CHANNEL', channelId),
  forwarded('CHANNEL', `own-w${colleague}`),
  forwarded('EXTENSION', colleague),
  forwarded('PHONENUMBER', outside),
  forwarded('AI_AGENT', 'assistant'),
  forwarded('ANNOUNCEMENT', 'closed'),
];

function pickOutcome(random: Random, targets: Targets): Outcome {
  // The bounds add up: 36 % answered incoming, 26 % answered outgoing, 14 % missed, 8 % voicemail,
  // and the remaining 16 % from the rare list. A draw of 0.8 is a voicemail.
  const dice = random.next();
  if (dice < 0.36) return ANSWERED_IN;
  if (dice < 0.62) return ANSWERED_OUT;
  if (dice < 0.76) return MISSED;
  return dice < 0.84 ? VOICEMAIL : random.pick(listRareOutcomes(targets));
}

const createWaveform = (random: Random) =>
  Array.from({ length: 80 }, (_, index) => {
    // The sine gives humps about 19 bars wide; the 0.1 below keeps the bars between them from
    // falling to zero.
    const breath = Math.abs(Math.sin(index / 6));
    return Math.round((0.1 + 0.9 * breath * random.next()) * 100) / 100;
  });

const describeAudio = (random: Random, duration: number) => ({
  status: 'processed' as const,
  waveform: createWaveform(random),
  duration,
});

/** Nobody works on these calls any more, so none is still waiting for its results. */
const WITHOUT_RESULT = ['error', 'disabled', 'deleted'] as const;

const describeVoicemail = (random: Random): Documentation['voicemail'] => ({
  visual: describeAudio(random, random.below(40) + 8),
  transcription: random.chance(0.9)
    ? { status: 'processed', text: random.pick(VOICEMAILS) }
    : { status: random.pick(['failed', 'deleted'] as const) },
});

/** Most conversations were understood; of the others, each state occurs. */
function describeTalk(
  random: Random,
  accountId: string,
  establishedAtMs: number,
  seconds: number,
  hasAi: boolean,
): Documentation {
  const isZel = accountId === NORDHAUS.accountId;
  // False when the chance fails, and spreading false adds nothing. It is settled before hasAi is
  // looked at, so calls without AI can have a recording too.
  const recording = random.chance(0.4) && {
    [isZel ? random.pick(['manualRecording', 'automaticRecording']) : 'recording']: { status: 'success' },
  };
  if (!hasAi) return { ...recording };
  if (random.chance(0.3)) {
    // Drawn once for the three results, so they share one status.
    const status = random.pick(WITHOUT_RESULT);
    return { summary: { status }, transcription: { status }, callHeadline: { status }, ...recording };
  }
  const conversation = random.pick(CONVERSATIONS[homeOf(accountId)]);
  const results = describeConversation(random, conversation, {
    startMs: isZel ? 0 : establishedAtMs,
    seconds,
  });
  const todos = results.actionItem.items.map((item) => ({ ...item, checked: random.chance(0.3) }));
  const set = random.pick(SMART_ANSWERS_SETS);
  return {
    ...results,
    ...recording,
    actionItem: { status: 'success', items: todos },
    ...(random.chance(0.4) && { smartAnswers: answerQuestions(set.id, set, results.transcription.items) }),
  };
}

function pickNumber(random: Random, regulars: readonly DorixContact[], channel: DemoChannel): string {
  const dice = random.next();
  if (dice < 0.03) return 'anonymous';
  const { id, accountId } = channel;
  if (dice < 0.06) {
    // On the channel own-w102 the colleague w102 is left out, so that nobody calls themselves.
    // Without its first letter, the id of another colleague serves as the extension.
    const others = COLLEAGUES.filter(
      (each) => each.accountId === accountId && id !== `own-${each.webUserId}`,
    );
    return random.pick(others).webUserId.slice(1);
  }
  const unknown = homeOf(accountId) === 'DE' ? '4989999987' : '4411349607';
  // Padding keeps the length constant: 7 becomes 07.
  if (dice < 0.15) return `${unknown}${String(random.below(100)).padStart(2, '0')}`;
  // Numbers are kept without the plus, as in TARGETS. A regular needs at least one number here,
  // which the filter in createInboxEvents ensures.
  return random.pick(random.pick(regulars).phoneNumbers).e164.replace('+', '');
}

const pickTransferTarget = (
  random: Random,
  { channelId, channelNumber, colleague, outside, mobile }: Targets,
): Call['transferTarget'] =>
  random.pick([
    { type: 'external', remotePhoneNumber: outside },
    { type: 'channel', channelId, remotePhoneNumber: channelNumber },
    { type: 'mobile', extensionId: `sim-w${colleague}`, remotePhoneNumber: mobile },
    { type: 'register', extensionId: `extension-w${colleague}`, remotePhoneNumber: colleague },
  ]);

/**
 * Hex digits grouped like a UUID, but drawn from the seeded source as well, so they take part in
 * the order of draws.
 */
const createId = (random: Random) =>
  [8, 4, 4, 4, 12]
    .map((length) => Array.from({ length }, () => random.below(16).toString(16)).join(''))
    .join('-');

/** The last weeks of a channel, newest first. */
export function createInboxEvents(channel: DemoChannel): Record<string, InboxEventRecord> {
  const { id, accountId, record, calls, openCalls } = channel;
  // Hashes the id letter by letter: ab gives (17 * 31 + 97) * 31 + 98 = 19442. The final | 0 wraps
  // longer ids into 32 bits.
  const random = createRandom([...id].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 17) | 0);
  const contacts = getContacts(accountId).filter(
    ({ isTeam, phoneNumbers }) => !isTeam && phoneNumbers.length,
  );
  const targets = TARGETS[homeOf(accountId)];
  const withoutAi = COLLEAGUES.filter(({ hasFreePlan }) => hasFreePlan).map(({ webUserId }) => webUserId);
  const newcomers = COLLEAGUES.filter(({ isNew }) => isNew).map(({ webUserId }) => webUserId);
  const experienced = record.members.filter((member) => !newcomers.includes(member));
  // People call again, so that their threads have something to tell.
  const regulars = Array.from({ length: Math.ceil(calls / 3) }, () => random.pick(contacts));
  const events: Record<string, InboxEventRecord> = {};
  let startedAt = Date.now();
  let openLeft = openCalls;
  for (let index = 0; index < calls; index++) {
    // The newest calls are recent even when the demo is started at night or at the weekend; a contact center never closes.
    startedAt =
      index < RECENT_CALLS || record.channelType === 'contact_center'
        ? startedAt - (20 + random.below(25)) * MINUTE_MS
        : stepBack(startedAt, 20 + random.below(140));
    const outcome = pickOutcome(random, targets);
    // The state FINISHED would not do as a test, because ACCEPTED_ELSEWHERE has it too without a
    // talk on this channel.
    const isEstablished = outcome.terminatedReason === 'HANGUP';
    const ringMs = 4000 + random.below(18_000);
    // Squaring favours short talks within 25 to 925 s: a draw of 0.5 gives 250 s, not 475 s.
    const seconds = isEstablished ? 25 + Math.round(random.next() ** 2 * 900) : 0;
    // The loop runs from the newest call back, so the open ones are the latest missed calls. With
    // fewer missed calls than openCalls, fewer stay open.
    const isOpen = openLeft > 0 && outcome.direction === 'INCOMING' && outcome.state === 'MISSED';
    if (isOpen) openLeft--;
    const sessionId = createId(random);
    // An unanswered incoming call belongs to nobody. Newcomers are not in the list, so they never
    // own a call.
    const owner = isEstablished || outcome.direction === 'OUTGOING' ? random.pick(experienced) : null;
    events[sessionId] = {
      call: {
        ...outcome,
        sessionId,
        onPhoneNumber: record.phoneNumbers?.[0] ?? 'anonymous',
        remotePhoneNumber: pickNumber(random, regulars, channel),
        startedAt: toTimestamp(startedAt),
        establishedAt: isEstablished ? toTimestamp(startedAt + ringMs) : null,
        terminatedAt: toTimestamp(startedAt + ringMs + seconds * 1000),
        transferTarget: isEstablished && random.chance(0.06) ? pickTransferTarget(random, targets) : null,
      },
      documentation: isEstablished
        ? describeTalk(random, accountId, startedAt + ringMs, seconds, !withoutAi.includes(owner ?? ''))
        : { voicemail: outcome === VOICEMAIL ? describeVoicemail(random) : undefined },
      unresolved: isOpen,
      owner,
    };
  }
  return events;
}
