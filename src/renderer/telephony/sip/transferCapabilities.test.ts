/*
 * Checks which accounts a rollout percentage lets in, and that the full rollout brings both
 * capabilities while the concierge one brings only the first.
 */
import { expect, test } from 'vitest';
import { resolveTransferCapabilities } from './transferCapabilities';

// 30 percent admits last digits below 3, so 2 is in and 3 is out; 9 percent rounds down to none.
test.each([
  ['4712302', 30, 0, [true, true]],
  ['4712303', 30, 0, [false, false]],
  ['4712309', 0, 100, [true, false]],
  ['4712300', 9, 0, [false, false]],
  ['4712300', 150, Number.NaN, [false, false]],
  ['471230x', 100, 100, [false, false]],
])(
  'account %s with %s and %s percent',
  (accountId, newZelTransfer, newZelTransferConciergeOnly, expected) => {
    const rollout = { accountId, isTestAccount: false, newZelTransfer, newZelTransferConciergeOnly };
    const { enableMultipleParticipants, enableTargetMetadata } = resolveTransferCapabilities(rollout);
    expect([enableMultipleParticipants, enableTargetMetadata]).toEqual(expected);
  },
);
