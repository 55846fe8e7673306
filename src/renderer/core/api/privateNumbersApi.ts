/*
 * Posts a sync request to the gateway, or resolves without one where the build has no such
 * gateway.
 */
import { getBuildSettings } from '@/renderer/data';
import { createGatewayClient } from '../http';

export const privateNumbersApi = {
  async sync(): Promise<void> {
    if (!getBuildSettings().VITE_HAS_TAVIX_GATEWAY) return;
    const client = await createGatewayClient();
    await client.post('/sync');
  },
};
