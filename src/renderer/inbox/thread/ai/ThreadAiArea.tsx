/*
 * Shows the AI results of one call: a progress line, or the summary, followed by the to-dos. The
 * top component reads the event's documentation and settles which blocks apply, and each block
 * then draws itself in the same frame with an optional badge. Progress and summary exclude each
 * other, while to-dos appear whenever there are items, even after a failed analysis. Copying from
 * a block goes to the clipboard and is reported through one shared tracking helper.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { type AnalyticsEvents, amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isHtmlEmpty } from '@/renderer/core/html';
import type { InboxEvent, InboxEventDocumentation } from '@/renderer/data';
import {
  type CallLogIdentifier,
  hasCallAnalysisError,
  hasPartItems,
  hasSummaryContent,
  isPartProcessing,
} from '@/renderer/store';
import { AiBadge, CopyButton, CopyContextMenu, copyToClipboard } from '@/renderer/ui';
import { summaryHtmlToText, summaryToHtml, todosToText } from '../../aiResults/aiTexts';
import { Pressable } from '../Pressable';
import { AiShineLabel, ThreadNoteViewer, ThreadSection } from '../ThreadSection';
import { PushSummaryButton } from './PushSummaryButton';
import styles from './ThreadAiArea.module.css';
import { TodoCheckbox } from './TodoCheckbox';

type ThreadAiAreaProps = {
  event: InboxEvent;
  callLogIdentifier: CallLogIdentifier;
  contact?: ContactRecord;
  /** The summary as the user edited or pushed it. */
  storedSummary?: string;
  isLogged: boolean;
  onOpen: () => void;
};

/** What AI made of a call, or that it is still at work. One badge marks it all. */
export function ThreadAiArea(props: ThreadAiAreaProps) {
  const { summary, transcription, actionItem } = props.event.documentation ?? {};
  // The order matters here: a failure leaves progress undefined, and a summary counts only without
  // failure and without progress. An old summary is therefore hidden while a part is being
  // processed again.
  const hasFailed = hasCallAnalysisError(transcription, summary);
  const progress = hasFailed ? undefined : describeProgress({ summary, transcription });
  const hasSummary = !hasFailed && !progress && hasSummaryContent(summary);
  return (
    <>
      {progress && (
        <AiResultBlock hasBadge>
          <AiShineLabel label={progress} />
        </AiResultBlock>
      )}
      {hasSummary && <ThreadAiSummary {...props} />}
      {hasPartItems(actionItem) && (
        <ThreadTodos
          actionItem={actionItem}
          callLogIdentifier={props.callLogIdentifier}
          hasBadge={!progress && !hasSummary}
        />
      )}
    </>
  );
}

/**
 * Transcription comes first, so with both parts in process the label speaks of the transcription.
 * A summary in process counts only once a transcription exists; without one there is no progress
 * line.
 */
function describeProgress({ summary, transcription }: InboxEventDocumentation): string | undefined {
  if (isPartProcessing(transcription)) return t(k.global_inboxEvent_transcriptionProcessing_label);
  return transcription && isPartProcessing(summary)
    ? t(k.global_inboxEvent_summaryProcessing_label)
    : undefined;
}

function ThreadAiSummary({
  event,
  callLogIdentifier,
  contact,
  storedSummary,
  isLogged,
  onOpen,
}: ThreadAiAreaProps) {
  // A stored summary wins over the generated one, unless its markup holds nothing. An emptied
  // stored summary such as an undefined or blank one falls back to the text from the event.
  const html =
    storedSummary && !isHtmlEmpty(storedSummary)
      ? storedSummary
      : summaryToHtml(event.documentation?.summary);
  // Even a summary with content may turn into empty markup, and then neither the box nor its
  // buttons are drawn.
  if (isHtmlEmpty(html)) return null;

  // The context menu copies the markup itself, while the button below first turns it into text
  // with summaryHtmlToText and copies once that resolves. Both report the same content and scope,
  // so the trigger is what tells them apart in analytics.
  const copyPlain = () => {
    void copyToClipboard(html, true);
    trackCopy('summary', 'single', 'context_menu');
  };
  const copyWithAttribution = () => {
    void summaryHtmlToText(html).then((text) => copyToClipboard(text));
    trackCopy('summary', 'single', 'button');
  };
  return (
    <AiResultBlock hasBadge>
      <CopyContextMenu className={styles.menuArea} copyOnClick={copyPlain}>
        <Pressable className={styles.summary} onPress={onOpen}>
          <ThreadNoteViewer headline={t(k.callDetailSummary_title)} note={html} showFullNote />
        </Pressable>
      </CopyContextMenu>
      <div className={styles.actions}>
        {contact && (
          <PushSummaryButton
            event={event}
            callLogIdentifier={callLogIdentifier}
            contact={contact}
            summary={html}
            isLogged={isLogged}
          />
        )}
        <CopyButton onCopy={copyWithAttribution} />
      </div>
    </AiResultBlock>
  );
}

type ThreadTodosProps = {
  actionItem: InboxEventDocumentation['actionItem'];
  /**
   * The to-dos are addressed as items of an inbox event, whose docId is the session id of the call
   * log. Each checkbox gets this identifier to save its tick.
   */
  callLogIdentifier: CallLogIdentifier;
  /**
   * True when neither progress nor a summary is due above, so that the to-dos don't repeat the
   * badge.
   */
  hasBadge: boolean;
};

function ThreadTodos({
  actionItem,
  callLogIdentifier: { accountId, channelId, sessionId },
  hasBadge,
}: ThreadTodosProps) {
  const copy = () => {
    void copyToClipboard(todosToText(actionItem));
    trackCopy('todos', 'all', 'button');
  };
  return (
    <AiResultBlock hasBadge={hasBadge}>
      <ThreadSection headline={t(k.global_feature_todos_label)}>
        <div className={styles.todos}>
          {actionItem?.items?.map((item) => (
            <TodoCheckbox
              key={item.id}
              item={item}
              inboxEventIdentifier={{ accountId, channelId, docId: sessionId }}
            />
          ))}
        </div>
      </ThreadSection>
      <div className={styles.actions}>
        <CopyButton onCopy={copy} />
      </div>
    </AiResultBlock>
  );
}

/**
 * The common frame of the three blocks. The badge sits beside the content and not in it, so a
 * block without one keeps the same structure.
 */
const AiResultBlock = ({ hasBadge, children }: { hasBadge: boolean; children: ReactNode }) => (
  <div className={styles.block}>
    {hasBadge && <AiBadge />}
    <div className={styles.content}>{children}</div>
  </div>
);

type Copy = AnalyticsEvents['Content Manually Copied'];

/**
 * The location and destination are fixed here, and callers give what varies. The parameter types
 * are taken from the analytics event, so a value that it doesn't know fails to compile.
 */
const trackCopy = (
  type: Copy['copy_content_type'],
  scope: Copy['copy_scope'],
  trigger: Copy['copy_trigger'],
) =>
  amplitudeTrack({
    name: 'Content Manually Copied',
    properties: {
      copy_button_location: 'inbox_event',
      copy_content_type: type,
      copy_destination: 'clipboard',
      copy_scope: scope,
      copy_trigger: trigger,
    },
  });
