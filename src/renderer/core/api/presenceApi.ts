/*
 * Writes a user's presence: the login state for each channel, do-not-disturb, and the follow-up
 * time, which can be extended or ended. The methods return nothing from the server, so callers
 * can't read the new state from them.
 */
import { createApiClient } from '../http';
import { restPath } from '../paths';

export const FOLLOW_UP_EXTENSION_SECONDS = 60;

const followUpPath = (webuserId: string) => restPath`/v3/users/${webuserId}/presence/activities/follow-up`;

/** The presence that results comes back through the listeners of the documents. */
export const presenceApi = {
  async setLoggedInStatus(webuserId: string, channelId: string, value: boolean): Promise<void> {
    const client = await createApiClient();
    await client.put(restPath`/v3/users/${webuserId}/presence/channels/${channelId}/loggedIn`, { value });
  },

  async setZelPbxDnd(webuserId: string, value: boolean): Promise<void> {
    const client = await createApiClient();
    await client.put(restPath`/v3/users/${webuserId}/presence/activities/dnd`, { value });
  },

  /** Counts from the present end, not from now. */
  async extendFollowUp(webuserId: string, { seconds }: { seconds: number }): Promise<void> {
    const client = await createApiClient();
    // `seconds` is a point in time in Unix seconds, not a duration. With 1700000000 the sum is
    // 1700000060, and the server gets 2023-11-14T22:14:20.000Z, one minute after the given end.
    const validUntil = new Date((seconds + FOLLOW_UP_EXTENSION_SECONDS) * 1000).toISOString();
    await client.put(followUpPath(webuserId), { validUntil });
  },

  async endFollowUp(webuserId: string): Promise<void> {
    const client = await createApiClient();
    await client.delete(followUpPath(webuserId));
  },
};
