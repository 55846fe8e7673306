import { createApiClient } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';

export const presenceApi = {
  async setLoggedInStatus(webuserId: string, channelId: string, value: boolean): Promise<void> {
    const client = await createApiClient();
    await client.put(restPath`/v3/users/${webuserId}/presence/channels/${channelId}/loggedIn`, { value });
  },
};
