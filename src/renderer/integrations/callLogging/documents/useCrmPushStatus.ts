import { useMemo } from 'react';
import {
  type CallLogIdentifier,
  hasAssociationChanges,
  hasSummaryChanges,
  type RootState,
  useAppSelector,
} from '@/renderer/store';
import { useHasCallLogSession } from '../useCallLogSession';
import { getCrmPushStatus } from './getCrmPushStatus';
import { useCallLogDocument } from './useCallLogDocument';
import { useCallLogEntities } from './useCallLogEntities';

/** Unpushed changes count only for the call whose detail is open. */
export function useCrmPushStatus(identifier: CallLogIdentifier) {
  const { callLog, isLoading: isLogLoading } = useCallLogDocument(identifier);
  const { selectedEntities, loggedEntities } = useCallLogEntities(identifier);
  const hasSession = useHasCallLogSession(identifier.sessionId);
  const isOpen = (state: RootState) => state.callLogging.callLogIdentifier.sessionId === identifier.sessionId;
  const pickedEntities = useAppSelector((state) =>
    isOpen(state) && hasAssociationChanges(state) ? state.callLogging.selectedEntities : undefined,
  );
  const isSummaryEdited = useAppSelector((state) => isOpen(state) && hasSummaryChanges(state));

  return useMemo(
    () => ({
      ...getCrmPushStatus(callLog?.summary, pickedEntities ?? selectedEntities, loggedEntities),
      /** The stored summary isn't known yet, or the call's log is still to come: nothing may be pushed before. */
      isLogDue: isLogLoading || hasSession,
      hasLocalChanges: isSummaryEdited || !!pickedEntities,
    }),
    [callLog, isLogLoading, hasSession, pickedEntities, selectedEntities, loggedEntities, isSummaryEdited],
  );
}
