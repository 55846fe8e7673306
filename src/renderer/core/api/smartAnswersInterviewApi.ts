/*
 * Runs an interview step by step and turns it into a set of questions. Each step posts the history
 * and the user's input; the caller keeps the returned history for the next request, as nothing is
 * stored here. Both calls can be aborted by their signal, and both reject when the answer doesn't
 * fit its schema.
 */
import { z } from 'zod';
import { createApiClient } from '../http';

/**
 * The defaults fill in missing fields only: `{}` becomes an unfinished step with an empty question
 * and no options, while a `null` field is rejected.
 */
const InterviewStepSchema = z.object({
  question: z.string().default(''),
  questionOptions: z.array(z.string()).default([]),
  /** The service's own record of the interview so far; it is sent back unchanged. */
  interviewHistory: z.string().default(''),
  isCompleted: z.boolean().default(false),
  /** Present when the service could not use the last answer. */
  error: z.unknown().optional(),
});
export type SmartAnswersInterviewStep = z.output<typeof InterviewStepSchema>;

const GeneratedSetSchema = z.object({
  title: z.string(),
  questions: z.array(z.object({ title: z.string(), question: z.string() })),
});

type Interview = { interviewHistory: string; llmProvider: string };
type UserInput = { question: string; selectedOptions: string[]; text: string };

export async function postSmartAnswersInterview(
  request: Interview & { userInput: UserInput },
  signal: AbortSignal,
) {
  const client = await createApiClient();
  return InterviewStepSchema.parse(
    (await client.post('/v3/smartAnswers/interview', request, { signal })).data,
  );
}

export async function generateSmartAnswersSet(request: Interview, signal: AbortSignal) {
  const client = await createApiClient();
  return GeneratedSetSchema.parse((await client.post('/v3/smartAnswers/sets', request, { signal })).data);
}
