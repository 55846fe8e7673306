/*
 * Gives a menu the callbacks for resolving an inbox event, deleting its call headline and deleting
 * the event itself. Both deletions go through confirmDeletion with a message, an error text and
 * the work to do. Deleting an event runs as a thunk: first the stored event goes, by a route that
 * depends on its kind, then the local call log state.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { inboxEventsApi } from '@/renderer/core/api';
import { PlatformBridge } from '@/renderer/core/platform';
import type { InboxEvent } from '@/renderer/data';
import {
  type AppDispatch,
  callLogSessionManager,
  closeCallLog,
  hasUnsavedContact,
  hideSlideover,
  markDocumentationDeleted,
  type RootState,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { forgetEventAudio } from '../audio/audioCache';
import { deleteVoicemail, deleteZelEvent } from '../audio/audioDeletion';
import { useInboxActions } from '../useInboxActions';
import { useToggleDone } from '../useToggleDone';

/** For a call that has ended: a running one would write its event again. */
export function useInboxEventActions(event: InboxEvent, channelId: string) {
  const { masterSipId: accountId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const { confirmDeletion } = useInboxActions();
  const toggleDone = useToggleDone(channelId);

  async function deleteCallHeadline() {
    // Awaited first, so a failed deletion isn't tracked as one that happened.
    await markDocumentationDeleted(accountId, channelId, event.id, 'callHeadline');
    amplitudeTrack({
      name: 'AI Feature Result Deleted',
      properties: { call_id: event.id, ai_feature: 'call_headline' },
    });
  }
  const deleteSubject = () =>
    confirmDeletion(
      t(k.global_notification_callHeadlineWillBeDeleted_message),
      'Could not delete call headline',
      deleteCallHeadline,
    );
  const deleteEvent = () =>
    confirmDeletion(
      t(inboxEventDeleteConfirmKey(event), PlatformBridge.productName()),
      'Could not delete inbox event',
      () => dispatch(deleteInboxEvent(event, accountId, channelId)),
      t(k.global_button_deleteEvent_label),
    );

  return {
    toggleResolved: () => toggleDone([event]),
    deleteSubject: event.documentation?.callHeadline?.headline ? deleteSubject : undefined,
    deleteEvent,
  };
}

/**
 * Makes the same voicemail test as deleteInboxEvent, so the question matches what gets deleted.
 */
const inboxEventDeleteConfirmKey = ({ documentation }: InboxEvent) =>
  documentation?.voicemail
    ? k.global_notification_voicemailWillBeDeleted
    : k.global_notification_callWillBeDeleted_message;

const deleteInboxEvent =
  ({ call: { sessionId }, documentation }: InboxEvent, accountId: string, channelId: string) =>
  async (dispatch: AppDispatch, getState: () => RootState) => {
    // Tested before the feature flag, so a voicemail takes this route on accounts with hasZelPbx
    // too.
    if (documentation?.voicemail) {
      await deleteVoicemail(channelId, sessionId);
    } else if (getState().accountFeatureFlags.hasZelPbx) {
      await deleteZelEvent(channelId, sessionId);
    } else {
      await forgetEventAudio(sessionId);
      await inboxEventsApi.deleteEvent(accountId, channelId, sessionId);
    }
    // Reached only once the awaited deletion has succeeded; if it throws, the call log and the
    // slideover stay as they were.
    callLogSessionManager.forgetDeletedCall(sessionId);
    dispatch(closeCallLog(sessionId));
    // The log of a running call stays, and so does what is typed about a contact or another call.
    const { slideover, callLogging } = getState();
    // Both reads of the state come after closeCallLog, so they see what that left behind.
    const isTextOpen = callLogging.hasChanges || hasUnsavedContact(getState());
    if (slideover.currentSlideover?.type !== 'callLogging' && !isTextOpen) dispatch(hideSlideover());
  };
