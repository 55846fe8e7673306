/** What follows the app's own first question. Each option stands with the question that it adds to the set. */
export const INTERVIEW: { question: string; options: Record<string, string> }[] = [
  {
    question: 'What do people usually want when they call you?',
    options: {
      'A quote': 'What should the quote contain?',
      'Help with a product': 'Which product is it, and what is wrong with it?',
      'An appointment': 'Which dates suit the caller?',
    },
  },
  {
    question: 'What do you need to know before you can help?',
    options: {
      'Customer number': "What is the caller's customer number?",
      'Delivery address': 'Where should the delivery go?',
      Budget: "What is the caller's budget?",
    },
  },
  {
    question: 'What should be on record after the call?',
    options: {
      'Next step': 'What was agreed as the next step?',
      Deadline: 'By when does the caller need an answer?',
      Mood: 'How satisfied did the caller sound?',
    },
  },
];
