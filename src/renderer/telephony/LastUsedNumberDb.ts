import Dexie, { type Table } from 'dexie';

interface LastUsedNumberEntry {
  /** Contact id and channel id, joined by a colon. */
  id: string;
  contactId: string;
  channelId: string;
  e164: string;
  timestamp: number;
}

/** Remembers with which number a contact was last reached from each channel. It never leaves this computer. */
class LastUsedNumberDb extends Dexie {
  readonly #entries!: Table<LastUsedNumberEntry, string>;

  constructor() {
    super('LastUsedNumberDb');
    this.version(1).stores({ entries: 'id, contactId, channelId, e164, timestamp' });
  }

  async save(contactId: string, channelId: string, e164: string): Promise<void> {
    await this.#entries.put({
      id: `${contactId}:${channelId}`,
      contactId,
      channelId,
      e164,
      timestamp: Date.now(),
    });
  }

  /** The numbers by contact id. */
  async getByChannelId(channelId: string): Promise<Map<string, string>> {
    const entries = await this.#entries.where({ channelId }).toArray();
    return new Map(entries.map(({ contactId, e164 }) => [contactId, e164]));
  }
}

export const lastUsedNumberDb = new LastUsedNumberDb();
