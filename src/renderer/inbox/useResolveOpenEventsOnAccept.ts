import { callLogger } from '@/renderer/core/logging';
import { isAnonymousNumber, removePlusPrefix } from '@/renderer/core/numbers/phoneNumbers';
import { resolveInboxEventsOfNumber } from '@/renderer/store';
import { type CallView, useMultiCall } from '@/renderer/telephony/react';
import { useEmitterEvent } from '@/renderer/ui';

/** Whoever is talked to now needs no call back any more. */
export function useResolveOpenEventsOnAccept(): void {
  const { eventEmitter } = useMultiCall();
  useEmitterEvent(eventEmitter, 'onCallAccepted', resolveOpenEvents);
}

async function resolveOpenEvents({ initialParticipant, inboxEventIdentifier }: CallView) {
  const { contact, phoneNumber } = initialParticipant;
  const { accountId, channelId } = inboxEventIdentifier;
  const numbers = contact ? contact.phoneNumbers.map(({ e164 }) => e164) : [phoneNumber];
  const results = await Promise.allSettled(
    numbers
      // Calls without a number come from anybody.
      .filter((number) => number && !isAnonymousNumber(number))
      .map((number) => resolveInboxEventsOfNumber(accountId, channelId, removePlusPrefix(number))),
  );
  const failures = results.flatMap((result) => (result.status === 'rejected' ? [result.reason] : []));
  if (failures.length > 0) callLogger.error('Error resolving inbox events', failures);
}
