import { useQueryClient } from '@tanstack/react-query';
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

const findUnseenKeys = (announcements: FeatureAnnouncement[]) =>
  announcements.map(({ key }) => key).filter((key) => !getFeatureAnnouncementSeenAt(key));

/** The released announcements; they never hold up a start. What counts as new is settled by the first answer. */
export function useFeatureAnnouncements() {
  const locale = useCurrentUser().getLocale();
  const queryClient = useQueryClient();
  // What the start has loaded: the dialog would else open empty.
  const [known] = useState(() => queryClient.getQueryData<FeatureAnnouncement[]>(['announcements', locale]));
  const [allAnnouncements, setAllAnnouncements] = useState(known ?? []);
  const [hasFoundNone, setHasFoundNone] = useState(false);
  const [newKeys, setNewKeys] = useState(() => known && findUnseenKeys(known));

  useEffect(() => {
    async function load() {
      const announcements = await featureContentService.fetchAnnouncement(locale);
      if (announcements.length === 0) {
        appLogger.info('No eligible feature announcements found');
        setHasFoundNone(true);
        return;
      }
      // Also for a dialog that opens hours later.
      queryClient.setQueryDefaults(['announcements'], { gcTime: Number.POSITIVE_INFINITY });
      queryClient.setQueryData(['announcements', locale], announcements);
      setAllAnnouncements(announcements);
      setNewKeys((keys) => keys ?? findUnseenKeys(announcements));
    }
    return whenIdle(() => void load(), LOAD_LIMIT_MS);
  }, [queryClient, locale]);

  const newAnnouncements = useMemo(
    () => allAnnouncements.filter(({ key }) => newKeys?.includes(key)),
    [allAnnouncements, newKeys],
  );
  return {
    allAnnouncements,
    newAnnouncements,
    /** Asked for, and there are none. */
    hasNone: hasFoundNone && allAnnouncements.length === 0,
  };
}
