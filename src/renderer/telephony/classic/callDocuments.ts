import type { UpdateData } from 'firebase/firestore';
import { loadDatabase } from '@/renderer/core/cloud';
import { callLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import {
  type CallDocument,
  type CallProgress,
  CallProgressSchema,
  type InboxEventIdentifier,
  TerminationReason,
  Timestamp,
} from '@/renderer/data';
import { getChannel, getInboxEvent, getUser, isPersonalChannel, subscribeToDocument } from '@/renderer/store';

const FIX_HANGING_CALL_DELAY_MS = 60_000;
const PUSH_LIMIT_MS = 5000;

/**
 * Tells how far a call has come. What `onProgress` returns runs so late that the push must have told it already: what
 * is pushed while the push channel is cut is lost. Returns the stop function.
 */
export function followCall(
  userId: string,
  callId: string,
  onProgress: (progress: CallProgress) => () => void,
): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = subscribeToDocument({
    path: documentPaths.call(userId, callId),
    schema: CallProgressSchema,
    describeInvalid: (id) => `Call ${id} has invalid format.`,
    errorText: 'Could not follow the document of the call',
    onMissing: () => {},
    onUpdate: (progress) => {
      clearTimeout(timer);
      timer = setTimeout(onProgress(progress), PUSH_LIMIT_MS);
    },
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/** The service may miss the end of a call. Nothing of the call itself is kept until then. */
export function fixHangingCallLater(identifier: InboxEventIdentifier, userId: string, callId: string): void {
  setTimeout(() => {
    fixHangingCall(identifier, userId, callId).catch((error: unknown) =>
      callLogger.warn('Could not fix hanging calls', error),
    );
  }, FIX_HANGING_CALL_DELAY_MS);
}

/** Closes the documents of a call whose end the service never wrote. */
async function fixHangingCall(
  identifier: InboxEventIdentifier,
  userId: string,
  callId: string,
): Promise<void> {
  const event = await getInboxEvent(identifier);
  if (!event || event.call.terminatedAt) return;
  const channel = await getChannel(identifier.accountId, identifier.channelId);
  if (!channel) return;
  const hasBegun = isPersonalChannel(channel) ? event.call.startedAt : event.call.establishedAt;
  if (!hasBegun) return;
  callLogger
    .withContext({ inboxId: identifier.docId, callId })
    .warn('Fixing hanging call', { identifier, userId, callId });
  const { arrayUnion, doc, getDatabase, updateDoc } = await loadDatabase();
  const now = Timestamp.now();
  await updateDoc(doc(getDatabase(), documentPaths.inboxEvent(identifier)), {
    'call.terminatedAt': now,
    'call.terminatedReason': 'HANGUP',
    'call.state': 'FINISHED',
  });
  await updateDoc(doc(getDatabase(), documentPaths.call(userId, callId)), {
    terminatedAt: now,
    terminationInfo: { code: 408, reason: TerminationReason.HANGUP, kelmReason: 'HANGUP' },
    state: 'FINISHED',
    history: arrayUnion({ state: 'FINISHED', timestamp: now }),
  } satisfies UpdateData<CallDocument>);
}

/** Keeps the AI away from a call, or lets it work on it again. */
export async function updateSkipTranscriptionAndSummary(
  userId: string,
  callId: string,
  identifier: InboxEventIdentifier,
  isSkipped: boolean,
): Promise<void> {
  const { deleteField, doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.call(userId, callId)), {
    skipTranscriptionAndSummary: isSkipped,
  });
  const user = await getUser(userId);
  if (!user) return;
  const describe = (hasFeature: boolean | undefined) =>
    hasFeature && isSkipped ? { status: 'disabled' } : deleteField();
  await updateDoc(doc(getDatabase(), documentPaths.inboxEvent(identifier)), {
    'documentation.transcription': describe(user.hasCallTranscription),
    'documentation.summary': describe(user.hasCallSummary),
  });
}
