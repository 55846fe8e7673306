/*
 * Describes the calls of the inbox and the call documents of the classic PBX, and parses what the
 * database holds. InboxEventDocumentSchema is the strict shape; safeParseInboxEvent uses a
 * tolerant copy of it that gives up unreadable documentation but stays strict about the call
 * itself. Documentation is made of optional parts, each with its own status. Times pass through
 * timestampField and come out as Timestamp objects.
 */
import { z } from 'zod';
import { CallState, Direction, ForwardingType, KelmTerminationReason, type TerminationReason } from './enums';
import { lazyObject, timestampField } from './fields';
import type { Timestamp } from './Timestamp';

/** The most events that one query returns; older ones are not part of the inbox. */
export const INBOX_EVENTS_LIMIT = 1000;

const InboxEventIdentifierSchema = lazyObject(() => ({
  channelId: z.string(),
  accountId: z.string(),
  docId: z.string(),
}));
export type InboxEventIdentifier = z.output<typeof InboxEventIdentifierSchema>;

/**
 * Reading the shape of the identifier builds its fields, so the spread has to stay inside this
 * callback to keep that work until first use.
 */
const InboxEventReferenceSchema = lazyObject(() => ({
  ...InboxEventIdentifierSchema.shape,
  remotePhoneNumber: z.string(),
}));
export type InboxEventReference = z.output<typeof InboxEventReferenceSchema>;

/**
 * Uses z.lazy because lazyObject can only build plain objects, not unions. The type decides which
 * fields are required: 'channel' needs a channelId, 'mobile' and 'register' need an extensionId,
 * and 'external' needs just the number.
 */
const TransferTargetSchema = z.lazy(() =>
  z.discriminatedUnion('type', [
    z.object({ type: z.literal('external'), remotePhoneNumber: z.string() }),
    z.object({ type: z.literal('channel'), channelId: z.string(), remotePhoneNumber: z.string() }),
    z.object({ type: z.literal('mobile'), remotePhoneNumber: z.string(), extensionId: z.string() }),
    z.object({ type: z.literal('register'), remotePhoneNumber: z.string(), extensionId: z.string() }),
  ]),
);
export type TransferTarget = z.output<typeof TransferTargetSchema>;

const aiStatus = z.enum(['waiting', 'loading', 'error', 'success', 'disabled', 'deleted']);
export type AiStatus = z.output<typeof aiStatus>;
/**
 * Adds the common status to the fields of one AI part. The callers pass optional fields, so {
 * status: 'loading' } is valid, but so is 'success' without any content: check the field itself
 * before using it, not only the status.
 */
const aiPart = <T extends z.ZodRawShape>(shape: T) => z.object({ status: aiStatus, ...shape });

const TranscriptItemSchema = lazyObject(() => ({
  speaker: z.number(),
  startTime: z.number(),
  endTime: z.number(),
  text: z.string(),
  sentiment: z.number().optional(),
}));
export type TranscriptItem = z.output<typeof TranscriptItemSchema>;

/**
 * Voicemail has its own words for progress: 'pending' and 'failed' here, where aiStatus says
 * 'waiting' and 'error'. Only 'deleted' is in both.
 */
const unfinished = lazyObject(() => ({ status: z.enum(['pending', 'failed', 'deleted']) }));
/**
 * Unlike the AI parts, a 'processed' status guarantees the content: without waveform and duration,
 * or without text, neither branch of the union matches. visual is required once there is a
 * voicemail, transcription isn't.
 */
const voicemailPart = lazyObject(() => ({
  visual: z.union([
    unfinished,
    z.object({ status: z.literal('processed'), waveform: z.array(z.number()), duration: z.number() }),
  ]),
  transcription: z
    .union([unfinished, z.object({ status: z.literal('processed'), text: z.string() })])
    .optional(),
}));

/**
 * The parts are optional, but they stand or fall together: one unknown status in smallTalk makes
 * the whole documentation invalid, the transcript and the voicemail included.
 */
