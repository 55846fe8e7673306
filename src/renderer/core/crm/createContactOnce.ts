import type { SupportedIntegration } from '@/renderer/data';
import { contactsLogger } from '../logging';
import type { ContactRecord } from './contactRecord';
import { integrationPlatformService } from './integrationPlatformService';
import { isRefusal } from './platformErrors';
import type { ContactFields } from './toContact';

type Creation = { integration: SupportedIntegration; fields: ContactFields };

const TEXT_FIELDS = ['name', 'firstName', 'lastName', 'organization', 'email'] as const;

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

/** What a new contact simply doesn't get has to be cleared in one that exists. */
function clearEmptied(fields: ContactFields, before: ContactFields): ContactFields {
  const emptied = TEXT_FIELDS.filter((field) => before[field] && !fields[field]);
  return { ...fields, ...Object.fromEntries(emptied.map((field) => [field, ''])) };
}

export type CreateContact = (creation: Creation) => Promise<ContactRecord>;

/**
 * For one form: its function creates a contact, and from then on changes it. One that the CRM has taken without an answer
 * isn't created again by the next try either.
 */
export function createContactOnce(onCreated: (contact: ContactRecord) => void): CreateContact {
  let sent: Creation | undefined;
  let created: ContactRecord | undefined;

  async function create(creation: Creation): Promise<ContactRecord> {
    const { integration, fields } = creation;
    sent = creation;
    try {
      return await integrationPlatformService.createContact(integration, integration, fields);
    } catch (error) {
      if (isRefusal(error)) sent = undefined;
      throw error;
    }
  }
  return async (creation) => {
    const { integration, fields } = creation;
    if (sent?.integration.name !== integration.name) sent = created = undefined;
    if (!created) {
      created = (sent && (await findCreated(sent))) ?? (await create(creation));
      onCreated(created);
    }
    if (sent && JSON.stringify(sent.fields) !== JSON.stringify(fields)) {
      const changed = clearEmptied(fields, sent.fields);
      created = await integrationPlatformService.updateContact(integration, changed, created);
      sent = creation;
    }
    return created;
  };
}
