/*
 * Brings the account settings from Firestore into the store. A missing document counts as empty
 * settings, while an invalid one or a failed subscription is stored as a failure.
 */
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { AccountSettingsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { failAccountSettings, updateAccountSettings } from '../slices/accountSettingsSlice';
import { subscribeToDocument } from './subscribeToDocument';

export const subscribeToAccountSettings = (dispatch: AppDispatch, accountId: string): (() => void) =>
  subscribeToDocument({
    path: documentPaths.accountSettings(accountId),
    schema: AccountSettingsDocumentSchema,
    describeInvalid: (id) => `Account settings ${id} has invalid format.`,
    invalidLevel: 'error',
    errorText: 'Could not subscribe to account settings in Firestore',
    onUpdate: (settings, id) => dispatch(updateAccountSettings({ ...settings, id })),
    onMissing: () => {
      appLogger.warn(`Could not get account settings data for accountId ${accountId}`);
      // Unlike onUpdate, this passes no id.
      dispatch(updateAccountSettings({}));
    },
    // The store can't tell a bad document from a failed subscription, as both dispatch the same
    // action.
    onInvalid: () => dispatch(failAccountSettings()),
    onError: () => dispatch(failAccountSettings()),
  });
