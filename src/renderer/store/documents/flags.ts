/*
 * Writes feature flags of an account or a user. All writes merge, so flags that aren't named keep
 * their values and a document that doesn't exist yet is created.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { documentPaths } from '@/renderer/core/paths';
import type {
  AccountFeatureFlagsDocument,
  ExperimentalFlagsDocument,
  FeatureFlagsDocument,
} from '@/renderer/data';

export async function setAccountFeatureFlags(
  accountId: string,
  flags: AccountFeatureFlagsDocument,
): Promise<void> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  await setDoc(doc(getDatabase(), documentPaths.accountFeatureFlags(accountId)), flags, { merge: true });
}

type UserFlags = {
  user: { hasCallTranscription?: boolean; hasCallSummary?: boolean };
  features: FeatureFlagsDocument;
  experiments: ExperimentalFlagsDocument;
};

/** Changes a user's flags in their three documents, all or none. */
export async function setUserFlags(uid: string, { user, features, experiments }: UserFlags): Promise<void> {
  const { doc, getDatabase, writeBatch } = await loadDatabase();
  const batch = writeBatch(getDatabase());
  const flagsByPath = {
    [documentPaths.user(uid)]: user,
    [documentPaths.featureFlags(uid)]: features,
    [documentPaths.experimentalFlags(uid)]: experiments,
  };
  for (const [path, flags] of Object.entries(flagsByPath)) {
    // A group without flags is left out, because even an empty merge would create its document.
    // With only features filled in, the batch holds a single write; with all three groups empty it
    // commits nothing.
    if (Object.keys(flags).length > 0) batch.set(doc(getDatabase(), path), flags, { merge: true });
  }
  await batch.commit();
}
