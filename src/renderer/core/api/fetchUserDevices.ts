/*
 * Asks the API for one user's devices and passes the answer on as it came; a failed request
 * rejects to the caller.
 */
import { createApiClient } from '../http';

type UserDevice = { id: string; type: string; alias?: string; sims?: { id: string; alias?: string }[] };

/** The user's own phones and mobile SIM cards. */
export async function fetchUserDevices(userId: string): Promise<{ items: UserDevice[] }> {
  const client = await createApiClient();
  const { data } = await client.get<{ items: UserDevice[] }>(
    `/v3/devices?${new URLSearchParams({ userId })}`,
  );
  return data;
}
