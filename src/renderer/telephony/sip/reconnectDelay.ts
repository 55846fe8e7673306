const DELAYS_MS = [0, 500, 1000, 5000, 10_000, 20_000, 40_000, 60_000];

/** How long to wait before the next attempt to register, after so many that failed. */
export const reconnectDelayMs = (attempt: number): number =>
  attempt < 0 ? 0 : (DELAYS_MS[attempt] ?? 60_000);
