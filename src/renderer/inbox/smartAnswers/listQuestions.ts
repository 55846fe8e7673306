import type { SmartAnswersSet } from '@/renderer/data';
import type { SmartAnswer } from '../aiResults/aiTexts';

export type ListedQuestion = { id: string; title: string; answer?: SmartAnswer };

/**
 * The questions of the active set and those that were answered but have left it since, newest first.
 * The latter count as old as the call.
 */
export function listQuestions(
  activeSet: SmartAnswersSet | undefined,
  answers: readonly SmartAnswer[],
  callStartedAtMs: number,
): ListedQuestion[] {
  const questions = activeSet?.questions ?? [];
  const ofSet = questions
    .filter(({ question }) => question)
    .map((question) => ({ ...question, createdAtMs: question.createdAt.toMillis() }));
  const leftOver = answers
    .filter(({ questionId }) => !questions.some(({ id }) => id === questionId))
    .map((answer) => ({ ...answer, id: answer.questionId, createdAtMs: callStartedAtMs }));
  return [...ofSet, ...leftOver]
    .sort((a, b) => a.createdAtMs - b.createdAtMs)
    .reverse()
    .map(({ id, title, question }) => {
      const answer = answers.find(({ questionId }) => questionId === id);
      return {
        id,
        answer,
        title: answer?.title?.trim() || answer?.question.trim() || title?.trim() || question,
      };
    });
}
