/*
 * Tells the store whether the user's presence connector has both of its tokens. The schema itself
 * reduces the document to a boolean, so the token values never reach the update handler.
 */
import { z } from 'zod';
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import type { AppDispatch } from '../rootReducer';
import { setMicrosoftPresenceConnector } from '../slices/userSlice';
import { subscribeToDocument } from './subscribeToDocument';

/** Only whether there are tokens is of interest; the tokens themselves go no further. */
const MicrosoftPresenceConnectorSchema = z
  .object({ accessToken: z.string(), refreshToken: z.string() })
  .transform(({ accessToken, refreshToken }) => accessToken !== '' && refreshToken !== '');

export const subscribeToMicrosoftPresenceConnector = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToDocument({
    path: documentPaths.microsoftPresenceConnector(uid),
    schema: MicrosoftPresenceConnectorSchema,
    describeInvalid: (id) => `MicrosoftPresenceConnector ${id} has invalid format`,
    errorText: 'Could not subscribe to MicrosoftPresenceConnector in Firestore',
    // False is a valid result of the schema here, not a parse failure.
    onUpdate: (hasTokens) => dispatch(setMicrosoftPresenceConnector(hasTokens)),
    // Sets false explicitly, so that an earlier true doesn't outlive a deleted document.
    onMissing: () => {
      dispatch(setMicrosoftPresenceConnector(false));
      appLogger.info('MicrosoftPresenceConnector not found in Firestore');
    },
  });
