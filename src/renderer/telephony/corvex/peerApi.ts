import { createGatewayClient } from '@/renderer/core/http';
import { apiLogger } from '@/renderer/core/logging';
import { restPath } from '@/renderer/core/paths';
import { getActiveDeviceId } from './callServiceApi';

const peerPath = () => restPath`/peer/${getActiveDeviceId()}`;

let lastDeletion: AbortController | undefined;

/** The one audio connection that this desktop can have with the media server. */
export const peerApi = {
  /** Makes the connection on the server's side and gives its offer. */
  async fetchSdpOffer(targetCallId?: string): Promise<{ data: { sdp: string } }> {
    // All calls share the peer's address: a deletion that has not left yet would take this call's peer away.
    lastDeletion?.abort();
    const client = await createGatewayClient();
    return client.post<{ sdp: string }>(peerPath(), targetCallId ? { targetCallId } : {});
  },

  async sendSdpAnswer({ type, sdp }: RTCSessionDescriptionInit): Promise<void> {
    if (type !== 'answer') apiLogger.warn(`wrong sdp type, expected answer, got ${type}`);
    await (await createGatewayClient()).patch(peerPath(), { type, sdp });
  },

  async deletePeer(): Promise<void> {
    lastDeletion = new AbortController();
    const { signal } = lastDeletion;
    await (await createGatewayClient()).delete(peerPath(), { signal });
  },
};
