import { z } from 'zod';
import type { CallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isRefusal } from '@/renderer/core/crm/platformErrors';
import { callLogLogger } from '@/renderer/core/logging';
import { whenWritable } from '@/renderer/core/writeGate';
import { IntegrationEntityType, lazyObject } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { readCallInfo, readStoredNote } from '../documents/callLogs';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { callLogEvents } from './callLogEvents';
import { draftOf } from './DraftWriter';
import { isEditedInAnyWindow } from './editingWindow';
import { mergeNotes } from './mergeNotes';
import { findRecordsOfCaller, type GetCrmProfile } from './RecordSearch';
import { isTaskStoredAsCreated } from './readStoredCallLog';

/** A task that was requested when the page ended exists by then, however slow the CRM is. */
const LAST_TASK_REQUEST_MS = 120_000;
/** The next log waits no longer for its turn. */
const TASK_LIMIT_MS = 20_000;
/** A call whose end was never recorded is over by then. */
const LONGEST_CALL_MS = 4 * 3_600_000;
const LONGEST_PAUSE_MS = 5 * 60_000;
/** A platform that has refused a log so often will go on refusing it. */
const LAST_REFUSAL = 6;

const EntitiesSchema = lazyObject(() => ({
  id: z.string(),
  type: z.enum(IntegrationEntityType),
  source: z.string(),
})).array();

const UnsentCallLogSchema = lazyObject(() => ({
  sessionId: z.string(),
  channelId: z.string(),
  leftAt: z.number(),
  phoneNumber: z.string().default(''),
  contactName: z.string().optional(),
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
      isByHand: z.boolean().optional(),
      isAskedFor: z.boolean().optional(),
      /** It isn't known yet whether the caller is a contact, to whose records the log would go. */
      isCallerUnclear: z.boolean().optional(),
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
  failures: z.number().default(0),
  triedAt: z.number().default(0),
  refusals: z.number().default(0),
}));

/**
 * What the platform doesn't have yet of one call's log. It waits in the local storage, and is sent from there once the
 * window that wrote it has gone, or has no more to add.
 */
export type UnsentCallLog = z.input<typeof UnsentCallLogSchema>;
type StoredCallLog = z.output<typeof UnsentCallLogSchema>;
type Author = Pick<CallLogIdentifier, 'accountId' | 'owner'>;

/** One for each call, as two windows may write at the same moment. */
const keyOf = ({ accountId, owner }: Author, sessionId: string) =>
  `unsentCallLogs:${accountId}-${owner}/${sessionId}` as const;

export function findUnsentCallLog(identifier: Author & { sessionId: string }) {
  try {
    const text = localStore.getItem(keyOf(identifier, identifier.sessionId));
    return text === null ? undefined : UnsentCallLogSchema.parse(JSON.parse(text));
  } catch {
    return undefined;
  }
}

export function listUnsentCallLogs(author: Author) {
  const prefix = keyOf(author, '');
  splitList(author);
  return localStore
    .listKeys()
    .filter((key) => key.startsWith(prefix))
    .flatMap((key) => findUnsentCallLog({ ...author, sessionId: key.slice(prefix.length) }) ?? []);
}

/** Earlier builds kept all of a user's logs in one list. */
function splitList(author: Author): void {
  const key = `unsentCallLogs:${author.accountId}-${author.owner}` as const;
  const text = localStore.getItem(key);
  if (!text) return;
  localStore.removeItem(key);
  for (const log of JSON.parse(text)) localStore.setItem(keyOf(author, log.sessionId), JSON.stringify(log));
}

export function setUnsentCallLog(identifier: CallLogIdentifier, log: UnsentCallLog | null): void {
  const key = keyOf(identifier, identifier.sessionId);
  if (log) localStore.setItem(key, JSON.stringify(log));
  else localStore.removeItem(key);
}

/** Leaves out what a window is still writing. */
export const findLeftCallLog = async (identifier: CallLogIdentifier) =>
  (await isEditedInAnyWindow(identifier.sessionId)) ? undefined : findUnsentCallLog(identifier);

/**
 * Resolves to whether some window is writing the log: that one pushes it in the end, or another one does should it crash.
 */
export async function leavePushToWriter(identifier: CallLogIdentifier): Promise<boolean> {
  if (!(await isEditedInAnyWindow(identifier.sessionId))) return false;
  const log = findUnsentCallLog(identifier);
  // Without a contact that window has nothing to push.
  if (!log?.push || log.push.isCallerUnclear) return false;
  setUnsentCallLog(identifier, { ...log, push: { ...log.push, isByHand: true, isAskedFor: true } });
  return true;
}

