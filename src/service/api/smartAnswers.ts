import { z } from 'zod';
import { parseJson, type Route, route } from '../router';

const zInterview = z.object({
  userInput: z.object({ question: z.string(), selectedOptions: z.array(z.string()), text: z.string() }),
  interviewHistory: z.string(),
});

const QUESTIONS = [
  {
    question: 'What do people usually want when they call you?',
    questionOptions: ['A quote', 'Help with a product', 'An appointment', 'The state of an order'],
  },
  {
    question: 'What do you need to know before you can help?',
    questionOptions: ['Customer number', 'Product and serial number', 'Delivery address', 'Budget and date'],
  },
];

const RESULT = {
  title: 'First contact',
  questions: [
    { title: 'Concern', question: 'What does the caller want?' },
    { title: 'Product', question: 'Which product or order is it about?' },
    { title: 'Deadline', question: 'By when does the caller need an answer?' },
    { title: 'Next step', question: 'What was agreed as the next step?' },
  ],
};

/** An interview about the user's work, at the end of which a set of questions stands. */
export const smartAnswersRoutes: Route[] = [
  route('POST /api/v3/smartAnswers/interview', { body: zInterview }, ({ body }) => {
    const answers = [...parseJson(z.array(z.unknown()), body.interviewHistory || '[]'), body.userInput];
    const next = QUESTIONS[answers.length - 1];
    return {
      question: next?.question ?? '',
      questionOptions: next?.questionOptions ?? [],
      interviewHistory: JSON.stringify(answers),
      isCompleted: !next,
    };
  }),
  route('POST /api/v3/smartAnswers/sets', () => RESULT),
];
