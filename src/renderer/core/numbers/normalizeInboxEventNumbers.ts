/*
 * Turns a stored inbox event into the app's form, with its document id and with the "+" given back
 * to the numbers of the call and its transfers. It builds new objects and leaves the stored event
 * unchanged.
 */
import type { InboxEvent, InboxEventDocument, InboxEventReference } from '@/renderer/data';
import { normalizeStoredPhoneNumber } from './phoneNumbers';

const normalizeReference = (reference: InboxEventReference) => ({
  ...reference,
  remotePhoneNumber: normalizeStoredPhoneNumber(reference.remotePhoneNumber),
});

/** A stored event as the app hands it on. */
export function normalizeInboxEventNumbers(event: InboxEventDocument, id: string): InboxEvent {
  // A transfer that is missing or `null` stays as `...event.call` copied it.
  const { remotePhoneNumber, onPhoneNumber, transferredFrom, transferredTo } = event.call;
  return {
    ...event,
    id,
    call: {
      ...event.call,
      remotePhoneNumber: normalizeStoredPhoneNumber(remotePhoneNumber),
      onPhoneNumber: normalizeStoredPhoneNumber(onPhoneNumber),
      ...(transferredFrom && { transferredFrom: normalizeReference(transferredFrom) }),
      ...(transferredTo && { transferredTo: normalizeReference(transferredTo) }),
    },
  };
}
