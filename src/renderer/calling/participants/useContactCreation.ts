/*
 * Joins a participant's number, the inbox event of the call and the place where the user started
 * into one dispatch of startContactCreation.
 */
import { startContactCreation } from '@/renderer/contacts/startContactCreation';
import { hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { useAppDispatch, useAppSelector } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';

type CreateContact = (participant: CallParticipantView, startingPoint: 'Call Header' | 'Shortcut') => void;

/** Opens the form for a new contact with the party's number; undefined when the user may not write contacts. */
export function useContactCreation({
  inboxEventIdentifier,
}: Pick<CallView, 'inboxEventIdentifier'>): CreateContact | undefined {
  const dispatch = useAppDispatch();
  const canWrite = useAppSelector(({ integrations }) =>
    integrations.grantedFeatures.includes('CONTACT_WRITE'),
  );
  // Stands after both hooks, so that their order stays the same when the permission changes
  // between renders.
  if (!canWrite) return undefined;
  return (participant, startingPoint) => {
    // An anonymous party has no number worth saving, so the form starts without one.
    const phoneNumber = hasAnonymousNumber(participant) ? undefined : participant.phoneNumber;
    dispatch(startContactCreation(startingPoint, phoneNumber, inboxEventIdentifier.docId));
  };
}
