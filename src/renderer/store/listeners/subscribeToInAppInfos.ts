/*
 * Hands the caller all valid in-app infos with every change of their root collection, and leaves
 * the store alone.
 */
import { type InAppInfoDocument, InAppInfoDocumentSchema, RootCollection } from '@/renderer/data';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToInAppInfos = (onUpdate: (infos: InAppInfoDocument[]) => void): (() => void) =>
  subscribeToCollection({
    path: RootCollection.IN_APP_INFO,
    schema: InAppInfoDocumentSchema,
    // Keeps the document id out of the records.
    toRecord: (info) => info,
    describeInvalid: (id) => `InAppInfos ${id} has invalid format`,
    errorText: 'Could not subscribe to InAppInfo in Firestore',
    onUpdate,
  });
