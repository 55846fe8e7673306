/*
 * Turns a written conversation into the AI results of a call. The inbox code calls
 * describeConversation first and passes its transcript to answerQuestions, which relies on the
 * speaker numbers set there: 1 for the other party, 0 for the account's side. Apart from the
 * sentiment, the results follow from the input alone.
 */
import type { InboxEventDocumentation, TranscriptItem } from '@/renderer/data';
import type { Conversation } from './conversations';
import type { Random } from './random';

type Talk = {
  /** Where the transcript's clock begins: the zel PBX counts from 0, the classic one gives the time of day. */
  startMs: number;
  seconds: number;
};

export type QuestionSet = { questions: { id: string; question: string; title?: string }[] };

/** What AI would have made of this conversation. */
export function describeConversation(random: Random, conversation: Conversation, { startMs, seconds }: Talk) {
  const { headline, topics, summary, keyPoints, turns, smallTalk, todos = [] } = conversation;
  // Turns share the call evenly, however long their text: 8 turns in 400 s get 50 s each. The 0.9
  // below ends a turn after 45 s, which leaves a pause of 5 s.
  const turnMs = (seconds * 1000) / turns.length;
  return {
    callHeadline: { status: 'success', headline },
    summary: { status: 'success', topics, text: summary, keyPoints },
    transcription: {
      status: 'success',
      items: turns.map((text, index) => ({
        speaker: index % 2 ? 0 : 1,
        startTime: startMs + Math.round(index * turnMs),
        endTime: startMs + Math.round((index + 0.9) * turnMs),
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
      items: todos.map((text, index) => ({ id: `todo-${index + 1}`, text, checked: false })),
    },
  } satisfies InboxEventDocumentation;
}

/** Nothing is understood here: each answer is a sentence of the caller. */
export function answerQuestions(
  setId: string,
  { questions }: QuestionSet,
  transcript: TranscriptItem[],
  userId?: string,
) {
  const sentences = transcript.filter(({ speaker }) => speaker !== 0).map(({ text }) => text);
  // With more questions than sentences, the answers start over from the first. Without sentences
  // the index is NaN and the answer an empty string.
  const items = questions.map(({ id, question, title }, index) => ({
    questionId: id,
    question,
    answer: sentences[index % sentences.length] ?? '',
    ...(userId && { userId }),
    ...(title && { title }),
  }));
  return { status: 'success' as const, setId, items };
}
