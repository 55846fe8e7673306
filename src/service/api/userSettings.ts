import { z } from 'zod';
import type { Person } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';
import type { Keep } from '../state';

export interface UserSettings {
  /** By web user; a missing one leaves the choice to the app. */
  languages: Map<string, string>;
  blockedNumbers: Map<string, Set<string>>;
  aiWebhooks: Map<string, string>;
}

export const createUserSettings = (keep: Keep): UserSettings => ({
  languages: keep('languages', new Map()),
  blockedNumbers: keep('blockedNumbers', new Map()),
  aiWebhooks: keep('aiWebhooks', new Map()),
});

export function createUserSettingsRoutes(settings: UserSettings): Route[] {
  const { languages, blockedNumbers, aiWebhooks } = settings;
  const blockedBy = ({ accountId }: Person) => {
    const numbers = blockedNumbers.get(accountId) ?? new Set<string>();
    blockedNumbers.set(accountId, numbers);
    return numbers;
  };
  const withPlus = (number: string) => `+${number.replace(/^\+/, '')}`;

  return [
    route('GET /api/v3/users/:webUserId/settings/language', ({ person }) => ({
      language: languages.get(person.webUserId) ?? null,
    })),
    route(
      'PUT /api/v3/users/:webUserId/settings/language',
      { body: z.object({ language: z.string().min(2) }) },
      ({ person, body }) => {
        languages.set(person.webUserId, body.language);
      },
    ),

    route('GET /api/v2/blacklist/incoming', ({ person }) => ({
      items: [...blockedBy(person)].map((phoneNumber) => ({ phoneNumber, isBlock: false })),
    })),
    route(
      'POST /api/v2/blacklist/incoming',
      { body: z.object({ phoneNumber: z.string().min(1) }) },
      ({ person, body }) => {
        const number = withPlus(body.phoneNumber);
        if (blockedBy(person).has(number)) throw new Refusal(409, { message: 'Already blocked' });
        blockedBy(person).add(number);
      },
    ),
    route('DELETE /api/v2/blacklist/incoming/:number', ({ person, params }) => {
      if (!blockedBy(person).delete(withPlus(params.number))) {
        throw new Refusal(404, { message: 'Not blocked' });
      }
    }),

    route('GET /api/v3/ai-webhooks', ({ person }) => ({
      webhookUrl: aiWebhooks.get(person.accountId) ?? null,
    })),
    route('PUT /api/v3/ai-webhooks', { body: z.object({ webhookUrl: z.string() }) }, ({ person, body }) => {
      aiWebhooks.set(person.accountId, body.webhookUrl);
    }),
    route('DELETE /api/v3/ai-webhooks', ({ person }) => void aiWebhooks.delete(person.accountId)),
  ];
}
