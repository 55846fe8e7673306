import { k, t } from '@/i18n';
import { createPhoneNumberEntry, isAnonymousNumber } from './phoneNumbers';

type Participant = { phoneNumber: string };

export const hasAnonymousNumber = ({ phoneNumber }: Participant): boolean => isAnonymousNumber(phoneNumber);

/** The number of a call's party as the user's region writes it. */
export const formatParticipantNumber = (participant: Participant, region: string): string =>
  hasAnonymousNumber(participant)
    ? t(k.global_description_anonymous)
    : createPhoneNumberEntry(participant.phoneNumber, region).localized;
