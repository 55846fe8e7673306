/*
 * Deletes the user's presence connector document and then tells the store that there is none.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import type { AppDispatch } from '../rootReducer';
import { setMicrosoftPresenceConnector } from '../slices/userSlice';

/** Ends the exchange of presence with Microsoft Teams on the classic PBX. */
export async function deleteMicrosoftPresenceConnector(dispatch: AppDispatch, uid: string): Promise<void> {
  try {
    const { deleteDoc, doc, getDatabase } = await loadDatabase();
    await deleteDoc(doc(getDatabase(), documentPaths.microsoftPresenceConnector(uid)));
    // Runs only after the deletion has succeeded, so the store keeps its state when it fails. The
    // failure is logged and not thrown, so a caller can't tell it from a success.
    dispatch(setMicrosoftPresenceConnector(false));
  } catch (error) {
    appLogger.error('Could not delete MicrosoftPresenceConnector in Firestore', error);
  }
}
