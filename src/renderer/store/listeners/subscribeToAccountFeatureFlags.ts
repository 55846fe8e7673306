import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { AccountFeatureFlagsDocumentSchema } from '@/renderer/data';
import { deleteMicrosoftPresenceConnector } from '../documents/presenceConnector';
import type { AppDispatch, RootState } from '../rootReducer';
import { updateAccountFeatureFlags } from '../slices/accountFeatureFlagsSlice';
import { clearChannelSettings } from '../slices/accountSlice';
import { setClick2DialSettings } from '../slices/settingsSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';

/** Choices made for one PBX mean nothing on the other. */
const resetForPbx =
  (hasZelPbx: boolean, uid: string) => (dispatch: AppDispatch, getState: () => RootState) => {
    const { accountFeatureFlags, user } = getState();
    if (!!accountFeatureFlags.hasZelPbx === hasZelPbx) return;
    appLogger.info('zelPBX state changed. Resetting click2dial and channel settings', hasZelPbx);
    dispatch(clearChannelSettings());
    dispatch(setClick2DialSettings(null));
    // At the start it may not be known yet whether there is one.
    if (user.hasMicrosoftPresenceConnector !== false) void deleteMicrosoftPresenceConnector(dispatch, uid);
  };

export const subscribeToAccountFeatureFlags = (
  dispatch: AppDispatch,
  accountId: string,
  uid: string,
): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.accountFeatureFlags(accountId),
    // Without a document every flag is off.
    ({ id, data = {} }) => {
      const result = AccountFeatureFlagsDocumentSchema.safeParse(data);
      if (result.success) dispatch(resetForPbx(result.data.hasZelPbx === true, uid));
      else schemaLogger.warn(`AccountFeatureFlags ${id} has invalid format`, result.error);
      dispatch(updateAccountFeatureFlags(result.data ?? {}));
    },
    (error) => appLogger.error('Could not subscribe to AccountFeatureFlags in Firestore', error),
  );
