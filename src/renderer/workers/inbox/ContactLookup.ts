import { DAY_MS } from '@/renderer/core/formats';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { TtlCache } from './TtlCache';

/** Null for a number that belongs to no contact. */
export type ContactIds = ReadonlyMap<string, string | null>;

/** Asks the CRMs which of these numbers belong to a contact. */
export type FetchPhoneNumberMap = (numbers: string[]) => Promise<Record<string, string>>;

const CHUNK_SIZE = 100;

const chunkPhoneNumbers = (numbers: string[]) =>
  Array.from({ length: Math.ceil(numbers.length / CHUNK_SIZE) }, (_, index) =>
    numbers.slice(index * CHUNK_SIZE, (index + 1) * CHUNK_SIZE),
  );

/** Finds the contacts behind numbers, and remembers every answer for a day. */
export class ContactLookup {
  readonly #contactLookupCache = new TtlCache<string | null>({ ttlMs: DAY_MS, maxItems: 10_000 });
  readonly #fetchMap: FetchPhoneNumberMap;
  #resetCount = 0;

  constructor(fetchMap: FetchPhoneNumberMap) {
    this.#fetchMap = fetchMap;
  }

  /** Never fails: the numbers of a failed request are missing from the result, and asked for again next time. */
  async lookupContactIdsForNumbers(numbers: readonly string[], region: string): Promise<ContactIds> {
    const known = new Map(this.getKnown(numbers));
    const missing = [...new Set(numbers)].filter((number) => !known.has(number));
    const answers = await Promise.all(
      chunkPhoneNumbers(missing).map((chunk) => this.#fetchChunk(chunk, region)),
    );
    return new Map([...known, ...answers.flat()]);
  }

  /** What can be said without asking. */
  getKnown(numbers: readonly string[]): ContactIds {
    return new Map(
      numbers.flatMap((number) => {
        const contactId = this.#contactLookupCache.get(number);
        return contactId === undefined ? [] : [[number, contactId]];
      }),
    );
  }

  reset(): void {
    this.#resetCount++;
    this.#contactLookupCache.reset();
  }

  async #fetchChunk(numbers: string[], region: string): Promise<[string, string | null][]> {
    const resetCount = this.#resetCount;
    try {
      const answer = Object.entries(await this.#fetchMap(numbers));
      const found = new Map(answer.map(([number, contactId]) => [toE164(number, region), contactId]));
      return numbers.map((number) => {
        const contactId = found.get(number) ?? null;
        // An answer from before a reset may be just what the reset was meant to forget.
        if (resetCount === this.#resetCount) this.#contactLookupCache.set(number, contactId);
        return [number, contactId];
      });
    } catch (error) {
      console.error('Could not update map', error);
      return [];
    }
  }
}
