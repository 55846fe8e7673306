/*
 * Renders the summary card of an inbox event: topics on top, the summary body below, and a menu to
 * reformat, push, copy or delete the text. The card resolves one active text from the store, the
 * call log and the AI result, and the menu works on exactly that text. Changes go back through
 * onAiSummarySave into the call logging state, from which the card reads the edit on the next
 * render. Pushing and deleting also sync the call log draft.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { escapeHtml, isHtmlEmpty } from '@/renderer/core/html';
import type { CallLogDocument, InboxEvent, InboxEventDocumentation } from '@/renderer/data';
import { CallSummarySection } from '@/renderer/integrations/callLogging/CallSummarySection';
import { useCrmPushStatus } from '@/renderer/integrations/callLogging/documents/useCrmPushStatus';
import { useCallLoggingActions } from '@/renderer/integrations/callLogging/useCallLoggingActions';
import { type CallLogIdentifier, hasSummaryChanges, useAppSelector } from '@/renderer/store';
import { MenuItem, SlideOverSection, useConfirmDialog, useLocalStorageState } from '@/renderer/ui';
import { SectionMenu } from '../detail/SectionMenu';
import type { EventAccess } from '../detail/useEventAccess';
import { useCallLogDraftSync } from '../useCallLogDraftSync';
import { useInboxActions } from '../useInboxActions';
import { summaryHtmlToText, summaryToHtml } from './aiTexts';
import { copyResult, deleteResult } from './resultActions';
import styles from './SummarySection.module.css';

const MAX_TOPICS = 5;

type SummaryFormatStyle = 'bullet-points' | 'text';

type SummarySectionProps = {
  summary: NonNullable<InboxEventDocumentation['summary']>;
  inboxEvent: InboxEvent;
  access: EventAccess;
  callLogIdentifier: CallLogIdentifier;
  callLog?: CallLogDocument;
};

/** Shows the user's unsaved edit, else the call log's summary, else the AI's in the chosen format. */
export function SummarySection({
  summary,
  inboxEvent,
  access,
  callLogIdentifier,
  callLog,
}: SummarySectionProps) {
  const { onAiSummarySave } = useCallLoggingActions();
  // The session ID is part of the key, so the format is remembered per call and starts as bullet
  // points.
  const [style, setStyle] = useLocalStorageState<SummaryFormatStyle>(
    `summaryFormatStyle_${callLogIdentifier.sessionId}`,
    'bullet-points',
  );
  // Both branches return HTML, hence the escaping of the plain text. Without key points
  // summaryToHtml falls back to the same text in a paragraph, so the two styles then differ only
  // in that wrapper.
  const format = (as: SummaryFormatStyle) =>
    as === 'text' ? escapeHtml(summary.text ?? '') : summaryToHtml(summary);
  // Markup without content counts as no stored summary, so that the AI text can show through.
  const stored = callLog && !isHtmlEmpty(callLog.summary.content) ? callLog.summary.content : undefined;
  const unedited = stored ?? format(style);
  const edited = useAppSelector((state) => (hasSummaryChanges(state) ? state.callLogging.summary : null));
  // Only null falls through here. An edit that is an empty string is kept, so a cleared summary is
  // not replaced by the stored one.
  const activeSummary = edited ?? unedited;
  // Editing asks for ownership of the call, while pushing only needs CRM logging and an editable
  // event.
  const canEdit = access.isUserCallOwner && access.isEditable;
  const canPushToCRM = access.logsToCrm && access.isEditable;

  // An edit that was pushed from the menu comes back as the stored summary, and is no change any more.
  useEffect(() => {
    // Without an edit and without a stored summary this compares null with undefined, which are
    // not strictly equal, so nothing is saved.
    if (edited === stored) onAiSummarySave(stored, false);
  }, [edited, stored, onAiSummarySave]);

  // Starts again from the AI summary, so an edit or a stored text is replaced and not converted.
  // This is why the menu asks for confirmation first.
  function switchFormat() {
    const next = style === 'text' ? 'bullet-points' : 'text';
    const formatted = format(next);
    // The flag is true only if the new text is not empty and differs from a stored one. With
    // '<p>a</p>' stored and '<ul>…</ul>' as the result it is true; with nothing stored it is
    // false, because the new style alone already yields this text as the unedited one.
    onAiSummarySave(formatted, !!formatted && stored !== undefined && stored !== formatted);
    setStyle(next);
  }

  const menu = (
    <SummaryMenu
      inboxEvent={inboxEvent}
      callLogIdentifier={callLogIdentifier}
      activeSummary={activeSummary}
      canPushToCRM={canPushToCRM}
      style={style}
      switchFormat={access.isUserCallOwner ? switchFormat : undefined}
    />
  );
  // Duplicates go before the cut, so they don't use up places: ['a', 'a', 'b'] shows a and b. The
  // list also uses the topic as its React key, which has to be unique.
  const topics = [...new Set(summary.topics)].slice(0, MAX_TOPICS);
  // Whoever can edit passes on the text without the unsaved edit; for everybody else the body gets
  // the same active text as the menu.
  return (
    <SlideOverSection headline={t(k.callDetailSummary_title)} action={menu}>
      {topics.length > 0 && (
        <ul className={styles.topics}>
          {topics.map((topic) => (
            <li key={topic}>{topic}</li>
          ))}
        </ul>
      )}
      <CallSummarySection
        summary={canEdit ? unedited : activeSummary}
        callLogIdentifier={callLogIdentifier}
        canPushToCRM={canPushToCRM}
        isOwner={access.isUserCallOwner}
        isEditable={access.isEditable}
      />
    </SlideOverSection>
  );
}

