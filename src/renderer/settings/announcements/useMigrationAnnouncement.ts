import { useMemo } from 'react';
import { getFeatureAnnouncementSeenAt } from '@/renderer/core/announcements';
import { useHasMigrated } from '@/renderer/store';

export const MIGRATION_ANNOUNCEMENT_KEY = 'zelpbx-migration-completed';

/** Whether the account's move to the zel PBX is finished and nobody has been told in this browser. */
export function useMigrationAnnouncement() {
  const hasMigrated = useHasMigrated();
  const shouldShowMigrationAnnouncement = useMemo(
    () => hasMigrated && getFeatureAnnouncementSeenAt(MIGRATION_ANNOUNCEMENT_KEY) === null,
    [hasMigrated],
  );
  return { shouldShowMigrationAnnouncement };
}
