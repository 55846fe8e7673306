import { useRef } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isRefusal } from '@/renderer/core/crm/platformErrors';
import type { ContactFields } from '@/renderer/core/crm/toContact';
import { contactsLogger } from '@/renderer/core/logging';
import type { SupportedIntegration } from '@/renderer/data';

type Creation = { integration: SupportedIntegration; fields: ContactFields };

/** Holds exactly what was sent: a namesake who was there before has another number or e-mail address. */
const isMadeOf = (contact: ContactRecord, fields: ContactFields): boolean =>
  // A CRM makes the full name of its parts, or the parts of it.
  (['name', 'firstName', 'lastName'] as const).every(
    (name) => !fields[name] || fields[name] === contact[name],
  ) &&
  (['organization', 'email'] as const).every(
    (field) => (fields[field] || null) === (contact[field] || null),
  ) &&
  fields.phoneNumbers.length === contact.phoneNumbers.length &&
  fields.phoneNumbers.every(({ phoneNumber }) =>
    contact.phoneNumbers.some(({ e164 }) => e164 === phoneNumber),
  );

/** Creating knows no id of the app's own, so a contact is recognised by all that was sent. */
async function findCreated({ integration, fields }: Creation): Promise<ContactRecord | undefined> {
  const { name, firstName, lastName, email, phoneNumbers } = fields;
  const query =
    [name, firstName, lastName].filter(Boolean).join(' ') || email || phoneNumbers[0]?.phoneNumber;
  if (!query) return undefined;
  try {
    const hits = await integrationPlatformService.getSearchResults(query);
    return hits
      .map(({ document }) => document)
      .find((contact) => contact.source === integration.name && isMadeOf(contact, fields));
  } catch (error) {
    contactsLogger.warn('Could not look for a contact that may have been created', error);
    return undefined;
  }
}

/** Creates a contact. One that the CRM has taken without an answer isn't created again by the next try. */
export function useCreateOnce() {
  const unanswered = useRef<Creation>(undefined);
  return async (creation: Creation): Promise<ContactRecord> => {
    const { integration, fields } = creation;
    const last = unanswered.current;
    const created = last?.integration.name === integration.name ? await findCreated(last) : undefined;
    if (created && isMadeOf(created, fields)) return created;
    if (created) return integrationPlatformService.updateContact(integration, fields, created);
    unanswered.current = creation;
    try {
      return await integrationPlatformService.createContact(integration, integration, fields);
    } catch (error) {
      if (isRefusal(error)) unanswered.current = undefined;
      throw error;
    }
  };
}
