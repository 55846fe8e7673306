import { randomUUID } from 'node:crypto';
import { renameSync, writeFileSync } from 'node:fs';
import * as z from 'zod/mini';
import { isSupportedLanguage, type Language } from '@/i18n';
import { createLogger } from './LogHandler';
import { readJsonObject } from './utils/readJsonObject';

const logger = createLogger('preferences');

/** The locale's language, else its country where that names a language of the app. */
export const getDefaultLanguage = (locale: string): Language =>
  locale.toUpperCase().split('-').find(isSupportedLanguage) ?? 'EN';

const size = { width: z.number(), height: z.number() };

/** Each value has a default of its own, so a damaged one costs only itself. */
const PreferencesSchema = z.object({
  theme: z.catch(z.enum(['system', 'light', 'dark']), 'system'),
  /** Only once the user has chosen one; until then it is the system's, which can change. */
  language: z.catch(z.optional(z.enum(['DE', 'EN'])), undefined),
  deviceId: z.catch(z.uuid(), () => randomUUID()),
  applicationUrl: z.catch(z.string(), ''),
  windowSize: z.catch(z.optional(z.object(size)), undefined),
  hasPopoutCallWindow: z.catch(z.boolean(), false),
  popoutCallWindowBounds: z.catch(
    z.optional(z.object({ ...size, left: z.number(), top: z.number() })),
    undefined,
  ),
  globalShortcuts: z.catch(z.boolean(), false),
  acceptCallShortcut: z.catch(z.string(), ''),
  declineCallShortcut: z.catch(z.string(), ''),
});

export type Preferences = z.infer<typeof PreferencesSchema>;
export type PreferencesStore = ReturnType<typeof createPreferencesStore>;

export function createPreferencesStore(file: string) {
  let preferences = PreferencesSchema.parse(readJsonObject(file));

  function set(changes: Partial<Preferences>) {
    preferences = { ...preferences, ...changes };
    try {
      // Renamed into place, so that a crash never leaves half a file.
      writeFileSync(`${file}.new`, JSON.stringify(preferences, null, 2));
      renameSync(`${file}.new`, file);
    } catch (error) {
      logger.error('Could not save the preferences', error);
    }
  }
  // Keeps a new device id.
  set({});
  return { get: (): Readonly<Preferences> => preferences, set };
}
