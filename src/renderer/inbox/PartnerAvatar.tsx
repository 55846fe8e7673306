/*
 * Picks an avatar for the other side of a call. Without a contact the phone number serves as the
 * name, and an anonymous number gets its own type; with one, the contact's name, picture and
 * presence are used.
 */
import { useTeamContactStatus } from '@/renderer/contacts/colleagueStatus';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { Avatar, getPresenceStatusLabel } from '@/renderer/ui';

type PartnerAvatarProps = { contact: ContactRecord | null | undefined; phoneNumber: string };

/** Whom the calls of a row or thread were with; a colleague with their presence. */
export function PartnerAvatar({ contact, phoneNumber }: PartnerAvatarProps) {
  // Called before the early return because hooks must run in the same order on each render, so it
  // is also given a missing contact.
  const status = useTeamContactStatus(contact);
  if (!contact) {
    return (
      <Avatar
        type={isAnonymousNumber(phoneNumber) ? 'anonymous' : 'number'}
        name={phoneNumber}
        size="xsmall"
      />
    );
  }
  return (
    <>
      <Avatar
        type={getContactAvatarType(contact)}
        name={getContactDisplayName(contact).title}
        src={contact.avatarUrl}
        status={status}
        size="xsmall"
      />
      {status && <span className="sr-only">{getPresenceStatusLabel(status)}</span>}
    </>
  );
}
