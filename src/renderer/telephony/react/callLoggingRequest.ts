import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import { contactWritesSettled } from '@/renderer/core/crm/contactWrites';
import { appStore, type CallLogIdentifier, hasUnsavedCallLog, type SlideOverRequest } from '@/renderer/store';
import { isOverForUser } from '../vocabulary';
import type { CallView } from './MultiCallSnapshot';

export function toCallLogIdentifier(call: CallRecord, owner: string | null): CallLogIdentifier {
  const { accountId, channelId, docId } = call.inboxEventIdentifier;
  return { accountId, channelId, sessionId: docId, owner };
}

/** The call's data alone. A view that is kept longer than its call keeps the call's engine and audio with it. */
export const toCallRecord = ({
  actions,
  accept,
  terminate,
  reject,
  ...record
}: CallRecord & Partial<CallView>): CallRecord => record;

/** Asks for the call-logging slide-over. After the call it closes by itself and logs what it holds. */
export function callLoggingRequest(
  call: CallRecord,
  owner: string | null,
  isPostCall = isOverForUser(call.state),
): SlideOverRequest {
  return {
    type: 'callLogging',
    params: {
      config: { autoClose: isPostCall, logOnClose: isPostCall },
      call: toCallRecord(call),
      callLogIdentifier: toCallLogIdentifier(call, owner),
    },
  };
}

/** What the open call log of this call was asked for with. */
export function getOpenCallLogging({ inboxEventIdentifier }: CallView) {
  const open = appStore.getState().slideover.currentSlideover;
  if (open?.type !== 'callLogging') return undefined;
  return open.params.callLogIdentifier.sessionId === inboxEventIdentifier.docId ? open.params : undefined;
}

/** Somebody may be typing in it when a call begins or ends, so the call log doesn't take its place unasked. */
export const isContactFormOpen = () =>
  ['contactCreate', 'contactEdit'].includes(appStore.getState().slideover.currentSlideover?.type ?? '');

/** Resolves at once if there is none, and not before the CRM has the contact of one that was left while it was saved. */
export async function contactFormClosed(): Promise<void> {
  await new Promise<void>((resolve) => {
    const stop = appStore.subscribe(() => check());
    const check = () => {
      if (isContactFormOpen()) return;
      stop();
      resolve();
    };
    check();
  });
  await contactWritesSettled();
}

/** A call that was just taken must not begin under the question what shall become of this text. */
export const isUnsavedTextOpen = () =>
  isContactFormOpen() ||
  (appStore.getState().slideover.currentSlideover?.type === 'inboxEventDetail' &&
    hasUnsavedCallLog(appStore.getState()));
