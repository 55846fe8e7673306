/*
 * Shows the voicemail of a call: a hint if the caller left no message, a player card if the audio
 * is processed, and nothing otherwise. Audio and transcription have separate states, so the card
 * can appear without a transcript, and its delete entry concerns the transcription alone.
 */
import { k, t } from '@/i18n';
import type { InboxEvent } from '@/renderer/data';
import { deleteVoicemailTranscription, useCurrentUser } from '@/renderer/store';
import { SlideOverSection } from '@/renderer/ui';
import { Hint } from '../detail/Hint';
import { useInboxActions } from '../useInboxActions';
import { AudioRecordingPlayer } from './AudioRecordingPlayer';
import { useForgetDeletedAudio } from './useAudioFile';

type VoicemailSectionProps = { inboxEvent: InboxEvent; channelId: string; autoPlay: boolean };

export function VoicemailSection({
  inboxEvent: { call, documentation },
  channelId,
  autoPlay,
}: VoicemailSectionProps) {
  const { masterSipId } = useCurrentUser();
  const { confirmDeletion } = useInboxActions();
  const { visual, transcription } = documentation?.voicemail ?? {};
  // Undefined means "no usable transcript" below; an empty text from a finished transcription is
  // not the same.
  const transcript = transcription?.status === 'processed' ? transcription.text : undefined;
  const headline = t(k.callDetail_voicemail_section_headline);
  const file = { kind: 'voicemail', channelId, eventId: call.sessionId } as const;
  // Only an explicit deletion counts here, whereas a recording is also forgotten when it has no
  // status. The call precedes the returns because it is a hook.
  useForgetDeletedAudio(file, visual?.status === 'deleted');

  // A failed recording still counts as a message if its transcript exists, so the hint would be
  // wrong then.
  const hasNoMessage = (!visual || visual.status === 'failed') && transcript === undefined;
  if (call.forwardingInfo?.type === 'VOICEMAIL' && hasNoMessage) {
    return (
      <SlideOverSection headline={headline}>
        <Hint>{t(k.callDetail_voicemail_no_recording_text)}</Hint>
      </SlideOverSection>
    );
  }
  // Past this line the audio is processed, which is why the player gets a fixed "success" status.
  if (visual?.status !== 'processed') return null;

  const deleteItem = {
    menuLabel: t(k.callDetail_voicemail_transcription_delete_label),
    onClick: () =>
      confirmDeletion(
        t(k.callDetail_confirmDialog_deleteVoicemailTranscription_text),
        'Could not delete voicemail transcription',
        () => deleteVoicemailTranscription(masterSipId, channelId, call.sessionId),
      ),
  };
  // The delete entry is dropped together with the transcript, as there is nothing left for it to
  // remove.
  return (
    <AudioRecordingPlayer
      file={file}
      call={call}
      status="success"
      headline={headline}
      autoPlay={autoPlay}
      transcript={transcript}
      deleteItem={transcript === undefined ? undefined : deleteItem}
    />
  );
}
