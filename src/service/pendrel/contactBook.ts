import { randomInt } from 'node:crypto';
import parsePhoneNumber from 'libphonenumber-js';
import type { z } from 'zod';
import type { DorixContact, zContactData } from '@/renderer/data';
import { describeNumber, getContacts, homeOf } from '../demo/contacts';
import { contactNotFound, createProblem } from './problems';

export type ContactData = z.output<typeof zContactData>;

const sortName = ({ name, firstName, lastName, organization }: DorixContact) =>
  (name ?? [firstName, lastName].filter(Boolean).join(' ')) || (organization ?? '');

export function createSortedContacts(accountId: string): DorixContact[] {
  const collator = new Intl.Collator('de');
  const named = getContacts(accountId).map((contact) => ({
    contact: { ...contact },
    name: sortName(contact),
  }));
  return named.sort((a, b) => collator.compare(a.name, b.name)).map(({ contact }) => contact);
}

/** All contacts of an account's CRMs. */
export class ContactBook {
  constructor(
    private readonly accountId: string,
    readonly contacts: DorixContact[],
  ) {}

  find(source: string, id: string): DorixContact {
    const contact = this.contacts.find((each) => each.source === source && each.id === id);
    if (!contact) throw contactNotFound();
    return contact;
  }

  findByNumber(number: string): DorixContact[] {
    const e164 = number.length > 5 ? `+${number.replace(/\D/g, '')}` : number;
    return this.contacts.filter(({ phoneNumbers }) => phoneNumbers.some((each) => each.e164 === e164));
  }

  private toFields({ phoneNumbers, ...data }: ContactData): Omit<DorixContact, 'id' | 'source'> {
    const home = homeOf(this.accountId);
    return {
      ...data,
      phoneNumbers: phoneNumbers.map(({ label, phoneNumber }) =>
        describeNumber(parsePhoneNumber(phoneNumber, home)?.number ?? phoneNumber, home, label),
      ),
    };
  }

  create(source: string, data: ContactData): DorixContact {
    const isTaken =
      data.email && this.contacts.some((each) => each.source === source && each.email === data.email);
    if (isTaken) throw createProblem(409, 'Conflict', 'contact/create-error/email-conflict');
    const contact: DorixContact = {
      id: String(randomInt(1e6, 1e9)),
      source,
      scope: 'SHARED',
      ...this.toFields(data),
    };
    const after = this.contacts.findIndex(
      (each) => sortName(each).localeCompare(sortName(contact), 'de') > 0,
    );
    this.contacts.splice(after < 0 ? this.contacts.length : after, 0, contact);
    return contact;
  }

  update(source: string, id: string, data: ContactData): DorixContact {
    return Object.assign(this.find(source, id), this.toFields(data));
  }

  delete(source: string, id: string) {
    this.contacts.splice(this.contacts.indexOf(this.find(source, id)), 1);
  }
}
