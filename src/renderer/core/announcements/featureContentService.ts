/*
 * Reads feature announcements and the changelog from the content service and checks them against
 * schemas. Both methods go through `fetchEntries`, which throws on a bad status or an unexpected
 * shape, and both catch and log that. Announcements also get their image links resolved, and are
 * checked one by one.
 */
import { z } from 'zod';
import {
  getBuildSettings,
  getWorkspaceBaseUrl,
  isDevBuild,
  isLocalDevHost,
  lazyObject,
} from '@/renderer/data';
import { apiLogger, schemaLogger } from '../logging';
import { PlatformBridge } from '../platform';
import { RichTextSchema } from './richText';

const AssetSchema = lazyObject(() => ({ fields: z.object({ file: z.object({ url: z.string() }) }) }));

/**
 * A malformed image is dropped by `catch`, so it doesn't cost the whole announcement.
 */
const AnnouncementSchema = lazyObject(() => ({
  key: z.string().min(1),
  topic: z.string().optional(),
  introReleaseDate: z.string().optional(),
  mainContent: RichTextSchema,
  imageLightMode: AssetSchema.optional().catch(undefined),
  imageDarkMode: AssetSchema.optional().catch(undefined),
  buttonLabel: z.string().optional(),
}));
export type FeatureAnnouncement = z.output<typeof AnnouncementSchema>;

const ChangelogItemSchema = lazyObject(() => ({
  sys: z.object({ id: z.string(), createdAt: z.string() }),
  fields: z.object({ content: z.string().default('') }),
}));
export type ChangelogItem = z.output<typeof ChangelogItemSchema>;

/**
 * The loose objects keep keys that aren't listed here; an asset's `fields` must survive this step
 * to be checked by `AssetSchema` later.
 */
const AnswerSchema = lazyObject(() => ({
  items: z.array(z.looseObject({ fields: z.record(z.string(), z.unknown()) })),
  includes: z
    .object({ Asset: z.array(z.looseObject({ sys: z.object({ id: z.string() }) })).default([]) })
    .default({ Asset: [] }),
}));

/**
 * Two languages are asked for: 'de-AT' becomes 'de-DE', and 'fr' becomes 'en-US'.
 */
const toContentLocale = (locale: string) => (locale.includes('de') ? 'de-DE' : 'en-US');

/** Copies of the app that aren't the released one show the entries that are still being tried out. */
function getAnnouncementEnvironment() {
  // The desktop app counts as released whatever its host; a web page does only on the workspace's
  // own host.
  const isReleasedPage =
    PlatformBridge.platform() === 'desktop' || window.location.host === new URL(getWorkspaceBaseUrl()).host;
  return isLocalDevHost() || isDevBuild || !isReleasedPage ? 'test' : 'master';
}

async function fetchEntries(environment: string, query: Record<string, string>) {
  const { VITE_CONTENT_BASE_URL, VITE_CONTENT_SPACE_ID, VITE_CONTENT_ACCESS_TOKEN } = getBuildSettings();
  const path = `spaces/${VITE_CONTENT_SPACE_ID}/environments/${environment}/entries`;
  const response = await fetch(`${VITE_CONTENT_BASE_URL}/${path}?${new URLSearchParams(query)}`, {
    headers: { Authorization: `Bearer ${VITE_CONTENT_ACCESS_TOKEN}` },
  });
  // `fetch` resolves for error statuses too, so they have to be turned into a failure here.
  if (!response.ok) throw new Error(`The content service answered with status ${response.status}`);
  return AnswerSchema.parse(await response.json());
}

/** Released news about features and the changelog, as the editors write them. */
export const featureContentService = {
  async fetchAnnouncement(locale: string): Promise<FeatureAnnouncement[]> {
    try {
      // Entries dated in the future stay out, and the newest come first.
      const { items, includes } = await fetchEntries(getAnnouncementEnvironment(), {
        content_type: 'featureAnnouncements',
        'fields.introReleaseDate[lte]': new Date().toISOString(),
        order: '-fields.introReleaseDate',
        locale: toContentLocale(locale),
      });
      // Entries only link to their images by id; the assets themselves arrive separately under
      // `includes`.
      const assets = new Map(includes.Asset.map((asset) => [asset.sys.id, asset]));
      // A missing link or an asset that wasn't delivered gives undefined, which the schema allows.
      const resolve = (link: unknown) => assets.get((link as { sys?: { id: string } })?.sys?.id ?? '');
      return items.flatMap(({ fields }) => {
        const announcement = AnnouncementSchema.safeParse({
          ...fields,
          imageLightMode: resolve(fields.imageLightMode),
          imageDarkMode: resolve(fields.imageDarkMode),
        });
        if (announcement.success) return [announcement.data];
        // Without a key it could never be marked as seen, and without a text there is nothing to show.
        schemaLogger.warn(`Announcement ${fields.key} has invalid format.`, announcement.error);
        return [];
      });
    } catch (error) {
      apiLogger.error('Could not fetch feature Announcement', error);
      return [];
    }
  },

  async fetchChangelog(user: { getLocale: () => string }): Promise<ChangelogItem[] | null> {
    try {
      // The changelog comes from 'master' in every copy of the app, unlike the announcements.
      const { items } = await fetchEntries('master', {
        content_type: 'changelog-2_0',
        locale: toContentLocale(user.getLocale()),
        order: '-sys.createdAt',
      });
      // One invalid item fails the whole list. The caller then gets null, which differs from an
      // empty changelog.
      return z.array(ChangelogItemSchema).parse(items);
    } catch (error) {
      apiLogger.error('Could not fetch changelog for version', error);
      return null;
    }
  },
};
