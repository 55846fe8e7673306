import { z } from 'zod';
import { AccountIdSchema, lazyObject, WebuserIdSchema } from './fields';

const channelFields = lazyObject(() => ({
  name: z.string().nullable(),
  icon: z.string().optional(),
  unresolvedCalls: z.number().default(0),
  phoneNumbers: z.array(z.string()).default([]),
  members: z.array(WebuserIdSchema),
  directDial: z.string().optional(),
  senderNumbers: z.record(z.string(), z.string()).optional(),
}));

const lowerCaseType = <T extends 'private' | 'acd'>(type: T) =>
  z
    .string()
    .transform((text) => text.toLowerCase())
    .pipe(z.literal(type));

/** An `acd` channel always has a follow-up time; one without it fits no kind and is invalid. */
const acdChannel = <T extends z.ZodType>(channelType: T) =>
  lazyObject(() => ({
    ...channelFields.shape,
    type: lowerCaseType('acd'),
    followUpTime: z.number(),
    channelType,
  }));

/** `Accounts/{accountId}/channels/{channelId}` */
export const ChannelDocumentSchema = z.union([
  acdChannel(z.literal('shared').default('shared')),
  lazyObject(() => ({
    ...channelFields.shape,
    type: lowerCaseType('private'),
    // Means nothing for a call list, but some carry it.
    followUpTime: z.number().optional().catch(undefined),
    channelType: z.enum(['shared', 'personal', 'contact_center']).optional(),
  })),
  acdChannel(z.literal('personal')),
  acdChannel(z.literal('contact_center')),
]);
export type ChannelDocument = z.output<typeof ChannelDocumentSchema>;

/** `…/channels/{channelId}/member-infos/{webuserId}`: whether and where a channel's calls reach a member. */
export const MemberInfoDocumentSchema = lazyObject(() => ({
  /** The member's presence as the classic PBX reports it. */
  status: z.string(),
  accountId: AccountIdSchema,
  webuserId: WebuserIdSchema,
  dialedIn: z.boolean(),
  endpointIds: z.array(z.string()).optional(),
}));
export type MemberInfoDocument = z.output<typeof MemberInfoDocumentSchema>;

const channelEvent = lazyObject(() => ({
  accountId: z.string(),
  channelId: z.string(),
  updatedAt: z.number(),
}));

/** Pushed whenever a call changes a contact center's figures of the day. */
export const CallEventsAnalyticsTodaySchema = lazyObject(() => ({
  ...channelEvent.shape,
  availabilityRatePercent: z.number(),
  avgWaitingTimeOfAcceptedCallsMs: z.number(),
  belowThresholdRatePercent: z.number(),
  avgHandlingTimeMs: z.number(),
  avgWaitingTimeOfAllCallsMs: z.number(),
  waitTimeMaxMs: z.number(),
}));
export type CallEventsAnalyticsToday = z.output<typeof CallEventsAnalyticsTodaySchema>;

export const WaitingCallsSchema = lazyObject(() => ({ ...channelEvent.shape, waitingCalls: z.number() }));
export type WaitingCalls = z.output<typeof WaitingCallsSchema>;
