import { useEffect, useMemo, useState } from 'react';
import {
  type FeatureAnnouncement,
  featureContentService,
  getFeatureAnnouncementSeenAt,
} from '@/renderer/core/announcements';
import { appLogger } from '@/renderer/core/logging';
import { whenIdle } from '@/renderer/core/waiting';
import { useCurrentUser } from '@/renderer/store';

const LOAD_LIMIT_MS = 2000;

/** The released announcements; they never hold up a start. What counts as new is settled by the first answer. */
export function useFeatureAnnouncements() {
  const locale = useCurrentUser().getLocale();
  const [allAnnouncements, setAllAnnouncements] = useState<FeatureAnnouncement[]>([]);
  const [newKeys, setNewKeys] = useState<string[]>();

  useEffect(() => {
    async function load() {
      const announcements = await featureContentService.fetchAnnouncement(locale);
      if (announcements.length === 0) {
        appLogger.info('No eligible feature announcements found');
        return;
      }
      const unseenKeys = announcements
        .map(({ key }) => key)
        .filter((key) => !getFeatureAnnouncementSeenAt(key));
      setAllAnnouncements(announcements);
      setNewKeys((keys) => keys ?? unseenKeys);
    }
    return whenIdle(() => void load(), LOAD_LIMIT_MS);
  }, [locale]);

  const newAnnouncements = useMemo(
    () => allAnnouncements.filter(({ key }) => newKeys?.includes(key)),
    [allAnnouncements, newKeys],
  );
  return { allAnnouncements, newAnnouncements };
}
