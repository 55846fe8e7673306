import { loadDatabase } from '@/renderer/core/cloud';
import {
  type AccountFeatureFlagsDocument,
  type ExperimentalFlagsDocument,
  type FeatureFlagsDocument,
  RootCollection,
} from '@/renderer/data';

async function mergeFlags(collection: string, id: string, flags: object): Promise<void> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  await setDoc(doc(getDatabase(), collection, id), flags, { merge: true });
}

export const setFeatureFlags = (uid: string, flags: FeatureFlagsDocument) =>
  mergeFlags(RootCollection.FEATURE_FLAGS, uid, flags);

export const setExperimentalFlags = (uid: string, flags: ExperimentalFlagsDocument) =>
  mergeFlags(RootCollection.EXPERIMENTAL_FLAGS, uid, flags);

export const setAccountFeatureFlags = (accountId: string, flags: AccountFeatureFlagsDocument) =>
  mergeFlags(RootCollection.ACCOUNT_FEATURE_FLAGS, accountId, flags);