const InboxEventDocumentationSchema = lazyObject(() => ({
  summary: aiPart({
    topics: z.array(z.string()).optional(),
    text: z.string().optional(),
    keyPoints: z.array(z.string()).optional(),
  }).optional(),
  transcription: aiPart({ items: z.array(TranscriptItemSchema).optional() }).optional(),
  callHeadline: aiPart({ headline: z.string().optional() }).optional(),
  smallTalk: aiPart({
    items: z
      .array(
        z.object({
          id: z.string(),
          topic: z.string(),
          description: z.string(),
          pinned: z.boolean(),
          dismissed: z.boolean(),
        }),
      )
      .optional(),
  }).optional(),
  smartAnswers: aiPart({
    items: z
      .array(
        z.object({
          questionId: z.string(),
          question: z.string(),
          answer: z.string(),
          userId: z.string().optional(),
          title: z.string().optional(),
        }),
      )
      .optional(),
    setId: z.string().optional(),
  }).optional(),
  actionItem: aiPart({
    items: z.array(z.object({ id: z.string(), text: z.string(), checked: z.boolean() })).optional(),
  }).optional(),
  recording: aiPart({}).optional(),
  manualRecording: aiPart({}).optional(),
  automaticRecording: aiPart({}).optional(),
  voicemail: voicemailPart.optional(),
}));
export type InboxEventDocumentation = z.output<typeof InboxEventDocumentationSchema>;

/** `Accounts/{accountId}/channels/{channelId}/inbox-events/{sessionId}`: one call of a channel. */
export const InboxEventDocumentSchema = lazyObject(() => ({
  call: z.object({
    sessionId: z.string(),
    onPhoneNumber: z.string(),
    remotePhoneNumber: z.string(),
    startedAt: timestampField,
    establishedAt: timestampField.nullish(),
    terminatedAt: timestampField.nullable(),
    terminatedReason: z.enum(KelmTerminationReason).nullable(),
    direction: z.enum(Direction),
    state: z.enum(CallState),
    transferredTo: InboxEventReferenceSchema.optional(),
    transferredFrom: InboxEventReferenceSchema.optional(),
    transferTarget: TransferTargetSchema.nullish(),
    forwardingInfo: z.object({ type: z.enum(ForwardingType), target: z.string() }).nullish(),
  }),
  documentation: InboxEventDocumentationSchema.optional(),
  unresolved: z.boolean(),
  owner: z.string().nullable(),
  legacyPbxChannelId: z.string().optional(),
}));
/**
 * The type after parsing, so startedAt is a Timestamp here even if the input held a plain copy
 * with _seconds.
 */
export type InboxEventDocument = z.output<typeof InboxEventDocumentSchema>;

/** An event as the app hands it on: with its document id, and with "+" before its numbers. */
export type InboxEvent = InboxEventDocument & { id: string };

/** For readers: documentation that this version can't read is dropped, and the call is kept. */
export const TolerantInboxEventSchema = lazyObject(() => ({
  ...InboxEventDocumentSchema.shape,
  documentation: InboxEventDocumentationSchema.optional().catch(({ issues }) => {
    // Logs only where the parse failed, not the content: the path ['summary', 'status'] is printed
    // as "summary.status".
    console.warn(
      'Error parsing inboxevent.documentation',
      issues.map(({ path }) => path?.join('.')),
    );
    // The event then parses successfully and looks the same as one that has no documentation.
    return undefined;
  }),
}));

/**
 * Doesn't throw on bad data: the caller has to check success. An unknown call state or a missing
 * startedAt still fails the event. The result has neither the id nor the "+" that InboxEvent adds.
 */
export const safeParseInboxEvent = (data: unknown) => TolerantInboxEventSchema.safeParse(data);

/** `users/{uid}/calls/{callId}`: a call on the classic PBX, as far as the app writes it. */
export type CallDocument = {
  state: CallState;
  /**
   * Each entry pairs a state with the time that belongs to it.
   */
  history: { state: CallState; timestamp: Timestamp }[];
  /**
   * Null, not missing, while no end is recorded.
   */
  terminatedAt: Timestamp | null;
  /**
   * kelmReason is the part that CallProgressSchema reads back; it ignores code and reason.
   */
  terminationInfo?: { code: number; reason: TerminationReason; kelmReason: KelmTerminationReason };
  skipTranscriptionAndSummary?: boolean;
};

/** What the document of a call on the classic PBX tells of its course. */
export const CallProgressSchema = lazyObject(() => ({
  state: z.enum(CallState).optional().catch(undefined),
  terminatedAt: timestampField.nullish(),
  terminationInfo: z
    .object({ kelmReason: z.enum(KelmTerminationReason) })
    .optional()
    .catch(undefined),
}));
/**
 * An unknown state or reason comes out as undefined, so undefined can mean "missing" or "not
 * understood". terminatedAt has no such fallback, and a malformed time fails the whole parse.
 */
export type CallProgress = z.output<typeof CallProgressSchema>;
