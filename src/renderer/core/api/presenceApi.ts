import { createApiClient } from '@/renderer/core/http';

export const presenceApi = {
  async setLoggedInStatus(webuserId: string, channelId: string, value: boolean): Promise<void> {
    const client = await createApiClient();
    await client.put(`/v3/users/${webuserId}/presence/channels/${channelId}/loggedIn`, { value });
  },
};
