/*
 * Checks the raw payloads of the push channel and derives the event types from the same schemas,
 * so a changed field changes check and type together. `TransferSession` picks the schema by event
 * name and drops what doesn't parse.
 */
import { z } from 'zod';
import { normalizeRemoteNumber } from '@/renderer/core/numbers/phoneNumbers';

/**
 * Anything but a string, even a missing field, becomes null, so a flaw here never costs the whole
 * event.
 */
const optionalText = z.string().nullable().catch(null);

/**
 * The number is normalized after that fallback, so the normalizer has to cope with null. An
 * unknown role does fail the event.
 */
const TransferEventParticipantSchema = z.object({
  number: optionalText.transform(normalizeRemoteNumber),
  internalNumber: optionalText,
  id: optionalText,
  role: z.enum(['INITIAL', 'TARGET', 'CONCIERGE']),
});
export type TransferEventParticipant = z.output<typeof TransferEventParticipantSchema>;
export type TransferParticipantRole = TransferEventParticipant['role'];

const TransferEventSchema = z.object({
  callSid: z.string(),
  transferId: z.string(),
  accountId: z.string(),
  timestamp: z.number(),
  transferType: z.enum(['ATTENDED', 'BLIND']),
  transferOrigin: z.enum(['SOFTWARE', 'HARDWARE']),
});

/** What the PBX reports about a transfer, by the name of the event on the call's push channel. */
export const transferEventSchemas = {
  TransferStarted: TransferEventSchema.extend({
    initiator: TransferEventParticipantSchema,
    heldParticipant: TransferEventParticipantSchema,
  }),
  TransferTargetDialed: TransferEventSchema.extend({
    target: TransferEventParticipantSchema,
    targetCallSid: optionalText,
  }),
  TransferTargetAnswered: TransferEventSchema.extend({ target: TransferEventParticipantSchema }),
  TransferActiveLinesChanged: TransferEventSchema.extend({
    activeLines: z.array(TransferEventParticipantSchema),
  }),
  TransferFinished: TransferEventSchema.extend({
    reason: z.enum(['COMPLETED', 'ABORTED']),
    connectedParticipants: z.array(TransferEventParticipantSchema),
  }),
  TransferFailed: TransferEventSchema.extend({
    reason: z.enum(['TARGET_BUSY', 'TARGET_UNAVAILABLE', 'TIMEOUT', 'UNKNOWN']),
  }),
};

export type TransferEvents = {
  [Name in keyof typeof transferEventSchemas]: z.output<(typeof transferEventSchemas)[Name]>;
};
export type TransferEventName = keyof TransferEvents;
/**
 * `TransferSession` binds a handler for each of these, so a schema added above is listened to
 * without further wiring.
 */
export const transferEventNames = Object.keys(transferEventSchemas) as TransferEventName[];
