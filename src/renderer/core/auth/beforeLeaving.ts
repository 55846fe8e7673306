const tasks = new Set<() => Promise<unknown>>();

/**
 * For what the service has to hear while it still takes the user's requests: the sign-out waits for the task. Returns
 * the function that cancels it.
 */
export function beforeSignOut(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  return () => void tasks.delete(task);
}

/** The same, also for the end of the page. */
export function beforeLeaving(task: () => Promise<unknown>): () => void {
  const cancel = beforeSignOut(task);
  window.addEventListener('pagehide', task);
  return () => {
    cancel();
    window.removeEventListener('pagehide', task);
  };
}

export const finishTasks = () => Promise.allSettled([...tasks].map((task) => task()));
