/*
 * Turns a contact's partly filled name fields into the title and subtitle it is shown with, and
 * picks an avatar's kind and initials. The name format is module state that the formatters read
 * when called without one. Titles fall back from person to organization, e-mail address and first
 * phone number.
 */
import type { ContactNameFormat } from '@/renderer/data';
import type { ContactRecord } from './contactRecord';

export type ContactDisplayName = { title: string; subTitle: string };
export type ContactAvatarType = 'contact' | 'organization' | 'unknown';

type Name = string | null | undefined;

/**
 * Default parameters read this on each call, so a change shows in the next name formatted.
 */
let contactNameFormat: ContactNameFormat | undefined;

/** The signed-in user's setting, the default of every function here. */
export function setContactNameFormat(format: ContactNameFormat | undefined): void {
  contactNameFormat = format;
}

export function formatPersonName(
  firstName: Name,
  lastName: Name,
  fullName?: Name,
  format = contactNameFormat,
): string {
  if (firstName && lastName) {
    return format === 'LAST_NAME_FIRST_NAME' ? `${lastName}, ${firstName}` : `${firstName} ${lastName}`;
  }
  return fullName || firstName || lastName || '';
}

export function buildContactDisplayName(
  contact: ContactRecord,
  format = contactNameFormat,
): ContactDisplayName | null {
  const { name, firstName, lastName, organization, email, phoneNumbers } = contact;
  // The CRM's own full name wins, unless the user wants the last name first.
  const isLastNameFirst = format === 'LAST_NAME_FIRST_NAME' && firstName && lastName;
  // With last name first, Ann Berg skips `name` and becomes "Berg, Ann"; without a last name,
  // `name` is used after all.
  const person = (!isLastNameFirst && name) || formatPersonName(firstName, lastName, name, format);
  if (person) return { title: person, subTitle: organization ?? '' };
  if (organization) return { title: organization, subTitle: email ?? '' };
  const title = email || phoneNumbers[0]?.localized;
  return title ? { title, subTitle: '' } : null;
}

export const getContactDisplayName = (
  contact: ContactRecord,
  format = contactNameFormat,
): ContactDisplayName => buildContactDisplayName(contact, format) ?? { title: '', subTitle: '' };

export function getContactAvatarType(contact: ContactRecord): ContactAvatarType {
  if (contact.type === 'companies' || contact.type === 'accounts') return 'organization';
  const isPerson = contact.type === 'contacts' || contact.type === 'users' || contact.type === 'leads';
  return isPerson && getContactDisplayName(contact).title === 'unknown' ? 'unknown' : 'contact';
}

/** The two parts whose first characters an avatar shows. */
export function splitNameForInitials(name: string, avatarType: string): [string, string] {
  if (avatarType === 'number') return [name, ''];
  if (avatarType !== 'contact') return ['', ''];
  // The greedy first group cuts at the last whitespace that a letter, digit or underscore follows:
  // "Ann Marie Berg" gives "Ann Marie" and "Berg". A single word stays whole.
  const parts = /^(.+)\s+([\p{L}\p{N}_]+)/u.exec(name);
  return parts ? [parts[1]!, parts[2]!] : [name || '?', ''];
}
