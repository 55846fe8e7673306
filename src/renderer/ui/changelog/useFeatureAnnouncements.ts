import { useEffect, useMemo, useState } from 'react';
import {
  type FeatureAnnouncement,
  featureContentService,
  getFeatureAnnouncementSeenAt,
} from '@/renderer/core/announcements';
import { appLogger } from '@/renderer/core/logging';
import { useCurrentUser } from '@/renderer/store';

/** The released announcements. What counts as new is settled when they are first loaded. */
export function useFeatureAnnouncements() {
  const locale = useCurrentUser().getLocale();
  const [allAnnouncements, setAllAnnouncements] = useState<FeatureAnnouncement[]>([]);
  const [newKeys, setNewKeys] = useState<string[]>();

  useEffect(() => {
    featureContentService.fetchAnnouncement(locale).then((announcements) => {
      if (announcements.length === 0) {
        appLogger.info('No eligible feature announcements found');
        return;
      }
      const unseenKeys = announcements
        .map(({ key }) => key)
        .filter((key) => !getFeatureAnnouncementSeenAt(key));
      setAllAnnouncements(announcements);
      setNewKeys((keys) => keys ?? unseenKeys);
    });
  }, [locale]);

  const newAnnouncements = useMemo(
    () => allAnnouncements.filter(({ key }) => newKeys?.includes(key)),
    [allAnnouncements, newKeys],
  );
  return { allAnnouncements, newAnnouncements };
}
