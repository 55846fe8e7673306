// All windows share the unsent logs. The one in which a log is still being edited holds a lock, so no other sends it.
const lockOf = (sessionId: string) => `call-log-${sessionId}`;

/** Lasts until the returned function is called or the page ends. */
export function markEditedInThisWindow(sessionId: string): () => void {
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  navigator.locks?.request(lockOf(sessionId), { mode: 'shared' }, () => released).catch(() => {});
  return release;
}

export async function isEditedInAnyWindow(sessionId: string): Promise<boolean> {
  const locks = await navigator.locks?.query().catch(() => undefined);
  return !!locks?.held?.some(({ name }) => name === lockOf(sessionId));
}
