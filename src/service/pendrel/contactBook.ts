/*
 * Holds the contacts of one account in a single array, sorted by name across all its CRMs, and
 * finds, creates, changes and deletes them. Every insertion looks for its place in that order, so
 * the array handed to the constructor must already be sorted in the same way. Typed data passes
 * through one conversion that describes the phone numbers before it is stored.
 */
import { randomInt } from 'node:crypto';
import parsePhoneNumber from 'libphonenumber-js';
import type { z } from 'zod';
import { type DorixContact, IntegrationErrorType, type zContactData } from '@/renderer/data';
import { describeNumber, getContacts, homeOf } from '../demo/contacts';
import { contactNotFound, contactRefused } from './problems';

export type ContactData = z.output<typeof zContactData>;

const collator = new Intl.Collator('de');
/**
 * A missing name falls back to first and last name, then to the organization. An empty name skips
 * the first step: "" with the organization "Acme" sorts as "Acme", even if there is a first name.
 */
const sortName = ({ name, firstName, lastName, organization }: DorixContact) =>
  (name ?? [firstName, lastName].filter(Boolean).join(' ')) || (organization ?? '');

const lastSortName = (contact: DorixContact) => contact.lastName || sortName(contact);

/**
 * Sorts a copy, because the book relies on its own order.
 */
export const sortByLastName = (contacts: DorixContact[]): DorixContact[] =>
  contacts.toSorted((a, b) => collator.compare(lastSortName(a), lastSortName(b)));

export function createSortedContacts(accountId: string): DorixContact[] {
  // Each contact is copied, so that replacing a field here doesn't reach the source list, and its
  // name is worked out once and not at every comparison.
  const named = getContacts(accountId).map((contact) => ({
    contact: { ...contact },
    name: sortName(contact),
  }));
  return named.sort((a, b) => collator.compare(a.name, b.name)).map(({ contact }) => contact);
}

/** It is no public number, and stays as it was typed. */
const isExtension = (number: string) => number.length <= 5;

/** All contacts of an account's CRMs. */
export class ContactBook {
  readonly #accountId: string;

  constructor(
    accountId: string,
    readonly contacts: DorixContact[],
  ) {
    this.#accountId = accountId;
  }

  find(source: string, id: string): DorixContact {
    const contact = this.contacts.find((each) => each.source === source && each.id === id);
    if (!contact) throw contactNotFound();
    return contact;
  }

  countOf(source: string): number {
    return this.contacts.filter((contact) => contact.source === source).length;
  }

  add(contacts: DorixContact[]): void {
    for (const contact of contacts) this.#insert(contact);
  }

  findByNumber(number: string): DorixContact[] {
    // "+49 (30) 123456" becomes "+4930123456", while "204" is compared as it is. The length is
    // that of the raw text, signs and spaces included.
    const e164 = isExtension(number) ? number : `+${number.replace(/\D/g, '')}`;
    return this.contacts.filter(({ phoneNumbers }) => phoneNumbers.some((each) => each.e164 === e164));
  }

  #toFields({ phoneNumbers, ...data }: ContactData): Omit<DorixContact, 'id' | 'source'> {
    const home = homeOf(this.#accountId);
    return {
      ...data,
      phoneNumbers: phoneNumbers.map(({ label, phoneNumber }) => {
        // Numbers without a country code are read as numbers of the account's home. What can't be
        // parsed is kept as typed.
        const parsed = isExtension(phoneNumber) ? undefined : parsePhoneNumber(phoneNumber, home);
        return describeNumber(parsed?.number ?? phoneNumber, home, label);
      }),
    };
  }

  create(source: string, data: ContactData): DorixContact {
    // Only contacts of the same CRM compete for an address, and a contact without one is never in
    // conflict.
    const isTaken =
      data.email && this.contacts.some((each) => each.source === source && each.email === data.email);
    if (isTaken)
      throw contactRefused(
        409,
        IntegrationErrorType.CONTACT_CREATE_ERROR_EMAIL_CONFLICT,
        'The e-mail address is taken',
      );
    // The id has digits only, which listEntities and getEntity need when they turn it into a
    // number and cut it at hyphens.
    const id = String(randomInt(1e6, 1e9));
    return this.#insert({ id, source, type: 'contacts', scope: 'SHARED', ...this.#toFields(data) });
  }

  update(source: string, id: string, data: ContactData): DorixContact {
    // Taking the contact out and inserting it again moves it to its new place when the name
    // changes. A missing or read-only contact throws before anything is removed. Fields that the
    // data lacks survive, but the phone numbers are replaced as a whole.
    return this.#insert({ ...this.delete(source, id), ...this.#toFields(data) });
  }

  delete(source: string, id: string): DorixContact {
    const contact = this.find(source, id);
    if (contact.readonly) throw contactRefused(400, 'about:blank', 'The contact is read-only');
    this.contacts.splice(this.contacts.indexOf(contact), 1);
    return contact;
  }

  /** The pages of the list follow the order of names. */
  #insert(contact: DorixContact): DorixContact {
    // The place is before the first greater name, so equal names keep their order of arrival. With
    // Anna and Carl in the book, Bea goes in at 1; for Dora findIndex gives -1 and she goes to the
    // end.
    const after = this.contacts.findIndex((each) => collator.compare(sortName(each), sortName(contact)) > 0);
    this.contacts.splice(after < 0 ? this.contacts.length : after, 0, contact);
    return contact;
  }
}
