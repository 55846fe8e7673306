import { createApiClient } from '../http';
import { restPath } from '../paths';

/** With `isBlock` the entry stands for a whole block of numbers. */
export type BlocklistEntry = { phoneNumber: string; isBlock: boolean };

const BLOCKLIST_PATH = '/v2/blacklist/incoming';

/** The numbers whose calls the service refuses for the whole account. What is so already counts as done. */
export const blocklistApi = {
  async list(): Promise<BlocklistEntry[]> {
    const client = await createApiClient();
    const { data } = await client.get<{ items?: BlocklistEntry[] } | undefined>(BLOCKLIST_PATH);
    return data?.items ?? [];
  },

  async add(phoneNumber: string): Promise<void> {
    const client = await createApiClient();
    await client.post(BLOCKLIST_PATH, { phoneNumber, isBlock: false }, { okStatuses: [200, 204, 409] });
  },

  async remove(phoneNumber: string): Promise<void> {
    const client = await createApiClient();
    await client.delete(BLOCKLIST_PATH + restPath`/${phoneNumber}`, { okStatuses: [200, 204, 404] });
  },
};
