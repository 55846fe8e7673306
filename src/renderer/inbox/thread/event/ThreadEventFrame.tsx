/*
 * Draws the box of one call, with headline, marks, note and voicemail transcript inside a
 * pressable body. The play button stands below that body, so that playing is a separate target
 * from opening the details. If the caller supplies a menu, the whole box becomes the trigger of a
 * context menu; otherwise it is rendered bare. The box also marks itself as current by comparing
 * its event with the one in the open slide-over.
 */
import clsx from 'clsx';
import { type ReactNode, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { escapeHtml } from '@/renderer/core/html';
import type { InboxEvent } from '@/renderer/data';
import { EMPTY_NOTE, type RootState, useAppSelector, useCurrentUser } from '@/renderer/store';
import { Badge, Button, ContextMenu, CopyContextMenu, copyToClipboard, MenuList } from '@/renderer/ui';
import { CallStatusIcon } from '../../outcome/CallStatusIcon';
import { isUnanswered } from '../../outcome/callOutcome';
import { useEventHeadline } from '../../outcome/useEventHeadline';
import { Pressable } from '../Pressable';
import { AiShineLabel, ThreadNoteViewer, ThreadSection } from '../ThreadSection';
import styles from './ThreadEventFrame.module.css';

export type ThreadEventFrameProps = {
  event: InboxEvent;
  note?: string;
  crmTag: ReactNode;
  /** For a right-click. */
  menu?: ReactNode;
  onOpen: () => void;
  onPlayVoicemail: () => void;
};

/** The box of a call: its outcome and marks, its note and its voicemail. */
export function ThreadEventFrame({
  event,
  note,
  crmTag,
  menu,
  onOpen,
  onPlayVoicemail,
}: ThreadEventFrameProps) {
  const { call, documentation, unresolved } = event;
  const { headline, subHeadline } = useEventHeadline(event, useCurrentUser().getLocale());
  const isCurrent = useAppSelector((state) => getShownEventId(state) === event.id);
  // Manual recording takes precedence: with both kinds present there is one icon, and its hidden
  // text says manual.
  const isManuallyRecorded = documentation?.recording || documentation?.manualRecording;
  const { transcription, visual } = documentation?.voicemail ?? {};
  // Stays undefined until the transcription is processed. An empty string is kept apart from that:
  // it shows no transcript block, yet it still allows the play button below.
  const transcript = transcription?.status === 'processed' ? transcription.text : undefined;
  // State without a setter keeps the value of the first render. A voicemail that was pending when
  // the box mounted thus gets the arriving style once its button appears, while one that was
  // processed from the start doesn't.
  const [wasPending] = useState(transcription?.status === 'pending');

  // Note and transcript go to the same viewer, which takes markup. The note is markup already and
  // is copied as such. The transcript is plain text, so it is escaped and wrapped in a paragraph
  // for display, or a "<" in it would be read as a tag; the copy takes the unescaped text.
  const box = (
    <>
      <Pressable className={styles.body} isCurrent={isCurrent} onPress={onOpen}>
        <div className={styles.head}>
          <CallStatusIcon call={call} />
          <span className={styles.headline}>{headline}</span>
          <span className={styles.subHeadline}>{subHeadline}</span>
          <div className={styles.marks}>
            {(isManuallyRecorded || documentation?.automaticRecording) && (
              <span>
                <Icons.Recording size={16} />
                <span className="sr-only">
                  {t(
                    isManuallyRecorded
                      ? k.callDetail_headline_manual_recording
                      : k.callDetail_headline_automatic_recording,
                  )}
                </span>
              </span>
            )}
            {crmTag}
            {unresolved && <Badge type="error" label={t(k.global_inboxEvent_unresolved_label)} />}
          </div>
        </div>
        {note && note !== EMPTY_NOTE && (
          <CopyContextMenu className={styles.block} copyOnClick={() => copyToClipboard(note, true)}>
            <ThreadNoteViewer headline={t(k.global_note_headline)} note={note} />
          </CopyContextMenu>
        )}
        {transcription?.status === 'pending' && (
          <div className={styles.block}>
            <ThreadSection headline={<AiShineLabel label={t(k.global_voicemail_processing_label)} />} />
          </div>
        )}
        {transcript && (
          <CopyContextMenu className={styles.block} copyOnClick={() => copyToClipboard(transcript)}>
            <ThreadNoteViewer
              headline={t(k.callList_tab_transcript_label)}
              note={`<p>${escapeHtml(transcript)}</p>`}
            />
          </CopyContextMenu>
        )}
      </Pressable>
      {transcript !== undefined && visual?.status === 'processed' && (
        <div className={clsx(styles.actions, wasPending && styles.arriving)}>
          <Button buttonSize="small" onClick={onPlayVoicemail}>
            <SolidIcons.Play size={16} />
            {t(k.callDetail_button_playVoicemail_label)}
          </Button>
        </div>
      )}
    </>
  );
  // React writes a false data attribute out as "false", which a selector for the bare attribute
  // would still match. Undefined leaves the attribute off.
  return (
    <div className={styles.frame} data-unanswered={isUnanswered(call) || undefined}>
      {menu ? (
        <ContextMenu>
          <ContextMenu.Trigger>{box}</ContextMenu.Trigger>
          <MenuList align="start">{menu}</MenuList>
        </ContextMenu>
      ) : (
        box
      )}
    </div>
  );
}

/** The event that the open slide-over is about. */
function getShownEventId({ slideover: { currentSlideover } }: RootState): string | undefined {
  // Slide-overs carry different params, so the key is tested before it is read. One that is about
  // something else, or none at all, gives undefined, and no box is current.
  const params = currentSlideover?.params;
  return params && 'inboxEventIdentifier' in params ? params.inboxEventIdentifier.docId : undefined;
}
