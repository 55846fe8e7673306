import { useEffect, useMemo, useState } from 'react';
import {
  type FeatureAnnouncement,
  featureContentService,
  getFeatureAnnouncementSeenAt,
} from '@/renderer/core/announcements';
import { appLogger } from '@/renderer/core/logging';
import { useCurrentUser } from '@/renderer/store';

/** The released announcements. What counts as new is settled when they are loaded. */
export function useFeatureAnnouncements() {
  const locale = useCurrentUser().getLocale();
  const [allAnnouncements, setAllAnnouncements] = useState<FeatureAnnouncement[]>([]);

  useEffect(() => {
    featureContentService.fetchAnnouncement(locale).then((announcements) => {
      if (announcements.length > 0) setAllAnnouncements(announcements);
      else appLogger.info('No eligible feature announcements found');
    });
  }, [locale]);

  const newAnnouncements = useMemo(
    () => allAnnouncements.filter(({ key }) => !getFeatureAnnouncementSeenAt(key)),
    [allAnnouncements],
  );
  return { allAnnouncements, newAnnouncements };
}
