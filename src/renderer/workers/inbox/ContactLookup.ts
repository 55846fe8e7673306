import { DAY_MS } from '@/renderer/core/formats';
import { chunkPhoneNumbers } from '@/renderer/core/numbers/chunkPhoneNumbers';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { TtlCache } from './TtlCache';

/** Null for a number that belongs to no contact. */
export type ContactIds = ReadonlyMap<string, string | null>;

/** Asks the CRMs which of these numbers belong to a contact. */
export type FetchPhoneNumberMap = (numbers: string[]) => Promise<Record<string, string>>;

/** Finds the contacts behind numbers, and remembers every answer for a day. */
export class ContactLookup {
  readonly #contactLookupCache = new TtlCache<{ contactId: string | null; resetCount: number }>({
    ttlMs: DAY_MS,
    maxItems: 10_000,
  });
  readonly #fetchMap: FetchPhoneNumberMap;
  #resetCount = 0;

  constructor(fetchMap: FetchPhoneNumberMap) {
    this.#fetchMap = fetchMap;
  }

  /** Asks for what `getKnown` can't tell for sure. False when a request failed, so that asking again may help. */
  async lookUp(numbers: readonly string[], region: string): Promise<boolean> {
    const isCurrent = (number: string) =>
      this.#contactLookupCache.get(number)?.resetCount === this.#resetCount;
    const missing = [...new Set(numbers)].filter((number) => !isCurrent(number));
    const results = await Promise.all(
      chunkPhoneNumbers(missing).map((chunk) => this.#fetchChunk(chunk, region)),
    );
    return results.every(Boolean);
  }

  /** The last answers: after a reset they hold until the CRM gives new ones, so that no name goes meanwhile. */
  getKnown(numbers: readonly string[]): ContactIds {
    return new Map(
      numbers.flatMap((number) => {
        const answer = this.#contactLookupCache.get(number);
        return answer ? [[number, answer.contactId]] : [];
      }),
    );
  }

  reset(): void {
    this.#resetCount++;
  }

  async #fetchChunk(numbers: string[], region: string): Promise<boolean> {
    // An answer that was on its way at a reset may be just what the reset was meant to forget.
    const resetCount = this.#resetCount;
    try {
      const answer = Object.entries(await this.#fetchMap(numbers));
      const found = new Map(answer.map(([number, contactId]) => [toE164(number, region), contactId]));
      for (const number of numbers) {
        this.#contactLookupCache.set(number, { contactId: found.get(number) ?? null, resetCount });
      }
      return true;
    } catch (error) {
      console.error('Could not update map', error);
      return false;
    }
  }
}
