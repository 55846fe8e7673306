import Dexie, { type EntityTable } from 'dexie';

const STALE_AFTER_MS = 24 * 60 * 60 * 1000;

/** `id` is the phone number; without a contact the number is known to belong to none. */
type MappedNumber = { id: string; contactId?: string; timestamp: number };

/** Remembers for a day which phone numbers were looked up, and whose they are. */
class ContactsIdDb extends Dexie {
  contacts!: EntityTable<MappedNumber, 'id'>;
  #shouldReset = false;

  constructor() {
    super('ContactsIdDb');
    this.version(1).stores({ contacts: 'id, contactId, timestamp' });
  }

  async saveMany(contactIds: Map<string, string | undefined>): Promise<void> {
    const timestamp = Date.now();
    await this.contacts.bulkPut(Array.from(contactIds, ([id, contactId]) => ({ id, contactId, timestamp })));
  }

  /** The numbers that were never looked up. */
  async getDiff(numbers: string[]): Promise<string[]> {
    const known = await this.contacts.bulkGet(numbers);
    return numbers.filter((_number, index) => !known[index]);
  }

  async deleteStaleContacts(): Promise<void> {
    if (this.#shouldReset) {
      this.#shouldReset = false;
      await this.contacts.clear();
    } else {
      await this.contacts
        .where('timestamp')
        .below(Date.now() - STALE_AFTER_MS)
        .delete();
    }
  }

  async isPhoneNumberMapped(number: string): Promise<boolean> {
    return (await this.contacts.get(number)) !== undefined;
  }

  /** The next `deleteStaleContacts` deletes everything. */
  reset(): void {
    this.#shouldReset = true;
  }
}

export const contactsIdDb = new ContactsIdDb();
