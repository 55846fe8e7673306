const tasks = new Set<() => Promise<unknown>>();

/**
 * For what the service has to hear while it still takes the user's requests: runs the task when they close the page or
 * sign out. Returns the function that cancels it.
 */
export function beforeLeaving(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  window.addEventListener('pagehide', task);
  return () => {
    tasks.delete(task);
    window.removeEventListener('pagehide', task);
  };
}

export const finishTasks = () => Promise.allSettled([...tasks].map((task) => task()));
