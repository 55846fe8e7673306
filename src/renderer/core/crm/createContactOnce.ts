import type { SupportedIntegration } from '@/renderer/data';
import { contactsLogger } from '../logging';
import type { ContactRecord } from './contactRecord';
import { integrationPlatformService } from './integrationPlatformService';
import { isRefusal } from './platformErrors';
import type { ContactFields } from './toContact';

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

export type CreateContact = (creation: Creation) => Promise<ContactRecord>;

/**
 * For one form: its function creates a contact. One that the CRM has taken without an answer isn't created again by the
 * next try.
 */
export function createContactOnce(): CreateContact {
  let unanswered: Creation | undefined;
  return async (creation) => {
    const { integration, fields } = creation;
    const created =
      unanswered?.integration.name === integration.name ? await findCreated(unanswered) : undefined;
    if (created && isMadeOf(created, fields)) return created;
    if (created) return integrationPlatformService.updateContact(integration, fields, created);
    unanswered = creation;
    try {
      return await integrationPlatformService.createContact(integration, integration, fields);
    } catch (error) {
      if (isRefusal(error)) unanswered = undefined;
      throw error;
    }
  };
}
