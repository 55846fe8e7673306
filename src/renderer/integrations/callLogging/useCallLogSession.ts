import { useEffect, useState, useSyncExternalStore } from 'react';
import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import {
  type CallLogIdentifier,
  type CallLogSession,
  type CallLogSessionViewState,
  callLogSessionManager,
} from '@/renderer/store';

/** The session of the call that a view shows. The view keeps it, also when a push has ended it. */
export function useCallLogSession(identifier: CallLogIdentifier, call: CallRecord): CallLogSession {
  const [session] = useState(() => callLogSessionManager.initCallLogSession(identifier, call));
  useEffect(() => void session.open(), [session]);
  return session;
}

/** Until the call's log has got through, its session alone may push it. */
export const useHasCallLogSession = (sessionId: string) =>
  useSyncExternalStore(callLogSessionManager.subscribe, () => !!callLogSessionManager.getSession(sessionId));

/** One field, so that a keystroke renders only the control that shows it. */
export function useSessionState<Key extends keyof CallLogSessionViewState>(
  session: CallLogSession,
  key: Key,
) {
  return useSyncExternalStore(session.subscribe, () => session.getViewState()[key]);
}
