/**
 * The listener has a connection of its own: it reports a write before or after its answer, may skip one, but never
 * changes their order. Returns which of the sent values it still has to report, oldest first.
 */
export const withoutReported = <Value>(sent: readonly Value[], reported: Value): Value[] =>
  sent.slice(sent.findIndex((value) => Object.is(value, reported)) + 1);

/** How long a sent value stands in for the listener's. A listener that skips it would otherwise never be heard. */
export const ECHO_LIMIT_MS = 5000;
