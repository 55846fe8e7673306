import type { PhoneNumberLabel, SupportedIntegration } from '@/renderer/data';
import { translatePhoneNumberLabel } from '../numbers/phoneNumberLabels';
import {
  createPhoneNumberEntry,
  localizePhoneNumber,
  type PhoneNumberEntry,
  type PhoneNumberType,
} from '../numbers/phoneNumbers';
import type { ContactPhoneNumber, ContactRecord } from './contactRecord';

/** As the user's region writes it, or as the CRM does where the number follows no known plan. */
export function localizeContactNumber(
  { e164, localized }: Pick<ContactPhoneNumber, 'e164' | 'localized'>,
  region: string,
): string {
  const text = localizePhoneNumber(e164, region);
  return text === e164 ? localized : text;
}

/** Colleagues are called on their direct dial where they have one. */
const firstDirectDialNumber = <T extends { type: PhoneNumberType }>(numbers: readonly T[]): T | undefined =>
  numbers.find(({ type }) => type === 'DIRECT_DIAL') ?? numbers[0];

/** The number to call a contact on. */
export function pickContactPhoneNumber(
  { isTeam, phoneNumbers }: ContactRecord,
  region: string,
  preferredNumber?: string,
): PhoneNumberEntry {
  const isPreferred = !isTeam && !!preferredNumber;
  const number = isPreferred
    ? phoneNumbers.find(({ e164 }) => e164 === preferredNumber)
    : isTeam
      ? firstDirectDialNumber(phoneNumbers)
      : phoneNumbers[0];
  const e164 = isPreferred ? preferredNumber : (number?.e164 ?? '');
  return createPhoneNumberEntry(e164, region, translatePhoneNumberLabel(number?.label ?? null));
}

/** The label for one more number, in a CRM that takes each label once. */
export const pickUnusedPhoneNumberLabel = (
  { phoneNumberLabels }: SupportedIntegration,
  numbers: readonly { label: string | null }[],
): PhoneNumberLabel | undefined =>
  phoneNumberLabels.find((label) => numbers.every((number) => number.label !== label)) ??
  phoneNumberLabels[0];
