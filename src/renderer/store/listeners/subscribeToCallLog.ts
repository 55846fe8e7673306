import { appLogger } from '@/renderer/core/logging';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import {
  type CallLogDocument,
  CallLogDocumentSchema,
  type EntityDocument,
  EntityDocumentSchema,
} from '@/renderer/data';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';
import { subscribeToDocument } from './subscribeToDocument';

/** A call that has no log yet reads as an empty one. `onFailure` runs when it is invalid or can't be read. */
export const subscribeToCallLogDocument = (
  { accountId, channelId, sessionId }: CallLogIdentifier,
  onUpdate: (callLog: CallLogDocument) => void,
  onFailure: () => void,
): (() => void) =>
  subscribeToDocument({
    path: documentPaths.callLog(accountId, channelId, sessionId),
    schema: CallLogDocumentSchema,
    describeInvalid: () => 'Could not parse call log document',
    errorText: 'Could not fetch call log document',
    onUpdate,
    onMissing: () => onUpdate(CallLogDocumentSchema.parse({})),
    onInvalid: onFailure,
    onError: onFailure,
  });

/** A list with an invalid record is skipped whole: pushing the rest would take that record off the call log. */
export const subscribeToCallLogEntities = (
  { accountId, channelId, sessionId }: CallLogIdentifier,
  onUpdate: (entities: EntityDocument[]) => void,
): (() => void) =>
  firestoreWorkerClient.onCollectionSnapshot(
    collectionPaths.callLogEntities(accountId, channelId, sessionId),
    (documents) => {
      const result = EntityDocumentSchema.array().safeParse(documents.map(({ data }) => data));
      if (result.success) onUpdate(result.data);
      else appLogger.error('Could not parse entity document', result.error);
    },
    (error) => appLogger.error('Could not subscribe to entity document', error),
  );
