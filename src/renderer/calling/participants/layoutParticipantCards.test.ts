/*
 * Pins the order of the slots and the sizes that layoutParticipantCards returns. Each row of the
 * table is compared as one text, with role and size per slot and a dash for an empty slot.
 */
import { expect, test } from 'vitest';
import { createParty, createTarget } from '../callFixtures';
import { layoutParticipantCards } from './layoutParticipantCards';

const held = { isActiveLine: false };
/**
 * The role is INITIAL by now, so only the flag can move this party to the second slot.
 */
const formerTarget = { role: 'INITIAL', wasInitialyTargetRole: true } as const;

test.each([
  ['nobody yet', [], '- full | - hidden'],
  ['one party', [createParty()], 'INITIAL full | - hidden'],
  ['a former target left alone with the user', [createTarget(formerTarget)], '- hidden | INITIAL full'],
  ['a held first party', [createParty(held), createTarget()], 'INITIAL narrow | TARGET wide'],
  ['a held target', [createParty(), createTarget(held)], 'INITIAL wide | TARGET narrow'],
  ['everybody on hold', [createParty(held), createTarget(held)], 'INITIAL narrow | TARGET narrow'],
  ['a conference', [createParty(), createTarget()], 'INITIAL half | TARGET half'],
  [
    'a former target with a new one',
    [createTarget(formerTarget), createTarget(held)],
    'TARGET narrow | INITIAL wide',
  ],
])('%s', (_name, participants, expected) => {
  const slots = layoutParticipantCards('callActive', participants);
  expect(slots.map(({ participant, size }) => `${participant?.role ?? '-'} ${size}`).join(' | ')).toBe(
    expected,
  );
});

// One party is held, which gives wide and narrow in an active call. The equal halves show that
// ringing overrides the lines.
test('two parties share a ringing card evenly', () => {
  const slots = layoutParticipantCards('callIncoming', [createParty(), createTarget(held)]);
  expect(slots.map(({ size }) => size)).toEqual(['half', 'half']);
});
