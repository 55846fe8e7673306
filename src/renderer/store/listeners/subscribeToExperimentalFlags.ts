import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { ExperimentalFlagsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { updateExperimentalFlags } from '../slices/experimentalFlagsSlice';
import { firestoreWorkerClient } from './firestoreWorkerClient';

export const subscribeToExperimentalFlags = (dispatch: AppDispatch, uid: string): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.experimentalFlags(uid),
    ({ id, data }) => {
      if (!data) {
        appLogger.info('no experimental flags found');
        return;
      }
      const result = ExperimentalFlagsDocumentSchema.safeParse(data);
      if (result.success) dispatch(updateExperimentalFlags(result.data));
      else schemaLogger.warn(`ExperimentalFlags ${id} has invalid format`, result.error);
    },
    (error) => appLogger.error('Could not subscribe to Experimental Flags in Firestore', error),
  );
