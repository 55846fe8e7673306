import type { z } from 'zod';
import { k, t } from '@/i18n';
import { type DorixContact, IntegrationEntityType, type zContactData } from '@/renderer/data';
import { contactsLogger } from '../logging/loggers';
import type { ContactPhoneNumber, ContactRecord } from './contactRecord';

type ContactData = z.input<typeof zContactData>;

/** What a contact form holds; null where the CRM has no such field. */
export type ContactFields = {
  [Field in keyof Omit<ContactData, 'avatarUrl' | 'phoneNumbers'>]: ContactData[Field] | null;
} & Pick<ContactData, 'phoneNumbers'>;

const ENTITY_TYPES: readonly unknown[] = Object.values(IntegrationEntityType);

/** CRMs don't always keep to the agreed form, and a name that is no text would break the screens. */
const asText = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** Turns the integration platform's contact into the app's. */
export function toContact(contact: DorixContact): ContactRecord {
  const id = `${contact.source}_${contact.id}`;
  const phoneNumbers = Array.isArray(contact.phoneNumbers) ? contact.phoneNumbers : [];
  return {
    id,
    source: contact.source,
    name: asText(contact.name),
    firstName: asText(contact.firstName),
    lastName: asText(contact.lastName),
    organization: asText(contact.organization),
    email: asText(contact.email),
    avatarUrl: asText(contact.avatarUrl),
    contactUrl: asText(contact.contactUrl),
    phoneNumbers: phoneNumbers.flatMap((number): ContactPhoneNumber | [] => {
      const e164 = asText(number?.e164);
      if (!e164) return [];
      const localized = asText(number.localized) ?? e164;
      return { id: `${id}_${e164}`, label: asText(number.label), type: number.type, e164, localized };
    }),
    readonly: contact.readonly ?? undefined,
    type: ENTITY_TYPES.includes(contact.type) ? contact.type : undefined,
    relatesTo: Array.isArray(contact.relatesTo) ? contact.relatesTo : [],
    priority: contact.priority ?? undefined,
    isTeam: contact.isTeam ?? undefined,
    scope: contact.scope,
  };
}

/** The list that a CRM answered with. What names no contact is left out, the rest stays usable. */
export function readContactList<T>(
  answer: { list?: T[] } | undefined,
  getContact: (item: T) => DorixContact | null | undefined,
): T[] {
  if (!Array.isArray(answer?.list)) throw new Error(t(k.global_pendrel_BRIDGE_ERROR));
  return answer.list.filter((item) => {
    const contact = item && getContact(item);
    const isUsable = !!contact?.id && !!contact.source;
    if (!isUsable) contactsLogger.warn('Contact has invalid format.');
    return isUsable;
  });
}

export const readContacts = (answer: { list: DorixContact[] }): ContactRecord[] =>
  readContactList(answer, (contact) => contact).map(toContact);

/** The form in which a CRM takes a contact; nothing else of the app's record is written. */
export const toContactInput = ({
  name,
  firstName,
  lastName,
  email,
  organization,
  isTeam,
  scope,
  phoneNumbers,
}: ContactFields): ContactData => ({
  name: name ?? undefined,
  firstName: firstName ?? undefined,
  lastName: lastName ?? undefined,
  email: email ?? undefined,
  organization: organization ?? undefined,
  isTeam: isTeam ?? undefined,
  scope: scope ?? undefined,
  phoneNumbers,
});
