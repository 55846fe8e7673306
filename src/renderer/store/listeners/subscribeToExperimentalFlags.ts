/*
 * Mirrors the user's experimental flags document into the store. Valid flags are dispatched as an
 * update, while a missing or invalid document leads to a bare confirmation without flags.
 */
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { ExperimentalFlagsDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { confirmExperimentalFlags, updateExperimentalFlags } from '../slices/experimentalFlagsSlice';
import { subscribeToDocument } from './subscribeToDocument';

export const subscribeToExperimentalFlags = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToDocument({
    path: documentPaths.experimentalFlags(uid),
    schema: ExperimentalFlagsDocumentSchema,
    describeInvalid: (id) => `ExperimentalFlags ${id} has invalid format`,
    errorText: 'Could not subscribe to Experimental Flags in Firestore',
    onUpdate: (flags) => dispatch(updateExperimentalFlags(flags)),
    // Without this handler a missing document would go through the schema as undefined and count
    // as an invalid one.
    onMissing: () => {
      appLogger.info('no experimental flags found');
      dispatch(confirmExperimentalFlags());
    },
    // Runs after the warning about the format; nothing from the invalid document reaches the
    // store.
    onInvalid: () => dispatch(confirmExperimentalFlags()),
  });
