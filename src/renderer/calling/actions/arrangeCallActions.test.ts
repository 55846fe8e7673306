/*
 * Checks how the real control lists of four kinds of call are arranged, and where their last
 * button lands. Each row gives the flowing buttons in order, with the menu's entries in brackets,
 * and then the last button with its row.
 */
import { expect, test } from 'vitest';
import {
  conciergeCallControls,
  conferenceCallControls,
  defaultCallControls,
  transferCallControls,
} from '@/renderer/telephony/vocabulary';
import { arrangeCallActions, callActionGridPosition } from './arrangeCallActions';

test.each([
  ['a call', defaultCallControls, 'mute dialpad recording addParticipant hold', 'hangup in row 3'],
  ['a conference', conferenceCallControls, 'mute dialpad recording', 'hangup in row 2'],
  [
    'a transfer',
    transferCallControls,
    'mute startConference [dialpad recording switchParticipant] addParticipant abortTransfer',
    'connectTransfer in row 3',
  ],
  [
    'a transfer without further targets',
    conciergeCallControls,
    'mute startConference [dialpad recording switchParticipant] connectTransfer',
    'abortTransfer in row 2',
  ],
])('the buttons of %s', (_name, controls, flowing, last) => {
  const arranged = arrangeCallActions(controls);
  const names = arranged.map((entry) =>
    typeof entry === 'string' ? entry : `[${entry.menuItems.join(' ')}]`,
  );
  const positions = arranged.map((_, index) => callActionGridPosition(index, arranged.length));
  // One position in all, together with the row read from the last entry below, proves that the
  // last button alone is placed by hand.
  expect(positions.filter(Boolean)).toHaveLength(1);
  expect(names.slice(0, -1).join(' ')).toBe(flowing);
  expect(`${names.at(-1)} in row ${positions.at(-1)?.row}`).toBe(last);
});
