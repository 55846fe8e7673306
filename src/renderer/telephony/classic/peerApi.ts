import { createGatewayClient } from '@/renderer/core/http';
import { apiLogger } from '@/renderer/core/logging';
import { restPath } from '@/renderer/core/paths';

const peerPath = (deviceId: string) => restPath`/peer/${deviceId}`;

/** The one audio connection that a device can have with the media server. */
export const peerApi = {
  /** Makes the connection on the server's side and gives its offer. */
  async fetchSdpOffer(deviceId: string, targetCallId?: string): Promise<{ data: { sdp: string } }> {
    const client = await createGatewayClient();
    return client.post<{ sdp: string }>(peerPath(deviceId), targetCallId ? { targetCallId } : {});
  },

  async sendSdpAnswer(deviceId: string, { type, sdp }: RTCSessionDescriptionInit): Promise<void> {
    if (type !== 'answer') apiLogger.warn(`wrong sdp type, expected answer, got ${type}`);
    await (await createGatewayClient()).patch(peerPath(deviceId), { type, sdp });
  },

  async deletePeer(deviceId: string): Promise<void> {
    await (await createGatewayClient()).delete(peerPath(deviceId));
  },
};
