/*
 * Loads the changelog once after mount and hands it to the component as state. The request goes
 * through whenIdle with a limit of 2000 ms, and each item that comes back is turned into an entry
 * with a parsed date and a label in the user's locale. Until then, and also when the request
 * fails, callers get an empty list.
 */
import { useEffect, useState } from 'react';
import { featureContentService } from '@/renderer/core/announcements';
import { formatInboxDateLabel } from '@/renderer/core/formats';
import { appLogger } from '@/renderer/core/logging';
import { whenIdle } from '@/renderer/core/waiting';
import { useCurrentUser } from '@/renderer/store';

const LOAD_LIMIT_MS = 2000;

export interface ChangelogEntry {
  id: string;
  content: string;
  createdAt: Date;
  formattedDate: string;
}

/** The changelog, newest first, loaded once. It never holds up a start. */
export function useChangelog() {
  const user = useCurrentUser();
  const [entries, setEntries] = useState<ChangelogEntry[]>([]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: loaded once, whatever happens to the user's record.
  useEffect(() => {
    async function load() {
      const items = await featureContentService.fetchChangelog(user);
      const locale = user.getLocale();
      const toEntry = ({ sys, fields }: NonNullable<typeof items>[number]) => {
        const createdAt = new Date(sys.createdAt);
        const formattedDate = formatInboxDateLabel(locale, createdAt.getTime());
        return { id: sys.id, content: fields.content, createdAt, formattedDate };
      };
      // Without an answer the state stays as it is, so callers can map over the result without a
      // null check.
      if (items) setEntries(items.map(toEntry));
    }
    return whenIdle(() => {
      load().catch((error) => appLogger.error('Could not fetch changelog', error));
    }, LOAD_LIMIT_MS);
  }, []);

  return entries;
}
