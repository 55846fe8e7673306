import type { InboxEventDocumentation, PlanDocument } from '@/renderer/data';
import { copyAnswersToNote } from '../../accounts/copyAnswersToNote';
import type { Documents, ServiceContext } from '../../backEnd';
import { homeOf } from '../../demo/contacts';
import { CONVERSATIONS } from '../../demo/conversations';
import { answerQuestions, describeConversation, type QuestionSet } from '../../demo/documentation';
import { createRandom } from '../../demo/random';
import type { JournalEntry } from './CallJournal';

type Part = keyof InboxEventDocumentation;

/** From `waiting` to `loading`, on to the transcript, and on to all that is made from it. */
const STEP_MS = 1200;

/** Lets the AI parts of an ended call pass through their states. Nobody listens: the result is a prepared one. */
export function analyseCall(
  { documents, later }: ServiceContext,
  entry: JournalEntry,
  eventPath: string,
  { establishedAt, isPaused }: { establishedAt: Date; isPaused: boolean },
): void {
  const results = prepareResults(documents, entry, establishedAt);
  const parts = Object.keys(results) as Part[];
  if (parts.length === 0) return;

  /** The user may delete the event or one of its parts at any step. */
  function advance(names: Part[], from: string | undefined, to: (name: Part) => object | undefined) {
    const event = documents.get(eventPath);
    const stored = (event?.documentation ?? {}) as Record<Part, { status?: string } | undefined>;
    const changes = names
      .filter((name) => stored[name]?.status === from)
      .map((name) => [`documentation.${name}`, to(name)]);
    if (event && changes.length > 0) documents.update(eventPath, Object.fromEntries(changes));
  }

  if (isPaused) {
    advance(
      parts.filter((name) => name === 'transcription' || name === 'summary'),
      undefined,
      () => ({ status: 'disabled' }),
    );
    return;
  }
  if (!spendCallBoost(documents, entry.person.uid)) return;
  const derived = parts.filter((name) => name !== 'transcription');
  advance(parts, undefined, () => ({ status: 'waiting' }));
  later(STEP_MS, () => advance(['transcription'], 'waiting', () => ({ status: 'loading' })));
  later(2 * STEP_MS, () => {
    advance(['transcription'], 'loading', (name) => results[name]);
    advance(derived, 'waiting', () => ({ status: 'loading' }));
  });
  later(3 * STEP_MS, () => {
    advance(derived, 'loading', (name) => results[name]);
    copyAnswersToNote(documents, entry.person, eventPath);
  });
}

/** The parts that the user has switched on. All are made from the transcript: without consent to that, none. */
function prepareResults(
  documents: Documents,
  entry: JournalEntry,
  establishedAt: Date,
): InboxEventDocumentation {
  const { uid, accountId } = entry.person;
  const user = documents.get(`users/${uid}`);
  const account = documents.get(`AccountFeatureFlags/${accountId}`);
  if (account?.hasAiDisabled || !user?.hasCallTranscription) return {};
  const features = documents.get(`FeatureFlags/${uid}`);
  const experiments = documents.get(`ExperimentalFlags/${uid}`);

  const random = createRandom(establishedAt.getTime() | 0);
  const { transcription, summary, callHeadline, actionItem, smallTalk } = describeConversation(
    random,
    random.pick(CONVERSATIONS[homeOf(accountId)]),
    {
      startMs: account?.hasZelPbx ? 0 : establishedAt.getTime(),
      seconds: (Date.now() - establishedAt.getTime()) / 1000,
    },
  );
  const assigned = documents.get(`SmartAnswersConfigs/${uid}/channels/${entry.channelId}`);
  const setId = assigned?.[entry.direction === 'INCOMING' ? 'inboundSetId' : 'outboundSetId'] as
    | string
    | undefined;
  const set = setId && (documents.get(`SmartAnswersConfigs/${uid}/sets/${setId}`) as QuestionSet | undefined);
  return {
    transcription,
    ...(!!user.hasCallSummary && { summary }),
    ...(!!features?.hasCallHeadline && { callHeadline }),
    ...(!!experiments?.hasCallActionItems && { actionItem }),
    ...(!!experiments?.hasCallSmallTalk && { smallTalk }),
    ...(!!features?.hasSmartAnswers &&
      set && { smartAnswers: answerQuestions(setId, set, transcription.items, uid) }),
  };
}

/** Counts the call against the plan's monthly quota; false when the plan has no AI or that is used up. */
function spendCallBoost(documents: Documents, uid: string): boolean {
  const user = documents.get(`users/${uid}`) as { plan?: string; usedQuotas?: { CALL_BOOSTS: number } };
  const { grants, quotas } = documents.get(`Plans/${user.plan}`) as PlanDocument;
  if (!grants.includes('CALL_BOOSTS')) return false;
  const used = user.usedQuotas?.CALL_BOOSTS ?? 0;
  if (quotas?.some(({ grant, limit }) => grant === 'CALL_BOOSTS' && used >= limit)) return false;
  documents.update(`users/${uid}`, { 'usedQuotas.CALL_BOOSTS': used + 1 });
  return true;
}
