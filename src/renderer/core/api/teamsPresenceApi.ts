import { createApiClient } from '../http';
import { restPath } from '../paths';

/** `failed`: the stored authorisation no longer works. `scope`: the granted permissions, separated by blanks. */
export type TeamsCredential = { id: string; failed?: boolean; scope?: string | null };

const CREDENTIALS_PATH = '/v3/external-presence/microsoft/credentials';

/** The user's authorisation for Microsoft Teams on the zel PBX. */
export const teamsPresenceApi = {
  async getTeamsPresenceCredentials(): Promise<TeamsCredential[]> {
    const client = await createApiClient();
    const { data } = await client.get<TeamsCredential[] | undefined>(CREDENTIALS_PATH);
    return data ?? [];
  },

  async deleteTeamsPresenceCredential(id: string): Promise<void> {
    const client = await createApiClient();
    await client.delete(CREDENTIALS_PATH + restPath`/${id}`);
  },
};
