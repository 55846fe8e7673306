import { sha1 } from 'js-sha1';
import {
  type CountryCode,
  isSupportedCountry,
  type PhoneNumber,
  parsePhoneNumberFromString,
} from 'libphonenumber-js/max';
import { k, t } from '@/i18n';

export type PhoneNumberType = 'STANDARD' | 'DIRECT_DIAL' | 'SIPURI' | 'INVALID';

/** A number as the user typed or picked it, ready to dial and to show. */
export type PhoneNumberEntry = {
  id: string;
  label: string | null;
  e164: string;
  localized: string;
  type: PhoneNumberType;
};

const SHORT_NUMBER_LENGTH = 5;

export const isAnonymousNumber = (number: string | null | undefined): boolean =>
  /^(anonymous|suppressed)$/i.test(number ?? '');

const isCustomCallerId = (number: string | null | undefined): boolean => /^custom$/i.test(number ?? '');

/** Short numbers are direct-dial numbers of the account and are kept as typed. */
export const isShortNumber = (number: string | null | undefined): boolean =>
  !!number && number.length <= SHORT_NUMBER_LENGTH;

type ParsedNumber = { phone: PhoneNumber; isValid: boolean };

const MAX_PARSED_NUMBERS = 2000;
/** Parsing and validating are slow, and an inbox holds the same numbers again and again. */
const parsedNumbers = new Map<string, ParsedNumber | undefined>();

function parse(number: string, region?: string): ParsedNumber | undefined {
  const country = region?.toUpperCase();
  const defaultCountry = country && isSupportedCountry(country) ? (country as CountryCode) : undefined;
  const key = number.startsWith('+') ? number : `${defaultCountry} ${number}`;
  if (!parsedNumbers.has(key)) {
    if (parsedNumbers.size >= MAX_PARSED_NUMBERS) parsedNumbers.clear();
    const phone = parsePhoneNumberFromString(number, defaultCountry);
    parsedNumbers.set(key, phone && { phone, isValid: phone.isValid() });
  }
  return parsedNumbers.get(key);
}

export const isValidPhoneNumber = (number: string, region: string): boolean =>
  isShortNumber(number) || !!parse(number, region)?.isValid;

export function toE164(number: string, region: string): string {
  const parsed = parse(number, region);
  return parsed?.isValid ? parsed.phone.number : number;
}

export function localizePhoneNumber(number: string, region: string): string {
  if (isAnonymousNumber(number)) return t(k.global_description_anonymous);
  if (isCustomCallerId(number)) return t(k.settingsPhonesDetail_changeCallerIdManually_input_description);
  const parsed = parse(number, region);
  if (!parsed?.isValid || !parsed.phone.country) return number;
  const { phone } = parsed;
  return phone.country === region.toUpperCase() ? phone.formatNational() : phone.formatInternational();
}

/** The document database stores numbers without "+": gives the "+" back to every possible E.164 number. */
export function normalizeStoredPhoneNumber(number: string): string {
  if (!number || isAnonymousNumber(number) || isShortNumber(number)) return number;
  const candidate = `+${number}`;
  const parsed = parse(candidate);
  return parsed?.phone.number === candidate && (parsed.isValid || parsed.phone.isPossible())
    ? candidate
    : number;
}

export const normalizeRemoteNumber = (number: string | null | undefined): string =>
  number?.trim() ? normalizeStoredPhoneNumber(number) : 'suppressed';

export const removePlusPrefix = (number: string): string =>
  isAnonymousNumber(number) ? number : number.replace('+', '');

// ---------- What users type and paste ----------

/** Numbers copied from other programs often carry marks for the writing direction. */
export const stripInvisibleMarks = (text: string): string =>
  text.replace(/[\u202d\u200b\u202c]/g, '').replaceAll('\u00a0', ' ');

export const sanitizeDialInput = (text: string): string =>
  stripInvisibleMarks(text).replace(/[^@\d*#+a-z]/gi, '');

export const extractDialableCharacters = (text: string): string | null =>
  text.replace(/[^+\d*#]/g, '') || null;

/** Whether a text is meant as a number, not as a name. */
export const isDialableInput = (text: string): boolean => /^[\d\s*/+().-]{0,20}$/.test(text);

export function createPhoneNumberEntry(number: string, region: string, label = 'WORK'): PhoneNumberEntry {
  const isShort = isShortNumber(number);
  return {
    id: sha1(number),
    label,
    e164: isShort ? number : toE164(number, region),
    localized: localizePhoneNumber(number, region),
    type: isShort ? 'DIRECT_DIAL' : 'STANDARD',
  };
}
