/*
 * Checks the pure functions behind the AI results: status texts, talk ratio and the conversions to
 * text and HTML. Small builders create transcripts from speaker numbers and durations, and the
 * tests compare the resulting strings, with the attribution cut down to a marker.
 */
import { describe, expect, it } from 'vitest';
import type { InboxEventDocumentation } from '@/renderer/data';
import { getAiStatusText } from './aiStatus';
import { formatSmartAnswersAsHtml, summaryToHtml, todosToText, transcriptToText } from './aiTexts';
import { getTalkRatio } from './getTalkRatio';

/**
 * Every item starts at 5000 ms, so only its length varies: said(0, 4) runs from 5000 to 9000.
 * Overlaps don't matter to the functions tested here.
 */
const said = (speaker: number, seconds: number, text = '') => ({
  speaker,
  startTime: 5000,
  endTime: 5000 + seconds * 1000,
  text,
});
const spoken = (...items: ReturnType<typeof said>[]) => ({ status: 'success' as const, items });
const transcription = spoken(said(0, 1));
const summary = { status: 'success' as const, text: 'Short' };
/**
 * Replaces the closing attribution link with '|'. The marker in an expected string thus proves
 * that the attribution was there, without repeating its address.
 */
const withoutAttribution = (text: string) => text.replace(/\n\n\[Created with Parlona AI\]\(.+\)$/, '|');

// The patterns run against the text or '', so /^$/ stands for "no reason found". Rows without a
// summary show that a problem with the transcript is reported first.
it.each<[InboxEventDocumentation, RegExp]>([
  [{ transcription, summary }, /^$/],
  [{ transcription, summary: { status: 'disabled' } }, /canceled the transcription/],
  [{ transcription: { status: 'error' } }, /^Error creating transcript/],
  [{ transcription: { status: 'success', items: [] } }, /too short/],
  [{ transcription: { status: 'deleted' }, summary }, /^Transcript was deleted/],
  [{ transcription, summary: { status: 'error' } }, /^Error creating summary/],
  [{ transcription }, /^Not enough content/],
])('explains %j', (documentation, text) => expect(getAiStatusText(documentation) ?? '').toMatch(text));

// In the first row speaker 0 talks for 4 + 6 = 10 seconds and speaker 1 for 30, which makes 25 and
// 75 percent of 40.
it.each([
  ['puts the remote party first', [said(0, 4), said(1, 30), said(0, 6)], ['1: 75', '0: 25']],
  ['gives a lone speaker everything', [said(0, 4)], ['0: 100']],
  ['is absent when nobody spoke for any time', [said(0, 0), said(1, 0)], []],
])('the talk ratio %s', (_, items, shares) => {
  const speakers = getTalkRatio({ documentation: { transcription: spoken(...items) } });
  expect(speakers.map(({ speaker, timePercentage }) => `${speaker}: ${timePercentage}`)).toEqual(shares);
});

describe('AI results as text', () => {
  // The shared summary also has a text, so this fails if the text wins over the key points.
  it('prefers the key points of a summary', () => {
    expect(summaryToHtml({ ...summary, keyPoints: ['a < b'] })).toBe(
      '<ul><li><p>a &lt; b</p></li></ul><p></p>',
    );
  });

  it('names everybody but speaker 0 as the remote party', () => {
    // Speaker 2 is used on purpose, as the rule is "not 0" and not "equal to 1".
    const text = transcriptToText('Lena', 'Oskar', spoken(said(0, 1, 'a'), said(2, 1, 'b')));
    expect(withoutAttribution(text)).toBe('Lena: a\nOskar: b|');
  });

  it('marks the to-dos that are done', () => {
    const items = [true, false].map((checked) => ({ id: String(checked), text: 'Call', checked }));
    expect(withoutAttribution(todosToText({ status: 'success', items }))).toBe('[x] Call\n[ ] Call|');
  });

  it('pastes only questions with an answer, escaped', () => {
    const unanswered = { questionId: 'a', question: 'Who?', answer: '' };
    const answered = { questionId: 'b', question: '<i>Size?', answer: '<60 cm' };
    expect(formatSmartAnswersAsHtml({ items: [unanswered], locale: 'en-GB' })).toBe('');
    // Matches only from the end of the heading on, since the heading contains the current date and
    // time.
    expect(formatSmartAnswersAsHtml({ items: [unanswered, answered], locale: 'en-GB' })).toMatch(
      /<\/em><p><br\/><strong>&lt;i&gt;Size\?<\/strong><br\/>&lt;60 cm<\/p><p><\/p>$/,
    );
  });
});
