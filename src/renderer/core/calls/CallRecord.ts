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
