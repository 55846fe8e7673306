/*
 * Covers two results of dialling. A thrown value becomes a CallError, which gets the microphone's
 * name when the device is busy, and a call that was started is reported to analytics. The two
 * functions share no state.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import type { Favorite } from '@/renderer/store';
import type { CallModel, DialParams } from '../contracts';
import { CallError, createMicrophoneError, isDeviceBusyError } from '../vocabulary';

/** Names the microphone that another program holds; other failures stay as they are. */
export const toDeviceError = (error: unknown, inputDevice: AudioDevice | null): CallError =>
  isDeviceBusyError(error) ? createMicrophoneError(error, inputDevice?.name) : CallError.wrapError(error);

export function trackDialedCall(
  callModel: CallModel,
  { targetContact, callStartingPoint, callTrigger }: DialParams,
  favorites: Favorite[],
): void {
  // Spreading an undefined value adds nothing, so the contact fields and the trigger are absent
  // rather than empty when not given. The favourite is matched by contact id.
  amplitudeTrack({
    name: 'Outgoing Call Initiated',
    properties: {
      call_id: callModel.inboxEventIdentifier.docId,
      call_engine: callModel.getEngine(),
      call_starting_point: callStartingPoint,
      ...(targetContact && {
        contact_id: targetContact.id,
        is_favorite: favorites.some(({ contactId }) => contactId === targetContact.id),
      }),
      ...(callTrigger && { call_trigger: callTrigger }),
    },
  });
}
