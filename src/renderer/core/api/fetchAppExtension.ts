/*
 * Gets the SIP login for the app's phone: it looks for the user's existing device, creates one if
 * there is none, and validates the answer. Any failure on the way, an unexpected shape included,
 * starts the whole sequence again after a pause.
 */
import { z } from 'zod';
import { lazyObject } from '@/renderer/data';
import { createApiClient } from '../http';
import { appLogger } from '../logging';
import { restPath } from '../paths';
import { wait } from '../waiting';
import { whenWritable } from '../writeGate';

const TYPE = 'desktop_app_register';
const RETRIES = 3;
const RETRY_DELAY_MS = 1000;

const ExtensionSchema = lazyObject(() => ({
  id: z.coerce.string(),
  sipCredentials: z.object({
    username: z.string(),
    password: z.string(),
    sipServer: z.string(),
    sipServerWebsocketUrl: z.string(),
  }),
}));
export type FetchedAppExtension = z.output<typeof ExtensionSchema>;

/**
 * The list may come bare or wrapped in `items`; both end as an array.
 */
const ExtensionsSchema = z.union([
  z.array(z.unknown()),
  z.object({ items: z.array(z.unknown()) }).transform(({ items }) => items),
]);

/** The SIP credentials with which the app registers as the user's phone; made on first use. */
export async function fetchAppExtension(webUserId: string): Promise<FetchedAppExtension> {
  for (let attempt = 0; ; attempt++) {
    try {
      // Without `await` a rejection would bypass this `catch`, and nothing would be retried.
      return await findOrCreateExtension(webUserId);
    } catch (error) {
      // Attempts count from 0, so the fourth failure is final, after three waits of a second.
      if (attempt === RETRIES) {
        appLogger.error('Could not get app extension. Giving up.', error);
        throw error;
      }
      appLogger.warn('Could not get app extension. Retrying...', error);
      await wait(RETRY_DELAY_MS);
    }
  }
}

async function findOrCreateExtension(webUserId: string) {
  const client = await createApiClient();
  const { data } = await client.get(restPath`/v3/devices/app/${TYPE}/${webUserId}`);
  const [existing] = ExtensionsSchema.parse(data);
  if (existing) return ExtensionSchema.parse(existing);
  // Only creating waits for the write gate; an existing device is returned before it.
  await whenWritable();
  const { data: created } = await client.post('/v3/devices/app', {
    appExtensionType: TYPE,
    alias: 'Parlona App',
    owner: webUserId,
  });
  return ExtensionSchema.parse(created);
}
