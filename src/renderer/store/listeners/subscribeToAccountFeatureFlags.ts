import type { z } from 'zod';
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { AccountFeatureFlagsDocumentSchema } from '@/renderer/data';
import { deleteMicrosoftPresenceConnector } from '../documents/presenceConnector';
import type { AppDispatch, RootState } from '../rootReducer';
import { updateAccountFeatureFlags } from '../slices/accountFeatureFlagsSlice';
import { clearChannelSettings } from '../slices/accountSlice';
import { setClick2DialSettings } from '../slices/settingsSlice';
import { subscribeToDocument } from './subscribeToDocument';

/** Choices made for one PBX mean nothing on the other. */
const resetForPbx =
  (hasZelPbx: boolean, uid: string) => (dispatch: AppDispatch, getState: () => RootState) => {
    const { accountFeatureFlags, user } = getState();
    if (!!accountFeatureFlags.hasZelPbx === hasZelPbx) return;
    appLogger.info('zelPBX state changed. Resetting click2dial and channel settings', hasZelPbx);
    dispatch(clearChannelSettings());
    dispatch(setClick2DialSettings(null));
    // The connector belongs to all of the user's browsers; one that is new has seen no change of PBX.
    const hasMoved = accountFeatureFlags.hasZelPbx !== null;
    if (hasMoved && user.hasMicrosoftPresenceConnector) void deleteMicrosoftPresenceConnector(dispatch, uid);
  };

/** What was last read stays in force: the kind of PBX is among it. */
const startWithoutFlags = (dispatch: AppDispatch, getState: () => RootState) => {
  if (getState().accountFeatureFlags.hasZelPbx === null) dispatch(updateAccountFeatureFlags({}));
};

export function subscribeToAccountFeatureFlags(
  dispatch: AppDispatch,
  accountId: string,
  uid: string,
): () => void {
  const update = (flags: z.output<typeof AccountFeatureFlagsDocumentSchema>) => {
    dispatch(resetForPbx(flags.hasZelPbx === true, uid));
    dispatch(updateAccountFeatureFlags(flags));
  };
  return subscribeToDocument({
    path: documentPaths.accountFeatureFlags(accountId),
    schema: AccountFeatureFlagsDocumentSchema,
    describeInvalid: (id) => `AccountFeatureFlags ${id} has invalid format`,
    errorText: 'Could not subscribe to AccountFeatureFlags in Firestore',
    onUpdate: update,
    // Without a document every flag is off.
    onMissing: () => update({}),
    onInvalid: () => dispatch(startWithoutFlags),
  });
}
