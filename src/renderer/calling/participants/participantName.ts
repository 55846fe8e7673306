import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import type { CallParticipantView } from '@/renderer/telephony/react';

/** What the other party is called in sentences; empty when there is none. */
export function getParticipantName(participant: CallParticipantView | undefined, region: string): string {
  if (!participant) return '';
  const { phoneNumber, contact } = participant;
  return displayTitleFor(phoneNumber, contact, null, region).title || phoneNumber;
}
