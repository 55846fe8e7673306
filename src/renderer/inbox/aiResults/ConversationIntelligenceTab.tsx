import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { AiQuotaBanner } from '@/renderer/ai/quota/AiQuotaBanner';
import { useAiQuota } from '@/renderer/ai/quota/useAiQuota';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { CallLogDocument, InboxEvent } from '@/renderer/data';
import {
  type CallLogIdentifier,
  hasCallAnalysis,
  hasPartItems,
  hasSummaryContent,
  isCallAnalysisProcessing,
  isPartProcessing,
  useCurrentUser,
} from '@/renderer/store';
import { buildDialogPath, InternalLink, Spinner, useNetworkStatus } from '@/renderer/ui';
import { DetailBody, DetailNotice } from '../detail/DetailBody';
import { Hint } from '../detail/Hint';
import type { EventAccess } from '../detail/useEventAccess';
import { getAiStatusText, isAiContentExpected } from './aiStatus';
import { CiButtons } from './CiButtons';
import styles from './ConversationIntelligenceTab.module.css';
import { TodosSection, TranscriptSection } from './ResultSections';
import { SummarySection } from './SummarySection';

/**
 * Everything but contact is passed on whole to the summary section; access and callLog are not
 * read here and are there for its sake.
 */
type ConversationIntelligenceTabProps = {
  inboxEvent: InboxEvent;
  contact: ContactRecord | null;
  access: EventAccess;
  callLogIdentifier: CallLogIdentifier;
  callLog?: CallLogDocument;
};

/** What the AI made of a call. */
export function ConversationIntelligenceTab({ contact, ...props }: ConversationIntelligenceTabProps) {
  const { inboxEvent, callLogIdentifier } = props;
  const user = useCurrentUser();
  const { transcription, summary, actionItem } = inboxEvent.documentation ?? {};
  const { accountId, channelId, sessionId } = callLogIdentifier;
  // The event document is addressed by the call's sessionId, so the same value is renamed to docId
  // for the inbox side.
  const identifier = { accountId, channelId, docId: sessionId };

  // The transcript is named first: if both parts are processing, the label speaks of the
  // transcription, and of the summary only once the transcript is no longer processing.
  if (isCallAnalysisProcessing(transcription, summary)) {
    return (
      <DetailNotice>
        <Spinner size="large" />
        {t(
          isPartProcessing(transcription)
            ? k.global_inboxEvent_transcriptionProcessing_label
            : k.global_inboxEvent_summaryProcessing_label,
        )}
      </DetailNotice>
    );
  }
  // Both halves are needed: a call for which no AI content is expected gets the status info
  // instead of the hint that leads to the settings.
  const hasNoContent = isAiContentExpected(inboxEvent, user) && !hasCallAnalysis(inboxEvent);
  return (
    <DetailBody>
      {hasNoContent ? <NoAiContent /> : <AiStatusInfo inboxEvent={inboxEvent} />}
      <CiButtons inboxEvent={inboxEvent} inboxEventIdentifier={identifier} contactId={contact?.id} />
      {summary && hasSummaryContent(summary) && <SummarySection {...props} summary={summary} />}
      {hasPartItems(actionItem) && <TodosSection identifier={identifier} actionItem={actionItem} />}
      {hasPartItems(transcription) && (
        <TranscriptSection identifier={identifier} inboxEvent={inboxEvent} contact={contact} />
      )}
    </DetailBody>
  );
}

/**
 * The link is built from the current path, so the settings dialog opens over the page the user is
 * on, at its ai-features section.
 */
function NoAiContent() {
  const { pathname } = useLocation();
  return (
    <div className={styles.noContent}>
      <Hint>{t(k.inboxEventDetail_aiFeatures_noContent_description)}</Hint>
      <InternalLink
        to={`${buildDialogPath(pathname, 'settings')}/ai-features`}
        label={t(k.settingsShortcuts_open_settings)}
      />
    </div>
  );
}

/**
 * The quota banner and the status text are independent and can show together. Offline the text is
 * false and no hint is rendered, since missing parts would say nothing about the call itself.
 */
function AiStatusInfo({ inboxEvent }: { inboxEvent: InboxEvent }) {
  const quota = useAiQuota('desktop.inbox_event_detail');
  const { isNetworkOnline } = useNetworkStatus();
  // Offline, only the transcript of a call that was opened before is here.
  const text = isNetworkOnline && getAiStatusText(inboxEvent.documentation ?? {});
  return (
    <>
      {quota && <AiQuotaBanner {...quota} />}
      {text && <Hint>{text}</Hint>}
    </>
  );
}
