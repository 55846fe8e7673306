let opened = Promise.resolve();

/**
 * Holds back the writes of a session that begins, until the returned function is called. What an earlier session
 * still holds is never let through: it would be written as somebody else.
 */
export function holdWrites(): () => void {
  let open!: () => void;
  opened = new Promise((resolve) => {
    open = resolve;
  });
  return open;
}

/** Resolves once the server has confirmed the signed-in user. */
export const whenWritable = (): Promise<void> => opened;
