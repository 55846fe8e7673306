/*
 * Passes the user's feature flags to the store with every valid change and then runs the test
 * environment guard on the same flags. A missing document counts as invalid here, so it is logged
 * and neither step runs.
 */
import { guardTestEnvironment } from '@/renderer/core/auth/guardTestEnvironment';
import { documentPaths } from '@/renderer/core/paths';
import { FeatureFlagsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { updateFeatureFlags } from '../slices/featureFlagsSlice';
import { subscribeToDocument } from './subscribeToDocument';

export const subscribeToFeatureFlags = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToDocument({
    path: documentPaths.featureFlags(uid),
    schema: FeatureFlagsDocumentSchema,
    describeInvalid: (id) => `FeatureFlags ${id} has invalid format`,
    errorText: 'Could not subscribe to FeaturesFlags in Firestore',
    onUpdate: (flags) => {
      dispatch(updateFeatureFlags(flags));
      // A flag that isn't set counts as no test account.
      guardTestEnvironment(flags.isTestAccount === true);
    },
  });
