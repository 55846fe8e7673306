import { appLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import type { CallLogDocument, EntityDocument, TaskDocument } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { readCallLogEntities, readTaskDocument } from '../documents/callLogs';
import { subscribeToCallLogDocument } from '../listeners/subscribeToCallLog';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';

/** Somebody is waiting to take notes. */
const READ_LIMIT_MS = 5000;

type StoredCallLog = { callLog?: CallLogDocument; entities?: EntityDocument[]; task?: TaskDocument };

/**
 * What has been written about a running call already, before a reload or by the colleague who handed it over.
 * Records and task count only if they were chosen on this computer. What can't be read is left out.
 */
export async function readStoredCallLog(identifier: CallLogIdentifier): Promise<StoredCallLog> {
  const wasOpenedHere = wasOpenedOnThisComputer(identifier);
  const [callLog, entities, task] = await Promise.all([
    readCallLogOnce(identifier),
    wasOpenedHere ? orNothing(readCallLogEntities(identifier)) : undefined,
    wasOpenedHere ? orNothing(readTaskDocument(identifier)) : undefined,
  ]);
  return { callLog, entities: entities?.filter(({ owner }) => owner === identifier.owner), task };
}

/** A request that got no answer may have created the task all the same. Rejects as long as that can't be known. */
export const isTaskStoredAsCreated = async (identifier: CallLogIdentifier): Promise<boolean> =>
  !!(await within(READ_LIMIT_MS, readTaskDocument(identifier)))?.id;

export const wasOpenedOnThisComputer = (identifier: CallLogIdentifier): boolean =>
  localStore.getItem('isDefaultEntitySelectionApplied') === toMark(identifier);

export const markOpenedOnThisComputer = (identifier: CallLogIdentifier): void =>
  localStore.setItem('isDefaultEntitySelectionApplied', toMark(identifier));

const toMark = ({ channelId, sessionId }: CallLogIdentifier) => `${channelId}-${sessionId}`;

function readCallLogOnce(identifier: CallLogIdentifier) {
  let stop: () => void;
  const snapshot = new Promise<CallLogDocument | undefined>((resolve) => {
    stop = subscribeToCallLogDocument(identifier, resolve, () => resolve(undefined));
  });
  return orNothing(snapshot).finally(() => stop());
}

const orNothing = <Result>(read: Promise<Result>) =>
  within(READ_LIMIT_MS, read).catch((error) => {
    appLogger.warn('Could not read the stored call log', error);
    return undefined;
  });
