/*
 * Gathers the fixed data of a call from the call event, the inbox event, the user and the store.
 * It is a snapshot, so a later change of the web user id in the store doesn't show here.
 */
import { normalizeRemoteNumber, normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { Direction } from '@/renderer/data';
import type { CallStore, CreateCallModelOptions } from '../contracts';
import type { CallEventIdentifier } from '../vocabulary';

/** What is known of a call from its beginning and never changes. */
export interface CallDetails {
  id: string;
  inboxEventIdentifier: CallEventIdentifier;
  userId: string;
  /**
   * Null when the store has no such id at the time of the call.
   */
  webUserId: string | null;
  remotePhoneNumber: string;
  ownPhoneNumber: string;
  direction: Direction;
  phoneId: string;
  deviceId: string;
  phoneNumberRegion: string;
}

/**
 * Both phone numbers are normalized here, each by its own rule, so they may differ in form from
 * those in the call event.
 */
export const getCallDetails = (
  { callEvent, inboxEventIdentifier, user }: CreateCallModelOptions,
  store: CallStore,
): CallDetails => ({
  id: callEvent.callId,
  inboxEventIdentifier,
  userId: user.id,
  webUserId: store.getState().user.webUserId ?? null,
  remotePhoneNumber: normalizeRemoteNumber(callEvent.remotePhoneNumber),
  ownPhoneNumber: normalizeStoredPhoneNumber(callEvent.onPhoneNumber),
  direction: callEvent.direction,
  phoneId: callEvent.phoneId,
  deviceId: callEvent.deviceId,
  phoneNumberRegion: user.getPhoneNumberRegion(),
});
