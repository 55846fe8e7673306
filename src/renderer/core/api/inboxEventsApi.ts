/*
 * Deletes inbox entries and changes the read mark of voicemails. Recordings and inbox events go
 * through the gateway client and one shared helper that logs the outcome, while the `v3` calls use
 * the API client and leave failures to their caller without logging here. Each call creates its
 * own client, so no state is kept between them.
 */
import { createApiClient, createGatewayClient } from '../http';
import { apiLogger } from '../logging';
import { restPath } from '../paths';

async function deleteInboxPath(path: string, done: string, failed: string): Promise<void> {
  try {
    // The version header goes with both inbox deletions, as they share this client.
    const client = await createGatewayClient({ headers: { 'x-api-version': '2' } });
    await client.delete(path);
    apiLogger.info(done);
  } catch (error) {
    apiLogger.error(failed, error);
    // Thrown again after logging, so that the caller doesn't take a failed deletion for a finished
    // one.
    throw error;
  }
}

const eventPath = (accountId: string, channelId: string, sessionId: string) =>
  restPath`/accounts/${accountId}/channels/${channelId}/inbox/${sessionId}`;
const voicemailPath = (channelId: string, eventId: string) =>
  restPath`/v3/channels/${channelId}/voicemail/${eventId}`;

export const inboxEventsApi = {
  deleteRecording: (accountId: string, channelId: string, sessionId: string) =>
    deleteInboxPath(
      `${eventPath(accountId, channelId, sessionId)}/recording`,
      `Deleted recording and transcript for account ${accountId}, channel ${channelId}, session ${sessionId}`,
      `Could not delete recording and transcript for channel ${channelId}, session ${sessionId}`,
    ),
  deleteEvent: (accountId: string, channelId: string, sessionId: string) =>
    deleteInboxPath(
      eventPath(accountId, channelId, sessionId),
      `Deleted inbox event for account ${accountId}, channel ${channelId}, session ${sessionId}`,
      `Could not delete inbox event for channel ${channelId}, session ${sessionId}`,
    ),
  async deleteZelEvent(channelId: string, eventId: string): Promise<void> {
    const client = await createApiClient();
    await client.delete(restPath`/v3/channels/${channelId}/events/${eventId}`);
  },
  async deleteVoicemail(channelId: string, eventId: string): Promise<void> {
    const client = await createApiClient();
    await client.delete(voicemailPath(channelId, eventId));
  },
  async markVoicemailAsRead(channelId: string, eventId: string, markAsRead: boolean): Promise<void> {
    const client = await createApiClient();
    await client.patch(voicemailPath(channelId, eventId), { markAsRead });
  },
};
