/*
 * Takes the call's identifier from a slide-over request, ready-made or built from an inbox event,
 * and dispatches it; other request types dispatch nothing.
 */
import type { AppDispatch } from '../rootReducer';
import { setCallLogIdentifier } from '../slices/callLoggingSlice';
import type { SlideOverRequest } from '../slices/slideoverSlice';

/** The call-logging state follows the call that the slide-over shows. */
export function syncCallLogIdentifier(dispatch: AppDispatch, { type, params }: SlideOverRequest): void {
  if (type === 'callLogging') {
    dispatch(setCallLogIdentifier({ callLogIdentifier: params.callLogIdentifier }));
  } else if (type === 'inboxEventDetail') {
    const { accountId, channelId, docId } = params.inboxEventIdentifier;
    // The inbox event's document id serves as the call's session id.
    const callLogIdentifier = { accountId, channelId, sessionId: docId, owner: params.owner };
    dispatch(setCallLogIdentifier({ callLogIdentifier }));
  }
}
