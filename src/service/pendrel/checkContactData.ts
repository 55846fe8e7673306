/*
 * Checks a contact's data against what the CRM's document says it supports, and throws at the
 * first breach. The fields come first, then the count of numbers, then their labels, so data with
 * several faults reports only the earliest.
 */
import { IntegrationErrorType, type SupportedIntegrationDocument } from '@/renderer/data';
import type { ContactData } from './contactBook';
import { contactRefused } from './problems';

const ATTRIBUTES = {
  name: 'FULL_NAME',
  firstName: 'FIRST_NAME',
  lastName: 'LAST_NAME',
  email: 'EMAIL',
  organization: 'ORGANIZATION',
  scope: 'SCOPE',
} as const;

/** Refuses what the CRM would refuse: fields and labels that it doesn't have, a label twice, too many numbers. */
export function checkContactData(data: ContactData, crm: SupportedIntegrationDocument): void {
  for (const [field, attribute] of Object.entries(ATTRIBUTES)) {
    const value = data[field as keyof typeof ATTRIBUTES];
    // An empty string counts as given here, so even a blank field is refused if the CRM lacks it.
    if (value !== undefined && !crm.contactAttributes.includes(attribute)) {
      throw contactRefused(400, 'about:blank', `The CRM has no field "${field}"`);
    }
    // Here an empty string counts as missing: a required name of "" is refused like an absent one.
    if (!value && crm.requiredContactAttributes.includes(attribute)) {
      throw contactRefused(400, 'about:blank', `The CRM needs the field "${field}"`);
    }
  }
  const labels = data.phoneNumbers.map(({ label }) => label);
  if (labels.length > (crm.limitations?.maxNumbersPerContact ?? Infinity)) {
    throw contactRefused(400, IntegrationErrorType.CONTACT_ERROR_TOO_MANY_NUMBERS, 'Too many numbers');
  }
  // Two numbers that are both "Work" make a set of one, and 1 < 2 means a repeat. CRMs without the
  // rule may repeat labels, but each label must still be known.
  const isRepeated = crm.hasUniquePhoneNumberLabels && new Set(labels).size < labels.length;
  if (isRepeated || labels.some((label) => !crm.phoneNumberLabels.includes(label))) {
    throw contactRefused(
      400,
      IntegrationErrorType.CONTACT_ERROR_INVALID_PHONE_TYPE,
      'Unknown or repeated label',
    );
  }
}
