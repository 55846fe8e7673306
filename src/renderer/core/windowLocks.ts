import { wait } from './waiting';

/** What windows of one browser tell each other. Several can hold the same lock. */
type WindowLock = 'window-at-work' | 'call' | 'leaving-task' | 'sign-out' | `call-log-${string}`;

const heldHere = new Map<symbol, WindowLock>();

/** Lasts until the returned function is called or the page ends. */
export function holdInThisWindow(name: WindowLock): () => void {
  const hold = Symbol(name);
  heldHere.set(hold, name);
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  navigator.locks?.request(name, { mode: 'shared' }, () => released).catch(() => {});
  return () => {
    heldHere.delete(hold);
    release();
  };
}

export const isHeldInThisWindow = (name: WindowLock): boolean => [...heldHere.values()].includes(name);

export async function isHeldInAnyWindow(name: WindowLock): Promise<boolean> {
  const { held = [], pending = [] } = (await navigator.locks?.query().catch(() => undefined)) ?? {};
  // Behind a window that waits for the lock's end, others are pending.
  return [...held, ...pending].some((lock) => lock.name === name && lock.mode === 'shared');
}

const NOTICE_MS = 2000;

/** As above, but not for a window that only takes a moment to notice that it has to let go. */
export async function isKeptInAnyWindow(name: WindowLock): Promise<boolean> {
  const signal = AbortSignal.timeout(NOTICE_MS);
  // A page that hangs hears of the timeout before it hears that the lock was free.
  const request = navigator.locks?.request(name, { signal }, () => false);
  return (await request?.catch(() => isHeldInAnyWindow(name))) ?? false;
}

/** A call's review opens a moment after its end. */
const PAUSE_MS = 500;

export async function whenNoWindowHolds(name: WindowLock): Promise<void> {
  const isTakenAgain = () => wait(PAUSE_MS).then(() => isHeldInAnyWindow(name));
  while (await navigator.locks?.request(name, isTakenAgain));
}
