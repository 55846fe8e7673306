/*
 * Describes what is stored about a call for the CRM: its log, the records it is logged to, and a
 * follow-up task. The schemas fill in defaults for absent fields, so readers get texts instead of
 * undefined for notes, summaries and task contents. Two helpers tell whether a record already has
 * a log entry and translate the reason a call ended.
 */
import { z } from 'zod';
import {
  type CRMCallState,
  IntegrationEntityState,
  IntegrationEntityType,
  type KelmTerminationReason,
} from './enums';
import { lazyObject, timestampField, WebuserIdSchema } from './fields';
import { Timestamp } from './Timestamp';

const selectedOptionField = z.object({ id: z.string(), displayValue: z.string() });

/** `…/channels/{channelId}/call-logs/{sessionId}`; a missing document reads as the defaults. */
export const CallLogDocumentSchema = lazyObject(() => ({
  note: z
    .object({
      content: z.string().default(''),
      createdAt: timestampField.optional(),
      updatedAt: timestampField.optional(),
    })
    .default({ content: '' }),
  summary: z
    .object({
      content: z.string().default(''),
      included: z.boolean().default(false),
      lastSyncedHash: z.string().nullish(),
    })
    .default({ content: '', included: false }),
  selectedOutcome: selectedOptionField.nullish(),
  owner: WebuserIdSchema.optional(),
  isDefaultEntitySelectionApplied: z.boolean().optional(),
}));
export type CallLogDocument = z.output<typeof CallLogDocumentSchema>;

/** `…/call-logs/{sessionId}/entities/{id}`: a CRM record that the call is logged to. */
export const EntityDocumentSchema = lazyObject(() => ({
  owner: WebuserIdSchema,
  id: z.string(),
  type: z.enum(IntegrationEntityType),
  source: z.string(),
  logId: z.string().optional(),
  state: z.enum(IntegrationEntityState).optional(),
}));
/**
 * `logId` is optional: a record can be chosen before an entry exists for it.
 */
export type EntityDocument = z.output<typeof EntityDocumentSchema>;

/** Whether the CRM holds an entry for the call at this record. */
export const isLoggedIntegrationEntity = <Entity extends { logId?: string }>(
  entity: Entity,
): entity is Entity & { logId: string } => !!entity.logId;

/** What a CRM calls the end of a call; a running call counts as connected. */
export function toCrmCallState(reason: KelmTerminationReason | null): CRMCallState {
  if (reason === 'NOT_FOUND') return 'NOT_FOUND';
  // Both busy reasons fall together, since the CRM's states don't distinguish them here.
  if (reason === 'BUSY_HERE' || reason === 'BUSY_EVERYWHERE') return 'BUSY';
  // Every reason not named above ends up as connected, as does null, so a newly added reason would
  // too.
  return reason === 'CANCELLED' ? 'MISSED' : 'CONNECTED';
}

/**
 * Passed as a function, so the time is worked out at each parse; a constant would stay at the day
 * the app was started.
 */
const tomorrowAtEight = () => {
  const due = new Date();
  // A day past the month's end rolls over: 31 January becomes 1 February. Counting calendar days
  // in local time keeps the task at eight even when the clocks change overnight.
  due.setDate(due.getDate() + 1);
  due.setHours(8, 0, 0, 0);
  return Timestamp.fromDate(due);
};

/** `…/channels/{channelId}/tasks/{sessionId}` */
export const TaskDocumentSchema = lazyObject(() => ({
  due: timestampField.default(tomorrowAtEight),
  content: z.string().default(''),
  title: z.string().default(''),
  type: selectedOptionField.optional(),
  owner: WebuserIdSchema,
  id: z.string().optional(),
  source: z.string().optional(),
}));
export type TaskDocument = z.output<typeof TaskDocumentSchema>;
