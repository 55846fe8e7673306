import { guardTestEnvironment } from '@/renderer/core/auth/guardTestEnvironment';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { FeatureFlagsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { updateFeatureFlags } from '../slices/featureFlagsSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';

export const subscribeToFeatureFlags = (dispatch: AppDispatch, uid: string): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.featureFlags(uid),
    ({ id, data }) => {
      const result = FeatureFlagsDocumentSchema.safeParse(data);
      if (!result.success) {
        schemaLogger.warn(`FeatureFlags ${id} has invalid format`, result.error);
        return;
      }
      dispatch(updateFeatureFlags(result.data));
      guardTestEnvironment(result.data.isTestAccount === true);
    },
    (error) => appLogger.error('Could not subscribe to FeaturesFlags in Firestore', error),
  );
