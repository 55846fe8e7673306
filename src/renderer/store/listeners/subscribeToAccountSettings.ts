import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { AccountSettingsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { updateAccountSettings } from '../slices/accountSettingsSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';

export const subscribeToAccountSettings = (dispatch: AppDispatch, accountId: string): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.accountSettings(accountId),
    ({ id, data }) => {
      if (!data) {
        appLogger.warn(`Could not get account settings data for accountId ${accountId}`);
        return;
      }
      const result = AccountSettingsDocumentSchema.safeParse(data);
      if (result.success) dispatch(updateAccountSettings({ ...result.data, id }));
      else schemaLogger.error(`Account settings ${id} has invalid format.`, result.error);
    },
    (error) => appLogger.error('Could not subscribe to account settings in Firestore', error),
  );
