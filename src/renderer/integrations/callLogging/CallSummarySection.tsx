/*
 * Shows a call's AI summary, editable for its owner, with a line on the state of its push to the
 * CRM. The `summary` prop is the text before any unpushed edit, and the edit itself lives in the
 * store. Each change is saved together with a flag that says whether it really differs from that
 * starting text. The status line draws on `useCrmPushStatus` and not on the editor.
 */
import { useRef } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type CallLogIdentifier, hasSummaryChanges, useAppSelector } from '@/renderer/store';
import { LoadingSuccessIcon, NoteEditor, NoteViewer, useNoteEditor } from '@/renderer/ui';
import styles from './CallSummarySection.module.css';
import { useCrmPushStatus } from './documents/useCrmPushStatus';
import { useCallLoggingActions } from './useCallLoggingActions';

type CallSummarySectionProps = {
  /** HTML, without the user's unpushed changes. */
  summary: string;
  callLogIdentifier: CallLogIdentifier;
  /**
   * Decides only about the status line; whether the text can be edited depends on the two flags
   * below.
   */
  canPushToCRM: boolean;
  isOwner: boolean;
  isEditable: boolean;
};

/** The AI summary of a call log, and how far it has got on its way into the CRM. */
export function CallSummarySection({
  summary,
  callLogIdentifier,
  canPushToCRM,
  isOwner,
  isEditable,
}: CallSummarySectionProps) {
  // Since the prop leaves out unpushed changes, clearing the text in the editor does not make the
  // section vanish.
  if (!summary) return null;
  return (
    <div className={styles.section}>
      {isOwner && isEditable ? (
        <SummaryEditor sessionId={callLogIdentifier.sessionId} summary={summary} />
      ) : (
        <NoteViewer note={{ content: summary }} onCopy={trackCopy} />
      )}
      {canPushToCRM && <CrmPushStatusIndicator callLogIdentifier={callLogIdentifier} />}
    </div>
  );
}

function SummaryEditor({ sessionId, summary }: { sessionId: string; summary: string }) {
  const { onAiSummarySave } = useCallLoggingActions();
  // Null means that there is no edit. An edit that leaves an empty string still counts, and `??`
  // below keeps it instead of bringing the AI's text back.
  const edited = useAppSelector((state) => (hasSummaryChanges(state) ? state.callLogging.summary : null));
  // Until the stored summary is known, an edit would begin with the AI's and end up in its place.
  const isEditable = useAppSelector(({ callLogging }) => !callLogging.noteLoading && !callLogging.isPushing);
  // The editor writes a text in its own markup, so an edit that was taken back is compared with that.
  const untouchedHtml = useRef<string>(undefined);
  const { editor, ref } = useNoteEditor({
    id: `ai-summary-editor-${sessionId}`,
    content: edited ?? summary,
    placeholder: t(k.global_note_placeholder),
    label: t(k.callDetailSummary_title),
    editable: isEditable,
    // The markup is kept only while no edit is stored. Otherwise the edited text would pass for
    // the untouched one, and further changes would be measured against it.
    onFocus: () => {
      if (edited === null) untouchedHtml.current = editor?.getHTML();
      amplitudeTrack({ name: 'AI Summary Edited', properties: { call_id: sessionId } });
    },
    // Say the prop is A and the editor writes the same text as B. Typing gives C, which equals
    // neither, so the flag is true. Taking that back gives B, which differs from A but equals the
    // markup kept on focus, so the flag is false.
    onUpdate: (html) => onAiSummarySave(html, html !== summary && html !== untouchedHtml.current),
  });
  return <NoteEditor editor={editor} ref={ref} />;
}

function CrmPushStatusIndicator({ callLogIdentifier }: { callLogIdentifier: CallLogIdentifier }) {
  const { isPushed, isLoading, isSuccessful, hasLocalChanges } = useCrmPushStatus(callLogIdentifier);
  // Before the first push there is no line at all. After it, local changes win over the other two
  // states, and with none of the three the line goes away again.
  if (!isPushed || !(hasLocalChanges || isLoading || isSuccessful)) return null;
  return (
    <p role="status" className={styles.status}>
      {hasLocalChanges ? (
        <span key="ready">{t(k.callDetailSummary_pushStatus_saveToPush_text)}</span>
      ) : (
        <span key="pushed">
          <LoadingSuccessIcon icon={null} isLoading={isLoading} isSuccessful={isSuccessful} />
          {t(
            isLoading
              ? k.callLogging_ListItemThreadEvent_entities_pending
              : k.callDetailSummary_button_pushed_text,
          )}
        </span>
      )}
    </p>
  );
}

/**
 * Handed only to the read-only viewer; the editor reports when it gets the focus instead.
 */
const trackCopy = () =>
  amplitudeTrack({
    name: 'Content Manually Copied',
    properties: {
      copy_button_location: 'inbox_event_detail',
      copy_content_type: 'summary',
      copy_destination: 'clipboard',
      copy_scope: 'single',
      copy_trigger: 'context_menu',
    },
  });
