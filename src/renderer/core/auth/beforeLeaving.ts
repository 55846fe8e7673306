import { within } from '../waiting';
import { holdInThisWindow, whenNoWindowHolds } from '../windowLocks';

/** A service that doesn't answer mustn't keep the user signed in. */
const TASKS_LIMIT_MS = 5000;
const OTHERS_LIMIT_MS = 2000;

const tasks = new Set<() => Promise<unknown>>();
const runTasks = () => Promise.allSettled([...tasks].map((task) => task()));

async function runTasksForOtherWindow() {
  const release = holdInThisWindow('leaving-task');
  await runTasks();
  release();
}

let channel: BroadcastChannel | undefined;
/** They share the login, so the tasks of all run before it ends. */
function getOtherWindows(): BroadcastChannel {
  channel ??= Object.assign(new BroadcastChannel('sign-out'), { onmessage: runTasksForOtherWindow });
  return channel;
}

/**
 * For what the service has to hear while it still takes the user's requests: the sign-out waits for the task. Returns
 * the function that cancels it.
 */
export function beforeSignOut(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  getOtherWindows();
  return () => void tasks.delete(task);
}

/** The same, also for the end of the page. Cancel it once all is said: a sign-out in another window waits for that. */
export function beforeLeaving(task: () => Promise<unknown>): () => void {
  const cancel = beforeSignOut(task);
  const release = holdInThisWindow('leaving-task');
  // The browser gives a closing page half a second for all its listeners, and this can't be made up for later.
  window.addEventListener('pagehide', task, { capture: true });
  return () => {
    cancel();
    release();
    window.removeEventListener('pagehide', task, { capture: true });
  };
}

export async function finishTasks(): Promise<void> {
  getOtherWindows().postMessage(null);
  await within(TASKS_LIMIT_MS, runTasks(), () => {});
  await within(OTHERS_LIMIT_MS, whenNoWindowHolds('leaving-task'), () => {});
}
