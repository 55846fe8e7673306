/*
 * Lists the recordings of a call, one player card for each kind that has something to show. A
 * fixed table links each kind of audio file to its field in the documentation, and each entry then
 * reads its own status, clears deleted audio and offers the deletion.
 */
import { k, t } from '@/i18n';
import type { AiStatus, InboxEvent } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { useInboxActions } from '../useInboxActions';
import { AudioRecordingPlayer } from './AudioRecordingPlayer';
import type { AudioFileId } from './audioCache';
import { deleteRecording } from './audioDeletion';
import { useForgetDeletedAudio } from './useAudioFile';

/**
 * The order here is the order on screen. The kind identifies the audio file, and the part names
 * the documentation field that holds its status.
 */
const RECORDINGS = [
  { kind: 'classic', part: 'recording', headline: k.callDetail_headline_manual_recording },
  { kind: 'manual', part: 'manualRecording', headline: k.callDetail_headline_manual_recording },
  { kind: 'automatic', part: 'automaticRecording', headline: k.callDetail_headline_automatic_recording },
] as const;

const isRecordingStatusShown = (status: AiStatus) => ['success', 'loading', 'error'].includes(status);

type CallRecordingsProps = { inboxEvent: InboxEvent; channelId: string };

export const CallRecordings = (props: CallRecordingsProps) =>
  RECORDINGS.map((recording) => <CallRecording key={recording.kind} {...props} {...recording} />);

function CallRecording({
  inboxEvent,
  channelId,
  kind,
  part,
  headline,
}: CallRecordingsProps & (typeof RECORDINGS)[number]) {
  const { masterSipId } = useCurrentUser();
  const { confirmDeletion } = useInboxActions();
  const status = inboxEvent.documentation?.[part]?.status;
  const eventId = inboxEvent.call.sessionId;
  const file: AudioFileId = { kind, channelId, eventId };
  // Has to stay above the early return, as hooks must run on every render, and a deleted recording
  // is just the case that may render nothing.
  useForgetDeletedAudio(file, status === undefined || status === 'deleted');

  // A classic recording is shown with whatever status it has; the other kinds need success,
  // loading or error.
  if (!status || (kind !== 'classic' && !isRecordingStatusShown(status))) return null;
  return (
    <AudioRecordingPlayer
      file={file}
      call={inboxEvent.call}
      status={status}
      headline={t(headline)}
      deleteItem={{
        menuLabel: t(k.callDetail_button_deleteRecording_label),
        // The deletion is handed over as a callback and not started here, which leaves it to
        // confirmDeletion when to run it.
        onClick: () =>
          confirmDeletion(
            t(k.callDetail_confirmDialog_deleteRecording_text),
            'Error deleting recording',
            () => deleteRecording(masterSipId, file),
          ),
      }}
    />
  );
}
