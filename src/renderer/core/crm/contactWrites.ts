const underWay = new Set<Promise<unknown>>();

/** Passes on the outcome of a request that creates or changes a contact. */
export async function trackContactWrite<Answer>(write: Promise<Answer>): Promise<Answer> {
  underWay.add(write);
  try {
    return await write;
  } finally {
    underWay.delete(write);
  }
}

/** Once a CRM has the contacts that are being written now, they can be found by their numbers. */
export const contactWritesSettled = () => Promise.allSettled(underWay);
