/*
 * Keeps the records of the OIDC provider in one map that is handed in from outside, under keys of
 * the form `model:id`. The provider works through the adapters of `createAdapter`, one for each
 * model, which all share that map. `endSignIn` and `endSessionsOf` cut across the models to remove
 * what belongs to one grant or one account. No timer clears expired entries: they go when the
 * store is created or when a lookup meets them.
 */
import type { Adapter, AdapterPayload } from 'oidc-provider';

interface Entry {
  payload: AdapterPayload;
  expiresAt?: number;
}

/** Everything the login server remembers, in one map that can be kept. */
export class SignInStore {
  readonly #entries: Map<string, Entry>;

  constructor(entries: Map<string, Entry>) {
    this.#entries = entries;
    for (const [key, entry] of entries) if (!this.#isAlive(entry)) entries.delete(key);
  }

  #isAlive({ expiresAt }: Entry) {
    return expiresAt === undefined || expiresAt > Date.now();
  }

  #find(key: string): AdapterPayload | undefined {
    const entry = this.#entries.get(key);
    if (entry && this.#isAlive(entry)) return entry.payload;
    this.#entries.delete(key);
    return undefined;
  }

  #findWhere(model: string, isWanted: (payload: AdapterPayload) => boolean) {
    // The colon keeps a model from matching another whose name merely begins the same. The hit
    // then goes through `#find`, so an expired one is deleted instead of returned.
    const found = [...this.#entries].find(
      ([key, entry]) => key.startsWith(`${model}:`) && isWanted(entry.payload),
    );
    return found && this.#find(found[0]);
  }

  #deleteWhere(model: string, isWanted: (payload: AdapterPayload) => boolean) {
    for (const [key, { payload }] of this.#entries) {
      if (key.startsWith(`${model}:`) && isWanted(payload)) this.#entries.delete(key);
    }
  }

  /** With its tokens and the browser's session: the login page asks again afterwards. */
  endSignIn(grantId: string) {
    // A session names its grants inside `authorizations`, not at the top of its payload as tokens
    // do.
    this.#deleteWhere('Session', ({ authorizations }) =>
      Object.values(authorizations ?? {}).some((each) => each.grantId === grantId),
    );
    this.#deleteWhere('Grant', ({ jti }) => jti === grantId);
    for (const model of ['AccessToken', 'RefreshToken']) {
      this.#deleteWhere(model, (payload) => payload.grantId === grantId);
    }
  }

  endSessionsOf(accountId: string): string[] {
    // The grant ids must be gathered before the loop below deletes the grants that hold them.
    const grants = [...this.#entries.values()].flatMap(({ payload }) =>
      payload.accountId === accountId && payload.kind === 'Grant' ? (payload.jti ?? []) : [],
    );
    for (const model of ['Session', 'Grant', 'AccessToken', 'RefreshToken']) {
      this.#deleteWhere(model, (payload) => payload.accountId === accountId);
    }
    return grants;
  }

  readonly createAdapter = (model: string): Adapter => ({
    upsert: async (id, payload, expiresIn) => {
      // `expiresIn` counts seconds: 60 means 60,000 ms from now, while undefined or 0 means that
      // the entry never expires.
      const expiresAt = expiresIn ? Date.now() + expiresIn * 1000 : undefined;
      this.#entries.set(`${model}:${id}`, { payload, expiresAt });
    },
    find: async (id) => this.#find(`${model}:${id}`),
    findByUid: async (uid) => this.#findWhere(model, (payload) => payload.uid === uid),
    findByUserCode: async (userCode) => this.#findWhere(model, (payload) => payload.userCode === userCode),
    consume: async (id) => {
      const payload = this.#find(`${model}:${id}`);
      // Marks the stored payload itself, in whole seconds since the epoch; the entry keeps its
      // expiry.
      if (payload) payload.consumed = Math.floor(Date.now() / 1000);
    },
    destroy: async (id) => void this.#entries.delete(`${model}:${id}`),
    revokeByGrantId: async (grantId) => this.#deleteWhere(model, (payload) => payload.grantId === grantId),
  });
}
