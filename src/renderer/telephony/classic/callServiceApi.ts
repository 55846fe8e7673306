import { createGatewayClient, HttpError } from '@/renderer/core/http';
import { apiLogger } from '@/renderer/core/logging';
import { restPath } from '@/renderer/core/paths';
import { RecordingMode, SpeakerType } from '@/renderer/data';
import type { RejectionReason } from '../vocabulary';

export interface DialRequest {
  phoneNumber: string;
  senderPhoneNumber: string;
  callId: string;
  sessionId: string;
  channelId: string;
  phoneId: string;
  deviceId: string;
}

const toSenderNumber = (number: string) => number.replace('+', '');

/** Requests at the edges of a call never fail; their result tells whether the service took them. */
async function attempt(success: string, failure: string, request: () => Promise<unknown>): Promise<boolean> {
  try {
    await request();
    apiLogger.info(success);
    return true;
  } catch (error) {
    apiLogger.error(failure, error);
    return false;
  }
}

/** The other party may have hung up at the same moment. */
function ignoreEndedCall(error: unknown): void {
  if (!(error instanceof HttpError && error.status === 404)) throw error;
}

/** Asks the call service to do something with a call; news of calls comes over the push channel. */
export const callServiceApi = {
  async dial({ senderPhoneNumber, ...request }: DialRequest): Promise<string> {
    const client = await createGatewayClient();
    const { data } = await client.put<{ callId: string }>('/call', {
      ...request,
      senderPhoneNumber: toSenderNumber(senderPhoneNumber),
      clientId: request.deviceId,
    });
    return data.callId;
  },

  /** For customers whose telephony runs over a set-up of their own. Nothing uses it so far. */
  async dialOverTulvo({
    phoneNumber,
    senderPhoneNumber,
    deviceId,
    ...request
  }: Omit<DialRequest, 'phoneId'>) {
    const client = await createGatewayClient();
    const { data } = await client.post<{ callId: string }>('/call', {
      ...request,
      targetPhoneNumber: phoneNumber,
      senderPhoneNumber: toSenderNumber(senderPhoneNumber),
      clientId: deviceId,
    });
    return data.callId;
  },

  async accept(id: string, deviceId: string): Promise<void> {
    const client = await createGatewayClient();
    await client.patch(restPath`/call/${id}/accept`, { clientId: deviceId });
    apiLogger.info('Successfully send accept to call service for callId', id);
  },

  async hold(id: string): Promise<void> {
    await (await createGatewayClient()).patch(restPath`/call/${id}/hold`);
  },

  async unhold(id: string): Promise<void> {
    await (await createGatewayClient()).patch(restPath`/call/${id}/unhold`);
  },

  /** Hands the call over without talking to the target first. Nothing uses it so far. */
  async transfer(id: string, target: string): Promise<void> {
    await (await createGatewayClient()).post(restPath`/call/${id}/transfer/${target}`);
  },

  hangup: (id: string): Promise<boolean> =>
    attempt(
      `Successfully send hangup to call service for callId ${id}`,
      `Could not hangup call ${id}`,
      async () =>
        (await createGatewayClient())
          .delete(restPath`/call/${id}`, { keepalive: true })
          .catch(ignoreEndedCall),
    ),

  reject: (id: string, reason: RejectionReason): Promise<boolean> =>
    attempt(
      `Successfully send reject with ${reason} to call service for callId ${id}`,
      `Could not reject call ${id} with ${reason}`,
      async () =>
        (await createGatewayClient()).post(restPath`/call/${id}/reject/${reason}`).catch(ignoreEndedCall),
    ),

  startRecording: (userId: string, id: string, deviceId: string): Promise<boolean> =>
    attempt(
      `Successfully send start recording to call service for callId ${id}`,
      `Could not start recording for call ${id}`,
      async () =>
        (await createGatewayClient()).post(restPath`/call/${id}/recording/start`, {
          clientId: `${userId}::${deviceId}`,
          speakers: [SpeakerType.USER, SpeakerType.REMOTE],
          recordingMode: RecordingMode.FILE,
        }),
    ),

  stopRecording: (id: string): Promise<boolean> =>
    attempt(
      `Successfully send stop request for all recordings to call service for callId ${id}`,
      `Could not stop recording for call ${id}`,
      async () =>
        (await createGatewayClient()).post(restPath`/call/${id}/recording/stop-all`, { callId: id }),
    ),

  /** Digits can be PINs and card numbers: the log only gets to know how many there are. */
  sendDtmf: (id: string, sequence: string): Promise<boolean> =>
    attempt(
      `Successfully send dtmf to call service for callId ${id} (${sequence.length} digits)`,
      `Could send dtmf sequence for call ${id} (${sequence.length} digits)`,
      async () => (await createGatewayClient()).post(restPath`/call/${id}/dtmf`, { sequence }),
    ),
};
