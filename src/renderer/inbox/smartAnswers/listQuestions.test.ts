/*
 * Checks order, filtering and titles of the merged question list, using one set of three questions
 * and two stored answers.
 */
import { expect, it } from 'vitest';
import { Timestamp } from '@/renderer/data';
import { listQuestions } from './listQuestions';

it('lists the set newest first, without empty questions, and keeps answers whose question has left it', () => {
  const ask = (id: string, question: string, ms: number) => ({
    id,
    question,
    createdAt: Timestamp.fromMillis(ms),
  });
  const questions = [ask('old', 'Who?', 1000), ask('empty', '', 2000), ask('new', 'When?', 9000)];
  const answers = [
    { questionId: 'old', question: 'Who, as it was asked?', answer: 'Oskar' },
    { questionId: 'gone', question: 'Why?', title: ' Reason ', answer: 'Because' },
  ];
  // The call start of 5000 lies between 1000 and 9000, so the answer without a question lands in
  // the middle.
  const listed = listQuestions(
    { id: 'set', title: '', createdAt: Timestamp.now(), questions },
    answers,
    5000,
  );
  // `old` has no title, so the wording kept with its answer beats the set's `Who?`.
  expect(listed.map(({ title, answer }) => [title, answer?.answer])).toEqual([
    ['When?', undefined],
    ['Reason', 'Because'],
    ['Who, as it was asked?', 'Oskar'],
  ]);
});
