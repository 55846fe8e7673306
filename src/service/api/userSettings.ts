import type { Person } from '../backEnd';
import { Refusal, type Route } from '../routes';

interface TeamsCredential {
  id: string;
  failed: boolean;
  scope: string | null;
}

export interface UserSettings {
  /** By web user; a missing one leaves the choice to the app. */
  languages: Map<string, string>;
  blockedNumbers: Map<string, Set<string>>;
  teamsCredentials: Map<string, TeamsCredential[]>;
  aiWebhooks: Map<string, string>;
}

export const createUserSettings = (): UserSettings => ({
  languages: new Map(),
  blockedNumbers: new Map(),
  teamsCredentials: new Map(),
  aiWebhooks: new Map(),
});

export function createUserSettingsRoutes(settings: UserSettings): Record<string, Route> {
  const { languages, blockedNumbers, teamsCredentials, aiWebhooks } = settings;
  const blockedBy = ({ accountId }: Person) => {
    const numbers = blockedNumbers.get(accountId) ?? new Set<string>();
    blockedNumbers.set(accountId, numbers);
    return numbers;
  };
  const withPlus = (number = '') => `+${number.replace(/^\+/, '')}`;

  return {
    'GET /v3/users/:webUserId/settings/language': ({ person }) => ({
      language: languages.get(person.webUserId) ?? null,
    }),
    'PUT /v3/users/:webUserId/settings/language': async ({ person, body }) => {
      languages.set(person.webUserId, (await body<{ language: string }>()).language);
    },

    'GET /v2/blacklist/incoming': ({ person }) => ({
      items: [...blockedBy(person)].map((phoneNumber) => ({ phoneNumber, isBlock: false })),
    }),
    'POST /v2/blacklist/incoming': async ({ person, body }) => {
      const number = withPlus((await body<{ phoneNumber: string }>()).phoneNumber);
      if (blockedBy(person).has(number)) throw new Refusal(409, { message: 'Already blocked' });
      blockedBy(person).add(number);
    },
    'DELETE /v2/blacklist/incoming/:number': ({ person, params }) => {
      if (!blockedBy(person).delete(withPlus(params.number))) {
        throw new Refusal(404, { message: 'Not blocked' });
      }
    },

    'GET /v3/external-presence/microsoft/credentials': ({ person }) => teamsCredentials.get(person.uid) ?? [],
    'DELETE /v3/external-presence/microsoft/credentials/:id': ({ person, params }) => {
      const kept = (teamsCredentials.get(person.uid) ?? []).filter(({ id }) => id !== params.id);
      teamsCredentials.set(person.uid, kept);
    },

    'GET /v3/ai-webhooks': ({ person }) => ({ webhookUrl: aiWebhooks.get(person.accountId) ?? null }),
    'PUT /v3/ai-webhooks': async ({ person, body }) => {
      aiWebhooks.set(person.accountId, (await body<{ webhookUrl: string }>()).webhookUrl);
    },
    'DELETE /v3/ai-webhooks': ({ person }) => void aiWebhooks.delete(person.accountId),
  };
}
