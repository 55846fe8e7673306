import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { PlatformBridge } from '@/renderer/core/platform';
import { useCallLogConfigSuggestions } from '@/renderer/integrations/wizard/useCallLogConfigSuggestions';
import { type RoutedDialogRequest, showDialog, useAppDispatch, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { getDialogPathPart, useFeatureAnnouncements, useTimeout } from '@/renderer/ui';
import { useMigrationAnnouncement } from './useMigrationAnnouncement';

const READY_AFTER_MS = 500;
const MIGRATION: RoutedDialogRequest = { type: 'zelpbx-migration-completed' };
const NEWS: RoutedDialogRequest = { type: 'intro', params: { announcements: 'new' } };
const WIZARD: RoutedDialogRequest = { type: 'call-log-config' };

/** Shortly after the start it opens one dialog: the account's move, else new features, else the call-log wizard. */
export function useStartDialog(): void {
  const dispatch = useAppDispatch();
  const { activeCall } = useMultiCall();
  const isLoggingCall = useAppSelector(({ slideover }) => slideover.currentSlideover?.type === 'callLogging');
  const { pathWithDialog = '' } = useLocation().state ?? {};
  const { shouldShowMigrationAnnouncement } = useMigrationAnnouncement();
  const { newAnnouncements } = useFeatureAnnouncements();
  const [isReady, setIsReady] = useState(false);
  useTimeout(() => setIsReady(true), READY_AFTER_MS);
  const isWizardDue = useIsWizardDue(isReady);

  // Each request is one fixed object, so that news which load late, or anew in another language, open nothing twice.
  const news = newAnnouncements.length > 0 ? NEWS : undefined;
  const announcement = shouldShowMigrationAnnouncement ? MIGRATION : news;
  const request = announcement ?? (isWizardDue ? WIZARD : undefined);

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

/** Settled when the connected CRMs are first known: one that is connected later waits for the next start. */
function useIsWizardDue(isReady: boolean): boolean {
  const isFetching = useAppSelector(({ integrations }) => integrations.isConnectedIntegrationsFetching);
  const { hasSuggestions } = useCallLogConfigSuggestions();
  const [wasDue, setWasDue] = useState<boolean>();
  if (wasDue === undefined && isReady && !isFetching) setWasDue(hasSuggestions);
  return !!wasDue && hasSuggestions;
}
