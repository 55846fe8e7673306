import { callLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import type { DeviceLease } from './DeviceLease';
import { peerApi } from './peerApi';

/** ICE gathering may take long on a computer with many interfaces; the answer doesn't wait for that. */
const GATHERING_DEADLINE_MS = 2000;

/** Takes the media server's offer and sends the answer, once, with the ICE candidates gathered by then. */
export async function negotiate(
  connection: RTCPeerConnection,
  device: DeviceLease,
  targetCallId?: string,
): Promise<void> {
  const deadline = performance.now() + GATHERING_DEADLINE_MS;
  const { data } = await device.holdDuring((id) => peerApi.fetchSdpOffer(id, targetCallId));
  callLogger.info('web-rtc negotiate: Step 1 - peer created');
  await connection.setRemoteDescription({ type: 'offer', sdp: data.sdp });
  callLogger.info('web-rtc negotiate: Step 2 - remote description set');
  const answer = await connection.createAnswer();
  callLogger.info('web-rtc negotiate: Step 3 - created answer');
  await connection.setLocalDescription(answer);
  callLogger.info('web-rtc negotiate: Step 4 - local description set');
  await waitForGathering(connection, deadline);
  if (connection.signalingState === 'closed') return;
  await device.holdDuring((id) => peerApi.sendSdpAnswer(id, connection.localDescription ?? answer));
  callLogger.info('web-rtc negotiate: Step 5 - send SDP Answer');
}

/** After an offer that came later than the deadline, ICE gathering may take as long as it needs. */
async function waitForGathering(connection: RTCPeerConnection, deadline: number): Promise<void> {
  if (connection.iceGatheringState === 'complete') return;
  const gathered = new Promise<void>((resolve) => {
    connection.addEventListener('icegatheringstatechange', () => {
      if (connection.iceGatheringState === 'complete') resolve();
    });
  });
  const remainingMs = deadline - performance.now();
  if (remainingMs <= 0) return gathered;
  await within(remainingMs, gathered, () =>
    callLogger.warn('ICE gathering state not completed. Forcing completion.'),
  );
}
