/*
 * Translates between a contact record and the plain strings of a form, in both directions. Missing
 * fields become empty strings on the way in, and blank ones become null or an empty string on the
 * way out. Numbers are localized for display and sent as E.164, so both directions should get the
 * same region.
 */
import { localizeContactNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactFields } from '@/renderer/core/crm/toContact';
import {
  createPhoneNumberEntry,
  isValidPhoneNumber,
  localizePhoneNumber,
} from '@/renderer/core/numbers/phoneNumbers';
import type { SupportedIntegration } from '@/renderer/data';

type Label = ContactFields['phoneNumbers'][number]['label'];
export type ContactFormValues = {
  FULL_NAME: string;
  FIRST_NAME: string;
  LAST_NAME: string;
  EMAIL: string;
  ORGANIZATION: string;
  phoneNumbers: { id: string; label: Label; text: string }[];
};

const createRow = (text: string, { phoneNumberLabels }: SupportedIntegration) => ({
  id: crypto.randomUUID(),
  label: phoneNumberLabels[0] ?? 'WORK',
  text,
});

/** What the form starts with: the contact, if there is one, and the number that it was opened for. */
export function createFormValues(
  integration: SupportedIntegration,
  region: string,
  contact?: ContactRecord,
  newPhoneNumber = '',
): ContactFormValues {
  // A number that isn't valid in the region counts as none at all.
  const isValid = newPhoneNumber !== '' && isValidPhoneNumber(newPhoneNumber, region);
  const newNumber = isValid ? localizePhoneNumber(newPhoneNumber, region) : '';
  const numbers = (contact?.phoneNumbers ?? []).map((number) => ({
    id: number.id,
    label: (number.label ?? 'WORK') as Label,
    text: localizeContactNumber(number, region),
  }));
  // An existing contact with 2 numbers gets a third row for a valid new number and stays at 2
  // otherwise. A new contact always gets a row, if need be an empty one.
  return {
    FULL_NAME: contact?.name ?? '',
    FIRST_NAME: contact?.firstName ?? '',
    LAST_NAME: contact?.lastName ?? '',
    EMAIL: contact?.email ?? '',
    ORGANIZATION: contact?.organization ?? '',
    phoneNumbers: newNumber || !contact ? [...numbers, createRow(newNumber, integration)] : numbers,
  };
}

/** What the CRM gets: only the fields that it knows. A new contact has no empty ones, a changed one may. */
export function toContactFields(
  values: ContactFormValues,
  { contactAttributes }: SupportedIntegration,
  region: string,
  isNew: boolean,
): ContactFields {
  // Null for a field that the CRM doesn't have. Blank text gives null for a new contact but '' for
  // a changed one, which tells a cleared field from an unknown one.
  const read = (field: Exclude<keyof ContactFormValues, 'phoneNumbers'>) =>
    contactAttributes.includes(field) ? values[field].trim() || (isNew ? null : '') : null;
  // Rows without text are dropped, so the empty starting row is never sent.
  return {
    name: read('FULL_NAME'),
    firstName: read('FIRST_NAME'),
    lastName: read('LAST_NAME'),
    email: read('EMAIL'),
    organization: read('ORGANIZATION'),
    scope: isNew && contactAttributes.includes('SCOPE') ? 'SHARED' : null,
    isTeam: null,
    phoneNumbers: values.phoneNumbers
      .filter(({ text }) => text.trim())
      .map(({ label, text }) => ({ label, phoneNumber: createPhoneNumberEntry(text.trim(), region).e164 })),
  };
}