type SummaryMenuProps = Pick<SummarySectionProps, 'inboxEvent' | 'callLogIdentifier'> & {
  activeSummary: string;
  canPushToCRM: boolean;
  style: SummaryFormatStyle;
  /**
   * Left out for users who don't own the call, which hides the menu entry.
   */
  switchFormat?: () => void;
};

function SummaryMenu({
  inboxEvent,
  callLogIdentifier,
  activeSummary,
  canPushToCRM,
  style,
  switchFormat,
}: SummaryMenuProps) {
  const { accountId, channelId, sessionId } = callLogIdentifier;
  const askToConfirm = useConfirmDialog();
  const { onAiSummarySave } = useCallLoggingActions();
  const { attempt } = useInboxActions();
  const { syncCallLogDraft, areEntitiesLoading } = useCallLogDraftSync(callLogIdentifier, inboxEvent);
  const isSaving = useAppSelector((state) => state.callLogging.isPushing);
  const { isLogDue, isPushed, isSuccessful, hasNoSelectedEntities } = useCrmPushStatus(callLogIdentifier);
  const isEmpty = isHtmlEmpty(activeSummary);
  // Either reason disables the push entry, but only missing entities are explained in its tooltip.
  const hasNowhereToGo = isPushed || hasNoSelectedEntities;

  function askToSwitchFormat() {
    const text = t(k.inboxEventDetail_summarySection_confirm_formatSummary_text);
    const actionLabel = t(k.inboxEventDetail_summarySection_confirm_formatSummary_actionLabel);
    askToConfirm({ text, actionLabel, onAction: () => switchFormat?.() });
  }

  // Sends the active text, so an unsaved edit is included. Tracking doesn't wait for the sync and
  // therefore counts clicks, not successful pushes.
  function push() {
    void attempt('Could not push summary to CRM', () =>
      syncCallLogDraft({ summary: activeSummary, shouldIncludeSummary: true }, { readyToSend: true }),
    );
    amplitudeTrack({
      name: 'Push To CRM Button Clicked',
      properties: { call_id: sessionId, in_call: false, push_type: 'button' },
    });
  }

  // The steps run one after the other: the AI result is marked as deleted, the local text is
  // emptied, then the call log draft is overwritten.
  async function deleteSummary() {
    await attempt('Could not delete call summary', () =>
      deleteResult('summary', { accountId, channelId, docId: sessionId }),
    );
    // The empty text is in place before the draft sync starts, so the card doesn't have to wait
    // for that request.
    onAiSummarySave('', false);
    // The platform takes an empty text for "unchanged".
    await attempt('Could not edit call log draft to remove summary', () =>
      syncCallLogDraft({ summary: ' ' }, { readyToSend: true }),
    );
  }

  function askToDelete() {
    const text = t(k.callDetail_confirmDialog_deleteSummary_text);
    askToConfirm({ text, critical: true, onAction: deleteSummary });
  }

  // The push entry disappears after a successful push and is merely disabled in the other blocked
  // states. An empty summary blocks pushing and copying, but not deleting.
  return (
    <SectionMenu dataTestId="inbox-event-detail-summary-section">
      {switchFormat && (
        <MenuItem disabled={isSaving} onClick={askToSwitchFormat}>
          {style === 'text' ? <Icons.ListBulleted size={16} /> : <Icons.AlignTextLeft size={16} />}
          {t(
            style === 'text'
              ? k.inboxEventDetail_summarySection_menu_createBulletPoints_label
              : k.inboxEventDetail_summarySection_menu_createText_label,
          )}
        </MenuItem>
      )}
      {canPushToCRM && !isSuccessful && (
        <MenuItem
          disabled={isEmpty || hasNowhereToGo || isLogDue || areEntitiesLoading}
          title={hasNoSelectedEntities ? t(k.callDetailSummary_button_pushToCRM_tooltip_disabled) : undefined}
          onClick={push}
        >
          <Icons.Add size={16} />
          {t(k.contactDialogItem_button_pushToCrm_text)}
        </MenuItem>
      )}
      <MenuItem
        animate
        disabled={isEmpty}
        onClick={async () => copyResult('summary', await summaryHtmlToText(activeSummary))}
      >
        <Icons.Copy size={16} />
        {t(k.global_button_copy_label)}
      </MenuItem>
      <MenuItem critical onClick={askToDelete}>
        <Icons.Delete size={16} />
        {t(k.callDetail_button_deleteSummary_label)}
      </MenuItem>
    </SectionMenu>
  );
}
