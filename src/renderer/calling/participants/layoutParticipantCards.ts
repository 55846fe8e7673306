/*
 * Puts up to two participants into a first and a second slot and sizes each slot by who else is
 * there and who is on the active line. Both slots are returned even when empty.
 */
import type { CallParticipantView } from '@/renderer/telephony/react';
import type { CallOverlayState } from '../overlay/callOverlayState';

export type ParticipantCardSize = 'hidden' | 'full' | 'wide' | 'narrow' | 'half';
export interface ParticipantCardSlot {
  slot: 'first' | 'second';
  participant: CallParticipantView | undefined;
  size: ParticipantCardSize;
}

const MAX_PARTICIPANT_CARDS = 2;

/** Who once was the target of a transfer keeps the second place, also when left alone with the user. */
export function layoutParticipantCards(
  overlayState: CallOverlayState,
  participants: readonly CallParticipantView[],
): [ParticipantCardSlot, ParticipantCardSlot] {
  const [one, two] = participants.slice(0, MAX_PARTICIPANT_CARDS);
  // Only the flag of the first entry is checked. A former target alone gives [undefined, one], so
  // the first slot is empty.
  const [first, second] = one?.wasInitialyTargetRole ? [two, one] : [one, two];
  const isEvenlyShared = overlayState === 'callIncoming' || (first?.isActiveLine && second?.isActiveLine);

  const sizeOf = (participant?: CallParticipantView, other?: CallParticipantView): ParticipantCardSize => {
    if (!participant) return 'hidden';
    if (!other) return 'full';
    if (isEvenlyShared) return 'half';
    return participant.isActiveLine ? 'wide' : 'narrow';
  };
  // With no participants the first slot is full instead of hidden, so that one blank card stays.
  return [
    { slot: 'first', participant: first, size: one ? sizeOf(first, second) : 'full' },
    { slot: 'second', participant: second, size: sizeOf(second, first) },
  ];
}
