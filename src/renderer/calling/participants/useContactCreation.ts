import { amplitudeTrack } from '@/renderer/core/analytics';
import { hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { setCurrentSlideover, useAppDispatch, useAppSelector } from '@/renderer/store';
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
  if (!canWrite) return undefined;
  const sessionId = inboxEventIdentifier.docId;
  return (participant, startingPoint) => {
    amplitudeTrack({
      name: 'Contact Creation Started',
      properties: { call_id: sessionId, contact_creation_starting_point: startingPoint },
    });
    const phoneNumber = hasAnonymousNumber(participant) ? undefined : participant.phoneNumber;
    dispatch(setCurrentSlideover({ type: 'contactCreate', params: { phoneNumber, sessionId } }));
  };
}
