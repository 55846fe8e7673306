import { useQuery } from '@tanstack/react-query';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { useCurrentUser } from '@/renderer/store';

const STALE_AFTER_MS = 10 * 60_000;

/** Asks the integration platform to follow the contacts in the user's CRMs. */
export function useContactStreaming(): void {
  const { id: userId } = useCurrentUser();
  useQuery({
    queryKey: ['startStream', userId],
    queryFn: async () => {
      await integrationPlatformService.startStreaming();
      return true;
    },
    staleTime: STALE_AFTER_MS,
  });
}
