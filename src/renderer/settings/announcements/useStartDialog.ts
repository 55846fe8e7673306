import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { PlatformBridge } from '@/renderer/core/platform';
import { type RoutedDialogRequest, showDialog, useAppDispatch, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { getDialogPathPart, useFeatureAnnouncements, useTimeout } from '@/renderer/ui';
import { useMigrationAnnouncement } from './useMigrationAnnouncement';

const READY_AFTER_MS = 500;
const MIGRATION: RoutedDialogRequest = { type: 'zelpbx-migration-completed' };

/** Shortly after the start it shows what is new, in one dialog: the account's move first, else the features. */
export function useStartDialog(): void {
  const dispatch = useAppDispatch();
  const { activeCall } = useMultiCall();
  const isLoggingCall = useAppSelector(({ slideover }) => slideover.currentSlideover?.type === 'callLogging');
  const { pathWithDialog = '' } = useLocation().state ?? {};
  const { shouldShowMigrationAnnouncement } = useMigrationAnnouncement();
  const { newAnnouncements } = useFeatureAnnouncements();
  const [isReady, setIsReady] = useState(false);
  useTimeout(() => setIsReady(true), READY_AFTER_MS);

  // News that load after the announcement of the move don't open that a second time.
  const request = useMemo((): RoutedDialogRequest | undefined => {
    if (shouldShowMigrationAnnouncement) return MIGRATION;
    if (newAnnouncements.length > 0) return { type: 'intro', params: { announcements: 'new' } };
  }, [shouldShowMigrationAnnouncement, newAnnouncements]);

  const handledRequest = useRef<RoutedDialogRequest>(undefined);
  const open = useEffectEvent((wanted: RoutedDialogRequest) => {
    if (handledRequest.current === wanted) return;
    handledRequest.current = wanted;
    // Nobody loses another dialog for it: it comes again at the next start.
    if (getDialogPathPart(pathWithDialog) === null && !PlatformBridge.isEmbeddedInCti())
      dispatch(showDialog(wanted));
  });
  const isPostponed = activeCall !== null || isLoggingCall;
  useEffect(() => {
    if (isReady && request && !isPostponed) open(request);
  }, [isReady, request, isPostponed]);
}
