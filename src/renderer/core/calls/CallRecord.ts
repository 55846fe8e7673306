import type { ContactRecord } from '../crm/contactRecord';
import type { CallEventIdentifier, CallInfo, CallParticipant } from './CallInfo';

export type CallParticipantView = CallParticipant & { contact: ContactRecord | null };

/** One call with its parties' contacts, as plain data. */
export interface CallRecord extends Omit<CallInfo, 'participants' | 'initialParticipant'> {
  id: string;
  inboxEventIdentifier: CallEventIdentifier;
  initialParticipant: CallParticipantView;
  participants: CallParticipantView[];
}

/** Whom the user's log is about: once a colleague has handed somebody over and left, that is who stayed. */
export function getLoggedParty({ initialParticipant, participants }: CallRecord): CallParticipantView {
  const [party, ...others] = participants;
  const isHandedOver = party?.role === 'INITIAL' && !party.wasInitialyTargetRole && others.length === 0;
  return isHandedOver ? party : initialParticipant;
}
