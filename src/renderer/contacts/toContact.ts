/*
 * Maps a contact field by field without changing its input. Most absent values become null, while
 * `readonly`, `priority` and `isTeam` become undefined.
 */
import type { DorixContact } from '@/renderer/data';
import type { ContactRecord } from './contactRecord';

/** Turns the integration platform's contact into the app's. */
export function toContact(contact: DorixContact): ContactRecord {
  // Two CRMs may use the same raw id, so the source goes in front: "HUBSPOT" and "2" give
  // "HUBSPOT_2". The ids of the phone numbers build on this one.
  const id = `${contact.source}_${contact.id}`;
  return {
    id,
    source: contact.source,
    name: contact.name ?? null,
    firstName: contact.firstName ?? null,
    lastName: contact.lastName ?? null,
    organization: contact.organization ?? null,
    email: contact.email ?? null,
    avatarUrl: contact.avatarUrl ?? null,
    contactUrl: contact.contactUrl ?? null,
    phoneNumbers: contact.phoneNumbers.map((number) => ({
      ...number,
      label: number.label ?? '',
      id: `${id}_${number.e164}`,
    })),
    readonly: contact.readonly ?? undefined,
    type: contact.type,
    relatesTo: contact.relatesTo ?? [],
    priority: contact.priority ?? undefined,
    isTeam: contact.isTeam ?? undefined,
    scope: contact.scope,
  };
}
