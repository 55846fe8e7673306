import { loadDatabase } from '@/renderer/core/cloud';
import { documentPaths } from '@/renderer/core/paths';
import type {
  AccountFeatureFlagsDocument,
  ExperimentalFlagsDocument,
  FeatureFlagsDocument,
} from '@/renderer/data';

async function mergeFlags(path: string, flags: object): Promise<void> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  await setDoc(doc(getDatabase(), path), flags, { merge: true });
}

export const setFeatureFlags = (uid: string, flags: FeatureFlagsDocument) =>
  mergeFlags(documentPaths.featureFlags(uid), flags);

export const setExperimentalFlags = (uid: string, flags: ExperimentalFlagsDocument) =>
  mergeFlags(documentPaths.experimentalFlags(uid), flags);

export const setAccountFeatureFlags = (accountId: string, flags: AccountFeatureFlagsDocument) =>
  mergeFlags(documentPaths.accountFeatureFlags(accountId), flags);
