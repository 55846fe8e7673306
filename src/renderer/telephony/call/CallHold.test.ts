/*
 * Checks where CallHold ends up when hold and unhold are clicked before the PBX has answered. Each
 * row gives the answers in the order of the clicks, which alternate and begin with hold.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MicrophoneGate } from '../audio/MicrophoneGate';
import { CallHold } from './CallHold';

const answers = {
  accepted: async () => {},
  refused: async () => {
    throw new Error('HTTP 503');
  },
  none: () => new Promise<void>(() => {}),
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// In the second row the refused unhold is the latest request, so it alone settles: the PBX never
// held the call, and the microphone opens. In the first row the refused hold settles and mutes.
test.each<[(keyof typeof answers)[], string]>([
  [['refused'], 'muted'],
  [['refused', 'refused'], 'heard'],
  [['accepted', 'refused', 'refused'], 'held'],
  [['refused', 'accepted', 'accepted'], 'held'],
  [['none', 'refused'], 'held'],
  [['none', 'accepted'], 'heard'],
])(
  'after quick clicks on hold and unhold, which the PBX answers %j, the user is %s',
  async (given, outcome) => {
    const microphone = new MicrophoneGate(() => [], { isAnswered: true });
    const next = given.values();
    const answer = () => answers[next.next().value!]();
    const hold = new CallHold({ options: {} as never, hold: answer, unhold: answer }, microphone, () => {});
    const clicks = given.map((_, index) => (index % 2 === 0 ? hold.start() : hold.stop()));
    // An unanswered request ends only when the fake time passes, so waiting for the clicks before
    // running the timers would hang.
    await Promise.all([Promise.allSettled(clicks), vi.runAllTimersAsync()]);
    const heard = microphone.isOpen ? 'heard' : 'muted';
    expect(hold.isHolding && !microphone.isOpen ? 'held' : heard).toBe(outcome);
  },
);
