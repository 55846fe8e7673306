import { z } from 'zod';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import type { AppDispatch } from '../rootReducer';
import { setMicrosoftPresenceConnector } from '../slices/userSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';

/** Only whether there are tokens is of interest; the tokens themselves go no further. */
const ConnectorSchema = z
  .object({ accessToken: z.string(), refreshToken: z.string() })
  .transform(({ accessToken, refreshToken }) => accessToken !== '' && refreshToken !== '');

export const subscribeToMicrosoftPresenceConnector = (dispatch: AppDispatch, uid: string): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.microsoftPresenceConnector(uid),
    ({ id, data }) => {
      if (!data) {
        dispatch(setMicrosoftPresenceConnector(false));
        appLogger.info('MicrosoftPresenceConnector not found in Firestore');
        return;
      }
      const result = ConnectorSchema.safeParse(data);
      if (result.success) dispatch(setMicrosoftPresenceConnector(result.data));
      else schemaLogger.warn(`MicrosoftPresenceConnector ${id} has invalid format`, result.error);
    },
    (error) => appLogger.error('Could not subscribe to MicrosoftPresenceConnector in Firestore', error),
  );
