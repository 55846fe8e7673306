import EventEmitter from 'eventemitter3';

const changes = new EventEmitter<'change'>();
let gapMs = 0;

/** Every answer tells the service's time; one from another origin only if that exposes the `Date` header. */
export function readServiceTime({ headers }: Response, askedAtMs: number): void {
  const answeredAtMs = Date.parse(headers.get('Date') ?? '');
  if (Number.isNaN(answeredAtMs)) return;
  // Written between request and arrival, in whole seconds: a slow answer leaves room, and disproves little.
  const leastMs = answeredAtMs - Date.now();
  const mostMs = answeredAtMs + 1000 - askedAtMs;
  const nextMs = Math.min(Math.max(gapMs, leastMs), mostMs);
  if (nextMs === gapMs) return;
  gapMs = nextMs;
  changes.emit('change');
}

/** How far the service's clock is ahead of this computer's, which may be minutes wrong. */
export const getClockGapMs = (): number => gapMs;

export function onClockGapChange(listener: () => void): () => void {
  changes.on('change', listener);
  return () => void changes.off('change', listener);
}
