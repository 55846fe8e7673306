type TtlCacheConfig = { ttlMs: number; maxItems: number };

/** Remembers values for a time. When it is full, the entry that was set longest ago gives way. */
export class TtlCache<Value> {
  /** In the order in which they were set, which is also the order in which they expire. */
  readonly #entries = new Map<string, { value: Value; expiresAt: number }>();
  readonly #config: TtlCacheConfig;

  constructor(config: TtlCacheConfig) {
    this.#config = config;
  }

  get(key: string): Value | undefined {
    const entry = this.#entries.get(key);
    return entry && Date.now() <= entry.expiresAt ? entry.value : undefined;
  }

  set(key: string, value: Value): void {
    this.#entries.delete(key);
    this.#entries.set(key, { value, expiresAt: Date.now() + this.#config.ttlMs });
    for (const [oldest, { expiresAt }] of this.#entries) {
      if (this.#entries.size <= this.#config.maxItems && Date.now() <= expiresAt) break;
      this.#entries.delete(oldest);
    }
  }
}
