import { within } from '../waiting';
import { holdInThisWindow, whenNoWindowHolds } from '../windowLocks';

/** A service that doesn't answer mustn't keep the user signed in. */
const TASKS_LIMIT_MS = 5000;

const tasks = new Set<() => Promise<unknown>>();

/** A window holds it from its first task on, as a slow one may hear late of the sign-out that waits for it. */
let release: (() => void) | undefined;
function hold() {
  release ??= holdInThisWindow('leaving-task');
}
function letGo() {
  release?.();
  release = undefined;
}

async function runTasks() {
  hold();
  await Promise.allSettled([...tasks].map((task) => task()));
  letGo();
}

let channel: BroadcastChannel | undefined;
/** They share the login, so the tasks of all run before it ends. */
function getOtherWindows(): BroadcastChannel {
  channel ??= Object.assign(new BroadcastChannel('sign-out'), { onmessage: runTasks });
  return channel;
}

/**
 * For what the service has to hear while it still takes the user's requests: the sign-out waits for the task. Returns
 * the function that cancels it.
 */
export function beforeSignOut(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  hold();
  getOtherWindows();
  return () => {
    tasks.delete(task);
    if (tasks.size === 0) letGo();
  };
}

/** The same, also for the end of the page. */
export function beforeLeaving(task: () => Promise<unknown>): () => void {
  const cancel = beforeSignOut(task);
  // The browser gives a closing page half a second for all its listeners, and this can't be made up for later.
  window.addEventListener('pagehide', task, { capture: true });
  return () => {
    cancel();
    window.removeEventListener('pagehide', task, { capture: true });
  };
}

export async function finishTasks(): Promise<void> {
  getOtherWindows().postMessage(null);
  await within(TASKS_LIMIT_MS, Promise.all([runTasks(), whenNoWindowHolds('leaving-task')]), () => {});
}
