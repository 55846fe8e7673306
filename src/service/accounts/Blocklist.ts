/*
 * Holds each account's blocked numbers in the service's kept state and compares callers with them.
 */
import { normalizeNumber } from '../pbx/calls/numbers';
import type { Keep } from '../state';

/** The numbers whose calls an account turns away, each with its "+". */
export class Blocklist {
  readonly #byAccount: Map<string, Set<string>>;

  constructor(keep: Keep) {
    this.#byAccount = keep('blockedNumbers', new Map());
  }

  numbersOf(accountId: string): Set<string> {
    const numbers = this.#byAccount.get(accountId) ?? new Set();
    // A new set is stored at once, so that whatever is added to the returned set belongs to the
    // account's list.
    this.#byAccount.set(accountId, numbers);
    return numbers;
  }

  refuses(accountId: string, caller: string): boolean {
    return [...this.numbersOf(accountId)].map(normalizeNumber).includes(normalizeNumber(caller));
  }
}
