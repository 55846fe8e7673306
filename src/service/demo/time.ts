/** Everything in the demo is dated back from the start of the service. */
const START = Date.now();
export const MINUTE_MS = 60_000;

export const toTimestamp = (ms: number) => ({
  seconds: Math.floor(ms / 1000),
  nanoseconds: (ms % 1000) * 1e6,
});
export const minutesAgo = (minutes: number) => toTimestamp(Math.round(START - minutes * MINUTE_MS));
export const daysAgo = (days: number) => minutesAgo(days * 24 * 60);
