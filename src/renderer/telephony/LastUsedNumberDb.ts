import type { Table } from 'dexie';

interface LastUsedNumberEntry {
  /** Contact id and channel id, joined by a colon. */
  id: string;
  contactId: string;
  channelId: string;
  e164: string;
  timestamp: number;
}

/** Remembers with which number a contact was last reached from each channel. It never leaves this computer. */
class LastUsedNumberDb {
  #entries: Table<LastUsedNumberEntry, string> | undefined;

  async save(contactId: string, channelId: string, e164: string): Promise<void> {
    await (await this.#open()).put({
      id: `${contactId}:${channelId}`,
      contactId,
      channelId,
      e164,
      timestamp: Date.now(),
    });
  }

  /** The numbers by contact id. */
  async getByChannelId(channelId: string): Promise<Map<string, string>> {
    const entries = await (await this.#open()).where({ channelId }).toArray();
    return new Map(entries.map(({ contactId, e164 }) => [contactId, e164]));
  }

  /** The database client isn't needed to dial. */
  async #open(): Promise<Table<LastUsedNumberEntry, string>> {
    const { Dexie } = await import('dexie');
    if (!this.#entries) {
      const database = new Dexie('LastUsedNumberDb');
      database.version(1).stores({ entries: 'id, contactId, channelId, e164, timestamp' });
      this.#entries = database.table('entries');
    }
    return this.#entries;
  }
}

export const lastUsedNumberDb = new LastUsedNumberDb();
