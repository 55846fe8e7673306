/*
 * Gives a view of a call's smart answers its actions: regenerate, copy as text, append to the call
 * note, and delete one or all. Server requests and note changes run through `attempt` or
 * `confirmDeletion`, each with its own failure message. The note action depends on the loaded call
 * log and goes through the draft sync, so it can come and go between renders, and callers have to
 * check for it.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { smartAnswersApi } from '@/renderer/core/api';
import { callLogLogger } from '@/renderer/core/logging';
import type { InboxEvent, InboxEventIdentifier } from '@/renderer/data';
import { useCallLogDocument } from '@/renderer/integrations/callLogging/documents/useCallLogDocument';
import { deleteSmartAnswerItem, markDocumentationDeleted, useCurrentUser } from '@/renderer/store';
import { copyToClipboard, useConfirmDialog } from '@/renderer/ui';
import { formatSmartAnswersAsHtml, formatSmartAnswersAsText, type SmartAnswer } from '../aiResults/aiTexts';
import { useCallLogDraftSync } from '../useCallLogDraftSync';
import { useInboxActions } from '../useInboxActions';

type CopyType = 'all' | 'single';

const trackCopy = (copy_type: CopyType, copy_destination: 'clipboard' | 'note') =>
  amplitudeTrack({ name: 'Smart Answers Results Copied', properties: { copy_type, copy_destination } });

/** What can be done with a call's smart answers. `copyToNote` is there while the note can be added to. */
export function useSmartAnswers(identifier: InboxEventIdentifier, event: InboxEvent | null | undefined) {
  const { accountId, channelId, docId } = identifier;
  const askToConfirm = useConfirmDialog();
  const user = useCurrentUser();
  const { attempt, confirmDeletion } = useInboxActions();
  const appendToNote = useAppendToNote(identifier, event);
  const [isRegenerating, setIsRegenerating] = useState(false);

  // The result of `attempt` is not read: once it resolves, the busy flag drops and the event is
  // tracked.
  async function requestAnswers(setId: string) {
    setIsRegenerating(true);
    await attempt('Could not regenerate smart answers', () =>
      smartAnswersApi.regenrateSmartAnswers({
        accountId,
        channelId,
        eventId: docId,
        smartAnswersByUserId: user.id,
        setId,
      }),
    );
    setIsRegenerating(false);
    amplitudeTrack({ name: 'Smart Answers Results Regenerated', properties: { call_id: docId } });
  }

  return {
    isRegenerating,
    regenerate(setId: string) {
      // Only existing answers need a confirmation, as they would be lost. A missing event, missing
      // documentation and an empty list all lead straight to the request.
      if (!event?.documentation?.smartAnswers?.items?.length) return void requestAnswers(setId);
      const text = t(k.smartAnswersView_regenerate_delete_and_regenerate_text);
      const actionLabel = t(k.smartAnswersView_dropdownbutton_regenerate_label);
      askToConfirm({ text, actionLabel, onAction: () => requestAnswers(setId) });
    },
    copy(items: SmartAnswer[], type: CopyType) {
      // Nothing waits for the copy here, nor for the append in `copyToNote`, so the tracking
      // counts what was asked for and not how it ended.
      void copyToClipboard(formatSmartAnswersAsText({ items }));
      trackCopy(type, 'clipboard');
    },
    copyToNote:
      appendToNote &&
      ((items: SmartAnswer[], type: CopyType) => {
        void appendToNote(formatSmartAnswersAsHtml({ items, locale: user.getLocale() }));
        trackCopy(type, 'note');
      }),
    deleteAll: () =>
      confirmDeletion(t(k.smartAnswersView_deleteAll_text), 'Could not delete smart answers', async () => {
        // Awaited first, so that a rejected deletion leaves the callback before the event is
        // tracked.
        await markDocumentationDeleted(accountId, channelId, docId, 'smartAnswers');
        amplitudeTrack({ name: 'SmartAnswers Delete All' });
      }),
    deleteOne: ({ questionId }: SmartAnswer) =>
      attempt('Could not delete smart answer', () => deleteSmartAnswerItem(identifier, questionId)),
  };
}

/** The whole note is sent each time, so nothing can be appended before it is known. */
function useAppendToNote(
  { accountId, channelId, docId }: InboxEventIdentifier,
  event: InboxEvent | null | undefined,
) {
  // The event's document id doubles as the session id. While the event is still unknown, the owner
  // is null.
  const callLogIdentifier = { accountId, channelId, sessionId: docId, owner: event?.owner ?? null };
  const { callLog } = useCallLogDocument(callLogIdentifier);
  const { syncCallLogDraft, areEntitiesLoading } = useCallLogDraftSync(callLogIdentifier, event ?? undefined);
  const { attempt } = useInboxActions();
  // The hooks above must run on every render, so this return may not move in front of them. The
  // undefined given back here is what makes `copyToNote` undefined.
  if (!event || !callLog || areEntitiesLoading) return undefined;

  return async (html: string) => {
    if (!html) return;
    // The default is the note as this render knows it. If `changeNote` is called with other stored
    // content, the html is added to that instead, after an empty paragraph, so the existing text
    // stays in front.
    const changeNote = (stored = callLog.note.content) => `${stored}<p/>${html}`;
    callLogLogger.withContext({ sessionId: docId }).info('Appending smart answer to call note');
    await attempt('Could not append smart answer to call note', () =>
      syncCallLogDraft({}, { readyToSend: true, changeNote }),
    );
  };
}
