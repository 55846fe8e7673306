/*
 * Tests the logic of the AI area apart from its screens: which flags change along with a feature,
 * which events a saved question set reports, which webhook addresses are accepted, and how results
 * are sorted and topics coloured. All tests but the last are tables, with one case to a row.
 */
import { expect, test, vi } from 'vitest';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { AgentConfigSchema, AssistantResultSchema, type SmartAnswersSet, Timestamp } from '@/renderer/data';
import { getAssistantTopicColor, type SortKey, sortResults } from './agents/assistantResults';
import type { AiFlag } from './features/aiFeatures';
import { type AiFlags, getFlagChanges, getLabsDeactivation } from './features/aiFlags';
import { trackSmartAnswersSetSave } from './smartAnswers/questionSets';
import { isWebhookUrl } from './webhooks/isWebhookUrl';

// As a spy the module keeps its real code, while its calls are recorded for the test of the
// question sets.
vi.mock('@/renderer/core/analytics', { spy: true });

const SUMMARIES = { hasCallTranscription: true, hasCallSummary: true };

// The last column is what happens to transcription: true switches it on, false switches it off,
// undefined leaves it alone. Dropping hasCallSummary switches it off when no other feature needs
// it, but not while hasCustomWords is on.
test.each<[string, AiFlags, AiFlag, boolean, boolean | undefined]>([
  ['come with the first feature', {}, 'hasCallSmallTalk', true, true],
  ['are left alone by a further one', SUMMARIES, 'hasCallHeadline', true, undefined],
  ['stay for a beta feature', { ...SUMMARIES, hasCustomWords: true }, 'hasCallSummary', false, undefined],
  ['go with the last feature', SUMMARIES, 'hasCallSummary', false, false],
  [
    'are not kept on by labs or test pool',
    { ...SUMMARIES, hasWebhook: true, hasPostCallAnalysis: true, hasTestPool: true },
    'hasCallSummary',
    false,
    false,
  ],
  ['have nothing to do with the test pool', {}, 'hasTestPool', true, undefined],
])('transcripts %s', (_, flags, flag, isOn, hasCallTranscription) => {
  // toEqual treats an undefined property like an absent one, so the expected object may name
  // hasCallTranscription in each case.
  expect(getFlagChanges(flags, flag, isOn)).toEqual({ [flag]: isOn, hasCallTranscription });
});

// With transcription and a webhook on, removing the webhook takes transcription along, while
// removing hasPostCallAnalysis leaves it, as the webhook remains.
test.each<[string, AiFlags, AiFlag, boolean | undefined]>([
  ['go with a lone labs webhook', { hasCallTranscription: true, hasWebhook: true }, 'hasWebhook', false],
  ['outlast the labs webhook for summaries', { ...SUMMARIES, hasWebhook: true }, 'hasWebhook', undefined],
  [
    'stay for the labs webhook',
    { hasCallTranscription: true, hasWebhook: true },
    'hasPostCallAnalysis',
    undefined,
  ],
  ['are not withdrawn twice', { hasWebhook: true }, 'hasWebhook', undefined],
])('transcripts %s', (_, flags, flag, hasCallTranscription) => {
  expect(getLabsDeactivation(flags, flag)).toEqual({ [flag]: false, hasCallTranscription });
});

// The first column is the text of the set's only question. With a blank one, a new title reports a
// completed creation instead of an update.
test.each<[string, Partial<SmartAnswersSet>, string[]]>([
  ['?', {}, []],
  ['?', { title: 'Sales' }, ['Updated']],
  [' ', { title: 'Sales' }, ['Creation Completed']],
  ['?', { autoCopyToNote: true }, ['Auto Copy State Changed']],
  ['?', { autoCopyToNote: true, title: 'Sales' }, ['Auto Copy State Changed', 'Updated']],
])('a set with the question "%s", saved with %o, reports %o', (question, change, events) => {
  // The spy is shared by the rows, so calls of earlier ones have to be cleared first.
  const track = vi.mocked(amplitudeTrack).mockClear();
  const createdAt = Timestamp.now();
  // Both versions share this base, so the change is their only difference.
  const set = { id: 'set', title: '', createdAt, questions: [{ id: 'q', question, createdAt }] };
  trackSmartAnswersSetSave(set, { ...set, ...change });
  expect(track.mock.calls.map(([{ name }]) => name.replace('Smart Answers Set ', ''))).toEqual(events);
});

// Accepted addresses have http or https and a host; a numeric host with a port will do.
test.each([
  ['https://example.com/hook?a=1', true],
  ['http://10.0.0.1:8080', true],
  ['example.com/hook', false],
  ['ftp://example.com', false],
  ['https://', false],
])('%s as the address of a webhook: %s', (text, isAccepted) => {
  expect(isWebhookUrl(text)).toBe(isAccepted);
});

/**
 * Passes through the schema, so the tests sort what parsing yields. Without a name, results goes
 * in as undefined; without a number, the channel is a chat.
 */
const createResult = (id: string, createdAt: unknown, name?: string, sourcePhoneNumber?: string) => ({
  id,
  assistantId: 'reception',
  ...AssistantResultSchema.parse({
    sessionId: id,
    createdAt,
    state: 'OPEN',
    primaryTopic: 'Quote',
    results: name && [{ label: 'Name', value: name }],
    channelInfo: sourcePhoneNumber
      ? { type: 'PHONE', sourcePhoneNumber, destinationPhoneNumber: '' }
      : { type: 'CHAT' },
  }),
});

// The order is spelled with the ids. By name, c comes first with its empty text, then Özlem, then
// Zoe, since localeCompare puts Ö before Z. By contact, Ärztehaus precedes Weber for the same
// reason.
test.each<[SortKey, boolean, string]>([
  ['name', true, 'cba'],
  ['createdAt', false, 'bac'],
  ['phoneNumber', true, 'cab'],
  ['contact', true, 'cba'],
])('results by %s, ascending: %s', (key, isAscending, order) => {
  // The 3 seconds of b rank above the 2000 of a and the 1000 of c, so newest first gives b, a, c
  // although the times are written in two forms.
  const results = [
    createResult('a', 2000, 'Zoe', '+491'),
    createResult('b', { seconds: 3, nanoseconds: 0 }, 'Özlem', '+492'),
    createResult('c', 1000),
  ];
  const contactNames = new Map([
    ['+491', 'Weber'],
    ['+492', 'Ärztehaus'],
  ]);
  expect(sortResults(results, { key, isAscending }, contactNames).map(({ id }) => id)).toEqual([...order]);
});

test('a topic has the colour of the last agent that knows it, else blue', () => {
  // Both agents list Fault, so the later YELLOW wins; neither lists Other, which falls back to
  // BLUE.
  const agents = ['RED', 'YELLOW'].map((color) => ({
    id: color,
    ...AgentConfigSchema.parse({
      type: 'CALLBACK',
      version: 1,
      createdAt: 0,
      updatedAt: 0,
      topics: [{ label: 'Fault', description: '', color, taskIds: [] }],
    }),
  }));
  expect(['Fault', 'Other'].map((label) => getAssistantTopicColor(agents, label))).toEqual([
    'YELLOW',
    'BLUE',
  ]);
});
