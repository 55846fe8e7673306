import { amplitudeTrack } from '@/renderer/core/analytics';
import { type AppDispatch, showSlideover } from '@/renderer/store';

/**
 * Opens the form for a new contact. `startingPoint` names the control's place for analytics, `sessionId` the call that
 * the number comes from.
 */
export const startContactCreation =
  (startingPoint: string, phoneNumber?: string, sessionId?: string) => (dispatch: AppDispatch) => {
    amplitudeTrack({
      name: 'Contact Creation Started',
      properties: { contact_creation_starting_point: startingPoint, call_id: sessionId },
    });
    dispatch(showSlideover({ type: 'contactCreate', params: { phoneNumber, sessionId } }));
  };
