import { amplitudeTrack } from '@/renderer/core/analytics';
import { type AppDispatch, setCurrentSlideover } from '@/renderer/store';

/** Opens the form for a new contact. `startingPoint` names the control's place for analytics. */
export const startContactCreation =
  (startingPoint: string, phoneNumber?: string) => (dispatch: AppDispatch) => {
    amplitudeTrack({
      name: 'Contact Creation Started',
      properties: { contact_creation_starting_point: startingPoint },
    });
    dispatch(setCurrentSlideover({ type: 'contactCreate', params: { phoneNumber } }));
  };
