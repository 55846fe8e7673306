/*
 * Remembers one language per web user in a map obtained from `keep`. Both routes go by the
 * signed-in person's ID, and a new choice replaces the former one.
 */
import { z } from 'zod';
import type { ServiceContext } from '../backEnd';
import { type Route, route } from '../router';

export function createUserSettingsRoutes({ keep }: ServiceContext): Route[] {
  /** By web user; a missing one leaves the choice to the app. */
  const languages = keep('languages', new Map<string, string>());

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
