/*
 * Sends the commands for a running call to the PBX over HTTP, each addressed by the session id.
 * Every method creates its client anew and lets a failed request reject to the caller.
 */
import { createApiClient } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';

/**
 * The transfer client builds its paths on this one as well, so a change here moves both.
 */
export const callPath = (sessionId: string) => restPath`/v3/zelPBX/client/calls/${sessionId}`;

/** What the PBX does to a call on its own side. */
export const zelCallApi = {
  async setHold(sessionId: string, value: boolean): Promise<void> {
    await (await createApiClient()).post(`${callPath(sessionId)}/hold`, { value });
  },

  async sendDtmf(sessionId: string, input: string): Promise<void> {
    await (await createApiClient()).post(`${callPath(sessionId)}/dtmf`, { input });
  },

  /** Gives the id under which the recording can be stopped. */
  async startRecording(sessionId: string): Promise<string> {
    const client = await createApiClient();
    const { data } = await client.post<{ recordingId: string }>(`${callPath(sessionId)}/recording`);
    return data.recordingId;
  },

  // Needs the id that startRecording returned, as the path names the single recording and the
  // request has no body.
  async stopRecording(sessionId: string, recordingId: string): Promise<void> {
    await (await createApiClient()).put(callPath(sessionId) + restPath`/recording/${recordingId}`);
  },

  async cancelTranscription(sessionId: string): Promise<void> {
    await (await createApiClient()).delete(`${callPath(sessionId)}/transcription/cancel`);
  },
};