/** The draft has all that was kept for it, or something newer. A task goes on waiting, and a push that `lacksRecords`. */
export function markDraftSent(identifier: CallLogIdentifier, lacksRecords = false): void {
  const log = findUnsentCallLog(identifier);
  const push = lacksRecords ? log?.push : undefined;
  setUnsentCallLog(identifier, log && (log.task || push) ? { ...log, changes: {}, push } : null);
}

/** After each failure it waits longer. One that is refused for good waits for its user, who can push it from the inbox. */
export const isDue = ({ failures, refusals, triedAt }: StoredCallLog): boolean =>
  refusals < LAST_REFUSAL && Date.now() >= triedAt + Math.min(1000 * 2 ** failures, LONGEST_PAUSE_MS);

/** Never rejects: a log that is refused, or whose call goes on without this page, stays for the next attempt. */
export async function sendUnsentCallLog(
  identifier: CallLogIdentifier,
  getCrmProfile: GetCrmProfile,
): Promise<void> {
  const { sessionId } = identifier;
  try {
    if (await isEditedInAnyWindow(sessionId)) return;
    const callInfo = await readCallInfo(identifier);
    // Only now, as a window that has just finished it may have cleared it away a moment ago.
    const log = findUnsentCallLog(identifier);
    const isRunning = callInfo?.terminatedAt === null;
    if (!log || (log.push && isRunning && Date.now() < log.leftAt + LONGEST_CALL_MS)) return;
    const { changes, push } = log.push?.isCallerUnclear
      ? await addRecords(identifier, log, getCrmProfile)
      : log;
    if (push || Object.keys(changes).length > 0)
      await sendDraft(identifier, { ...log, changes, push }, callInfo);
    markDraftSent(identifier);
    await sendUnsentTask(identifier);
  } catch (error) {
    callLogLogger.withContext({ sessionId }).warn('Could not send the call log of an earlier page', error);
    noteFailure(identifier, error);
  }
}

async function addRecords(
  identifier: CallLogIdentifier,
  { phoneNumber, changes, push }: StoredCallLog,
  getCrmProfile: GetCrmProfile,
): Promise<Pick<StoredCallLog, 'changes' | 'push'>> {
  // The user's settings, which choose the records, come with their document.
  await whenWritable();
  const { crm, selectedEntities } = (await findRecordsOfCaller(identifier, phoneNumber, getCrmProfile)) ?? {};
  const { integrationEntities, ...texts } = changes;
  if (!push || !crm?.userCanCallLog) return { changes: texts };
  return {
    changes: { ...texts, integrationEntities: selectedEntities },
    push: { ...push, shouldIncludeSummary: crm.shouldIncludeSummary },
  };
}

async function sendDraft(
  identifier: CallLogIdentifier,
  { knownText, changes, push }: UnsentCallLog,
  callInfo: CallLogCallInfo | undefined,
) {
  const { note, ...choices } = changes;
  const stored = await readStoredNote(identifier);
  const isRewritten =
    !!stored && knownText !== undefined && !!mergeNotes('', stored, knownText + (note ?? ''));
  const hasOthersRecords = isRewritten && !push?.isCallerUnclear;
  await draftOf(identifier).send(
    // Whoever wrote later has chosen the records too.
    {
      ...(hasOthersRecords ? {} : { ...choices, ...push }),
      callInfo: push?.callInfo ?? (push?.isAskedFor ? callInfo : undefined),
      readyToSend: !!push,
    },
    note ? (stored = '') => mergeNotes(note, stored, knownText ?? '') : undefined,
  );
}

/** An outage passes by itself, and some refusals do. Of a log that is refused for good the user hears: once. */
function noteFailure(identifier: CallLogIdentifier, error: unknown): void {
  const log = findUnsentCallLog(identifier);
  if (!log) return;
  const refusals = log.refusals + (isRefusal(error) ? 1 : 0);
  setUnsentCallLog(identifier, { ...log, failures: log.failures + 1, triedAt: Date.now(), refusals });
  if (refusals === log.refusals || refusals !== LAST_REFUSAL) return;
  const { accountId, channelId, sessionId: docId, owner = null } = identifier;
  const params = { inboxEventIdentifier: { accountId, channelId, docId }, owner };
  const { phoneNumber, contactName } = log;
  callLogEvents.emit(
    'onPushFailed',
    docId,
    { type: 'inboxEventDetail', params },
    { phoneNumber, contactName },
  );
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
