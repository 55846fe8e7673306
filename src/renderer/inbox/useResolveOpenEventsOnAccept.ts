/*
 * When a call is accepted, this resolves the inbox events of the number on the line, then those of
 * every number of the same contact. The hook only ties the emitter's event to an async function.
 * Nobody waits for that function, so failed writes and lookups end in the log. The number goes
 * first because it needs no lookup, while the contact may have to be fetched.
 */
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getContactsByPhoneNumber } from '@/renderer/core/crm/getContactsByPhoneNumber';
import { callLogger } from '@/renderer/core/logging';
import {
  createPhoneNumberEntry,
  isAnonymousNumber,
  removePlusPrefix,
} from '@/renderer/core/numbers/phoneNumbers';
import { resolveInboxEventsOfNumber, useCurrentUser } from '@/renderer/store';
import { type CallView, useMultiCall } from '@/renderer/telephony/react';
import { useEmitterEvent } from '@/renderer/ui';

/** Whoever is talked to now needs no call back any more. */
export function useResolveOpenEventsOnAccept(): void {
  const { eventEmitter } = useMultiCall();
  const region = useCurrentUser().getPhoneNumberRegion();
  useEmitterEvent(eventEmitter, 'onCallAccepted', (call) => resolveOpenEvents(call, region));
}

async function resolveOpenEvents({ initialParticipant, inboxEventIdentifier }: CallView, region: string) {
  const { contact, phoneNumber } = initialParticipant;
  // Calls without a number come from anybody.
  if (!phoneNumber || isAnonymousNumber(phoneNumber)) return;
  const { accountId, channelId } = inboxEventIdentifier;
  const resolve = (number: string) =>
    resolveInboxEventsOfNumber(accountId, channelId, removePlusPrefix(number)).catch((error: unknown) =>
      callLogger.error('Error resolving inbox events', error),
    );
  // Started before the lookup, so a slow CRM does not hold up the one number that is already
  // known.
  void resolve(phoneNumber);
  const caller = contact ?? (await findCaller(phoneNumber, region));
  // Without a contact the loop has nothing to run over. The contact's list may name the first
  // number again, which then gets a second write.
  for (const { e164 } of caller?.phoneNumbers ?? []) void resolve(e164);
}

/** A slow CRM names the caller only after the call has been accepted. */
async function findCaller(phoneNumber: string, region: string): Promise<ContactRecord | undefined> {
  const contacts = await getContactsByPhoneNumber(createPhoneNumberEntry(phoneNumber, region)).catch(
    (error: unknown) => callLogger.warn('Could not look up the caller for their missed calls', error),
  );
  // Of several matching contacts only the first counts. After a failed lookup, which has been
  // logged above, there is no list to read.
  return contacts?.[0];
}
