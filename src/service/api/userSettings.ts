import { z } from 'zod';
import { type Route, route } from '../router';
import type { Keep } from '../state';

export interface UserSettings {
  /** By web user; a missing one leaves the choice to the app. */
  languages: Map<string, string>;
}

export const createUserSettings = (keep: Keep): UserSettings => ({
  languages: keep('languages', new Map()),
});

export function createUserSettingsRoutes(settings: UserSettings): Route[] {
  const { languages } = settings;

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
  ];
}
