/*
 * Leads through an interview and turns its answers into a set of questions. The service remembers
 * nothing between requests: the answers travel as JSON in `interviewHistory`, which the app sends
 * back each time. The last history then goes to the second route, which builds the set.
 */
import { z } from 'zod';
import { INTERVIEW } from '../demo/interview';
import { parseJson, type Route, route } from '../router';

const zAnswer = z.object({ question: z.string(), selectedOptions: z.array(z.string()), text: z.string() });
const zHistory = z.object({ interviewHistory: z.string() });

/**
 * An empty history counts as no answers yet.
 */
const readAnswers = (history: string) => parseJson(z.array(zAnswer), history || '[]');

const OPENING = { title: 'Concern', question: 'What does the caller want?' };

/** A prepared interview about the user's work. Each option that was ticked becomes a question of the set. */
export const smartAnswersRoutes: Route[] = [
  route(
    'POST /api/v3/smartAnswers/interview',
    { body: zHistory.extend({ userInput: zAnswer }) },
    ({ body }) => {
      const { userInput, interviewHistory } = body;
      // Without a ticked option, the text needs two letters in a row, of any script: "ok" passes,
      // "7 a" doesn't. The history goes back unchanged, so the failed answer isn't counted.
      if (userInput.selectedOptions.length === 0 && !/\p{L}{2}/u.test(userInput.text)) {
        return {
          question: userInput.question,
          questionOptions: [],
          interviewHistory,
          isCompleted: false,
          error: 'No words in the answer',
        };
      }
      const answers = [...readAnswers(interviewHistory), userInput];
      // The first answer belongs to a question outside `INTERVIEW`, so one answer leads to entry 0
      // and two lead to entry 1. Past the last entry there is no next question, which completes
      // the interview.
      const next = INTERVIEW[answers.length - 1];
      return {
        question: next?.question ?? '',
        questionOptions: Object.keys(next?.options ?? {}),
        interviewHistory: JSON.stringify(answers),
        isCompleted: !next,
      };
    },
  ),
  route('POST /api/v3/smartAnswers/sets', { body: zHistory }, ({ body }) => {
    // Taking the first answer off lines the others up with the entries of `INTERVIEW`.
    const [job, ...answers] = readAnswers(body.interviewHistory);
    // Questions follow the order of `INTERVIEW`, not that of ticking; an entry without an answer
    // adds none.
    const questions = INTERVIEW.flatMap(({ options }, index) =>
      Object.entries(options)
        .filter(([title]) => answers[index]?.selectedOptions.includes(title))
        .map(([title, question]) => ({ title, question })),
    );
    // Prefers the first ticked option to the typed text; a blank result falls back too.
    return {
      title: (job?.selectedOptions[0] ?? job?.text)?.trim() || 'My calls',
      questions: [OPENING, ...questions],
    };
  }),
];
