import { amplitudeTrack } from '@/renderer/core/analytics';
import type { Favorite } from '@/renderer/store/favoritesSlice';
import type { AudioDevice } from '../audio/AudioDevice';
import type { CallModel, DialParams } from '../contracts';
import { CallError, CallErrorCode, isDeviceBusyError } from '../vocabulary';

export function toDialError(error: unknown, inputDevice: AudioDevice | null): CallError {
  if (!isDeviceBusyError(error)) return CallError.wrapError(error);
  return new CallError(
    CallErrorCode.MICROPHONE_ERROR,
    'Could not get microphone stream',
    error,
    inputDevice ? [inputDevice.name] : [],
  );
}

export function trackDialedCall(
  callModel: CallModel,
  { targetContact, callStartingPoint, callTrigger }: DialParams,
  favorites: Favorite[],
): void {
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
