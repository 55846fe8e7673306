/*
 * Copies a call's stored log and records into the call-logging state and then puts back a note
 * that was never sent. Both effects wait until the state names this session. The subscriptions run
 * regardless of that, so the data may already be there when the state catches up.
 */
import { useEffect } from 'react';
import {
  type CallLogIdentifier,
  callLogSessionManager,
  editNote,
  loadCallLog,
  loadCallLogEntities,
  setCallLogIdentifier,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import { useCallLogDocument } from './useCallLogDocument';
import { useEntityDocuments } from './useCallLogEntities';

/** Keeps the call-logging state filled with a past call's log while the caller shows it. */
export function useStoredCallLog(identifier: CallLogIdentifier) {
  const { accountId, channelId, sessionId, owner } = identifier;
  const dispatch = useAppDispatch();
  const { isLoading, callLog } = useCallLogDocument(identifier);
  const entities = useEntityDocuments(identifier);
  // The state is emptied after a discard, also when the same call is opened again at once.
  const stateIdentifier = useAppSelector((state) => state.callLogging.callLogIdentifier);
  const isOpen = stateIdentifier.sessionId === sessionId;

  // Having stateIdentifier among the dependencies matters: when the state is emptied and the same
  // call is opened again, callLog and entities haven't changed, and nothing else would load them
  // anew.
  useEffect(() => {
    if (!isOpen) return;
    if (stateIdentifier.owner !== owner) {
      dispatch(setCallLogIdentifier({ callLogIdentifier: { accountId, channelId, sessionId, owner } }));
    }
    if (callLog) dispatch(loadCallLog({ sessionId, callLog }));
    if (entities) dispatch(loadCallLogEntities({ sessionId, entities }));
  }, [dispatch, isOpen, stateIdentifier, accountId, channelId, sessionId, owner, callLog, entities]);

  useEffect(() => {
    // Waits for the stored log, which the effect above loads first, so that the unsent note is
    // applied on top of it.
    if (!isOpen || isLoading) return;
    // The lookup can't be cancelled. The flag drops an answer that arrives after the user has
    // moved to another call.
    let isShown = true;
    void callLogSessionManager
      .findUnsentNote({ accountId, channelId, sessionId, owner })
      .then((note) => isShown && note && dispatch(editNote({ note })));
    return () => {
      isShown = false;
    };
  }, [dispatch, isOpen, isLoading, accountId, channelId, sessionId, owner]);

  return { isLoading, callLog };
}
