import EventEmitter from 'eventemitter3';

/** A `Date` header counts whole seconds, and a busy page reads it late. */
const TOLERANCE_MS = 3000;

const changes = new EventEmitter<'change'>();
let gapMs = 0;

/** Every answer tells the service's time; of another origin only if the service exposes that header. */
export function readServiceTime({ headers }: Response): void {
  const measuredMs = Date.parse(headers.get('Date') ?? '') - Date.now();
  if (!(Math.abs(measuredMs - gapMs) > TOLERANCE_MS)) return;
  gapMs = measuredMs;
  changes.emit('change');
}

/** How far the service's clock is ahead of this computer's, which may be minutes wrong. */
export const getClockGapMs = (): number => gapMs;

export function onClockGapChange(listener: () => void): () => void {
  changes.on('change', listener);
  return () => void changes.off('change', listener);
}
