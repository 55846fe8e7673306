/*
 * Lists the names of the call service's events and turns their payloads into the CallEvent that
 * the session manager reports, restating the two numbers from the user's side.
 */
import {
  CallBaseEventType,
  CallRecordingEventType,
  CallTransferEventType,
  type Direction,
  type KelmTerminationReason,
} from '@/renderer/data';
import type { CallEvent } from '../contracts';

/** What the call service sends about a call. */
export interface CallEventPayload {
  callId: string;
  /** Id of the call's inbox event. */
  sessionId: string;
  fromNumber: string;
  toNumber: string;
  /** The desktop or phone that it concerns. */
  deviceId?: string;
  targetChannelId?: string;
  phoneId: string;
  reason?: KelmTerminationReason;
  apiCall: { direction: Direction; sipCallId?: string };
}

/**
 * Takes the handover event out of the list, and thereby out of CallEventName.
 */
const { DEVICE_HANDOVER_EVENT: _, ...baseEvents } = CallBaseEventType;

export const callEventNames = Object.values({
  ...baseEvents,
  ...CallTransferEventType,
  ...CallRecordingEventType,
});
export type CallEventName = (typeof callEventNames)[number];

export function toCallEvent(payload: CallEventPayload): CallEvent {
  const { fromNumber, toNumber, apiCall } = payload;
  // The payload tells caller and callee. For an incoming call the remote party is fromNumber, for
  // an outgoing one toNumber. A missing deviceId becomes an empty string.
  const isIncoming = apiCall.direction === 'INCOMING';
  return {
    callId: payload.callId,
    sessionId: payload.sessionId,
    remotePhoneNumber: isIncoming ? fromNumber : toNumber,
    onPhoneNumber: isIncoming ? toNumber : fromNumber,
    direction: apiCall.direction,
    deviceId: payload.deviceId ?? '',
    targetChannelId: payload.targetChannelId,
    phoneId: payload.phoneId,
    sipCallId: apiCall.sipCallId,
    reason: payload.reason,
  };
}
