import { expect, test } from 'vitest';
import { selectOwnLogLines } from './ownLogLines';

/** Each line as run, user and text. */
const toLines = (entries: [run: string, userId: string | undefined, msg: string][]) =>
  entries.map(([sessionStartId, userId, msg], index) =>
    JSON.stringify({ timestamp: `2026-01-01T00:00:0${index}Z`, msg, app: { sessionStartId, userId } }),
  );

test('a log is exported without what other users of the computer did', () => {
  const lines = toLines([
    ['morning', undefined, 'Anna starts'],
    ['morning', 'anna', 'Anna calls +49401'],
    ['morning', undefined, "Anna's call ends late"],
    ['noon', undefined, 'nobody signs in'],
    ['evening', 'anna', 'Anna again'],
    ['evening', 'ben', 'Ben calls +49402'],
    ['second window', undefined, 'Ben starts'],
    ['second window', 'ben', 'Ben calls +49403, with {"userId":"anna"}'],
  ]);
  const own = selectOwnLogLines(lines).map((line) => JSON.parse(line).msg);
  expect(own).toEqual([
    'nobody signs in',
    'Ben calls +49402',
    'Ben starts',
    'Ben calls +49403, with {"userId":"anna"}',
  ]);
});

test('whoever is signed in gets their own lines, also when the clock was ahead for the last user', () => {
  const lines = toLines([
    ['today', 'ben', 'Ben calls +49402'],
    ['tomorrow', 'anna', 'Anna calls +49401'],
  ]);
  expect(selectOwnLogLines(lines, 'ben')).toEqual([lines[0]]);
});
