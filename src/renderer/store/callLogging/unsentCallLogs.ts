import { z } from 'zod';
import type { CallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import type { IntegrationEntity } from '@/renderer/core/crm/entities';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { callLogLogger } from '@/renderer/core/logging';
import { IntegrationEntityType } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { readCallInfo, readStoredNote } from '../documents/callLogs';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { draftOf } from './DraftWriter';
import { isEditedInAnyWindow } from './editingWindow';
import { mergeNotes } from './mergeNotes';
import { isTaskStoredAsCreated } from './readStoredCallLog';

/** A task that was requested when the page ended exists by then, however slow the CRM is. */
const LAST_TASK_REQUEST_MS = 120_000;
/** The next log waits no longer for its turn. */
const TASK_LIMIT_MS = 20_000;
/** A call whose end was never recorded is over by then. */
const LONGEST_CALL_MS = 4 * 3_600_000;

const EntitiesSchema = z
  .object({ id: z.string(), type: z.enum(IntegrationEntityType), source: z.string() })
  .array();

const UnsentCallLogSchema = z.object({
  sessionId: z.string(),
  channelId: z.string(),
  leftAt: z.number(),
  /** What the call's own page knew of its note; anything else has been written by others. */
  knownText: z.string().optional(),
  changes: z.object({
    note: z.string().optional(),
    callOutcome: z.string().optional(),
    integrationEntities: EntitiesSchema.optional(),
  }),
  /** Only for a log that was due to be pushed. */
  push: z
    .object({
      shouldIncludeSummary: z.boolean(),
      callInfo: z.custom<CallLogCallInfo>().optional(),
      isAskedFor: z.boolean().optional(),
    })
    .optional(),
  task: z
    .object({
      source: z.string(),
      input: z.object({
        title: z.string(),
        content: z.string(),
        dueAt: z.number(),
        type: z.string(),
        callReference: z.object({ sessionId: z.string(), channelId: z.string() }),
        integrationEntities: EntitiesSchema,
      }),
      requestedAt: z.number().optional(),
    })
    .optional(),
});

/** What the platform didn't have yet when a page ended. It waits in the local storage for the user's next page. */
export type UnsentCallLog = z.output<typeof UnsentCallLogSchema>;
type Author = Pick<CallLogIdentifier, 'accountId' | 'owner'>;

const keyOf = ({ accountId, owner }: Author) => `unsentCallLogs:${accountId}-${owner}` as const;

export function listUnsentCallLogs(author: Author): UnsentCallLog[] {
  try {
    return UnsentCallLogSchema.array().parse(JSON.parse(localStore.getItem(keyOf(author)) ?? '[]'));
  } catch {
    return [];
  }
}

export const findUnsentCallLog = (identifier: CallLogIdentifier) =>
  listUnsentCallLogs(identifier).find(({ sessionId }) => sessionId === identifier.sessionId);

/** Replaces what is kept for this call; returns what was kept before. */
export function setUnsentCallLog(identifier: CallLogIdentifier, log: UnsentCallLog | null) {
  const logs = listUnsentCallLogs(identifier);
  const previous = logs.find(({ sessionId }) => sessionId === identifier.sessionId);
  const next = [...logs.filter((other) => other !== previous), ...(log ? [log] : [])];
  if (next.length > 0) localStore.setItem(keyOf(identifier), JSON.stringify(next));
  else localStore.removeItem(keyOf(identifier));
  return previous;
}

/** For a log that some window is still writing. Should that window crash before its push, the next look here pushes. */
export function leavePushToWriter(
  identifier: CallLogIdentifier,
  integrationEntities: IntegrationEntity[],
  shouldIncludeSummary: boolean,
): void {
  if (findUnsentCallLog(identifier)) return;
  const { sessionId, channelId } = identifier;
  setUnsentCallLog(identifier, {
    sessionId,
    channelId,
    leftAt: Date.now(),
    changes: { integrationEntities },
    push: { shouldIncludeSummary, isAskedFor: true },
  });
}

/** The draft has all that was kept for it, or something newer. A task goes on waiting. */
export function markDraftSent(identifier: CallLogIdentifier): void {
  const log = findUnsentCallLog(identifier);
  setUnsentCallLog(identifier, log?.task ? { ...log, changes: {}, push: undefined } : null);
}

/** Never rejects: a log that is refused, or whose call goes on without this page, stays for the next attempt. */
export async function sendUnsentCallLog(author: Author, log: UnsentCallLog): Promise<void> {
  const { sessionId, channelId, leftAt, knownText, changes, push } = log;
  const identifier = { ...author, sessionId, channelId };
  try {
    if (await isEditedInAnyWindow(sessionId)) return;
    const storedInfo = push && (await readCallInfo(identifier));
    if (storedInfo?.terminatedAt === null && Date.now() < leftAt + LONGEST_CALL_MS) return;
    if (push || Object.keys(changes).length > 0) {
      const { note, ...choices } = changes;
      const stored = await readStoredNote(identifier);
      const isRewritten = !!stored && knownText !== undefined && !!mergeNotes('', stored, knownText);
      await draftOf(identifier).send(
        // Whoever wrote later has chosen the records too.
        {
          ...(isRewritten ? {} : { ...choices, ...push }),
          callInfo: push?.callInfo ?? (push?.isAskedFor ? storedInfo : undefined),
          readyToSend: !!push,
        },
        note ? (stored = '') => mergeNotes(note, stored, knownText ?? '') : undefined,
      );
      markDraftSent(identifier);
    }
    await sendUnsentTask(identifier);
  } catch (error) {
    callLogLogger.withContext({ sessionId }).warn('Could not send the call log of an earlier page', error);
  }
}

/** Each request makes a task, so the next one waits until an unanswered one can no longer get through. */
async function sendUnsentTask(identifier: CallLogIdentifier): Promise<void> {
  const log = findUnsentCallLog(identifier);
  if (!log?.task) return;
  if (!(await isTaskStoredAsCreated(identifier))) {
    const { source, input, requestedAt = 0 } = log.task;
    if (Date.now() < requestedAt + LAST_TASK_REQUEST_MS) return;
    setUnsentCallLog(identifier, { ...log, task: { source, input, requestedAt: Date.now() } });
    await integrationPlatformService.createTask(source, input, {
      signal: AbortSignal.timeout(TASK_LIMIT_MS),
    });
  }
  setUnsentCallLog(identifier, null);
}
