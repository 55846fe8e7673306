/*
 * Shows one audio file as a card with a waveform player, a menu for download and deletion, and an
 * optional transcript. The processing status decides first: an error gives a banner that can be
 * closed, anything else the card. There the status also controls whether the file is requested as
 * ready, and the loaded file then feeds the player, whose state the waveform view displays.
 */
import { useId, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { inboxEventsApi } from '@/renderer/core/api';
import { formatFileTimestamp } from '@/renderer/core/formats';
import { isTyping } from '@/renderer/core/isTyping';
import { audioLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import type { AiStatus } from '@/renderer/data';
import { isPartProcessing } from '@/renderer/store';
import {
  Button,
  ButtonSize,
  InlineBanner,
  MenuItem,
  NotificationTone,
  SlideOverSection,
} from '@/renderer/ui';
import { SectionMenu } from '../detail/SectionMenu';
import { useInboxActions } from '../useInboxActions';
import styles from './AudioRecordingPlayer.module.css';
import type { AudioFileId } from './audioCache';
import { type CallTimes, getDownloadUrl } from './fetchAudio';
import { useAudioFile } from './useAudioFile';
import { useWaveformPlayer } from './useWaveformPlayer';
import { WaveformView } from './WaveformView';

type AudioRecordingPlayerProps = {
  file: AudioFileId;
  call: CallTimes;
  status: AiStatus;
  headline: string;
  /**
   * Without it the menu offers the download only.
   */
  deleteItem?: { menuLabel: string; onClick: () => void };
  autoPlay?: boolean;
  transcript?: string;
};

/** The card of one recording or voicemail. */
export function AudioRecordingPlayer(props: AudioRecordingPlayerProps) {
  // The branch sits outside AudioCard so that none of its loading and player hooks run for a
  // failed file.
  return props.status === 'error' ? <ProcessingFailed /> : <AudioCard {...props} />;
}

function AudioCard({
  file,
  call,
  status,
  headline,
  deleteItem,
  autoPlay = false,
  transcript,
}: AudioRecordingPlayerProps) {
  // Several cards can be open for one event, so each menu needs an ID of its own.
  const menuId = useId();
  const { attempt } = useInboxActions();
  const isReady = status === 'success';
  const isVoicemail = file.kind === 'voicemail';
  const { audioFile, retry } = useAudioFile(file, call, isReady);

  // A failure is only logged, so that it doesn't get in the way of listening.
  const markAsRead = () =>
    inboxEventsApi
      .markVoicemailAsRead(file.channelId, file.eventId, true)
      .catch((error) => audioLogger.warn('Could not mark the voicemail as read', error));
  // Only voicemails have a read state to update; recordings pass no callback.
  const player = useWaveformPlayer({ audioFile, autoPlay, onPlay: isVoicemail ? markAsRead : undefined });

  const handleDownload = () =>
    attempt('Could not download audio file', async () => {
      const name = `${isVoicemail ? 'voicemail' : 'recording'}_${formatFileTimestamp(call.startedAt.toDate())}.mp3`;
      // The address is requested on click and not taken from the loaded audio, so a download
      // doesn't depend on the player.
      await PlatformBridge.downloadUrl(await getDownloadUrl(file), name);
    });

  const menu = (
    <SectionMenu id={`call-recording-context-${menuId}`} disabled={!isReady}>
      <MenuItem onClick={handleDownload}>
        <Icons.Download size={16} />
        {t(k.inboxEventDetail_button_downloadRecording_label)}
      </MenuItem>
      {deleteItem && (
        <MenuItem critical onClick={deleteItem.onClick}>
          <Icons.Delete size={16} />
          {deleteItem.menuLabel}
        </MenuItem>
      )}
    </SectionMenu>
  );
  // A retry function exists only when there is something to retry, so its presence switches from
  // the waveform to the warning. The waveform counts as loading while the file is still being
  // processed and, once it is ready, while the player loads it.
  return (
    <SlideOverSection headline={headline} action={menu}>
      {retry ? (
        <Warning
          message={t(k.global_notification_errorSomethingWentWrong)}
          label={t(k.global_button_tryAgain_label)}
          onClick={retry}
        />
      ) : (
        <WaveformView
          player={player}
          label={headline}
          isEnabled={isReady}
          isLoading={isPartProcessing({ status }) || (isReady && player.isLoading)}
          // Whoever has started a sound can stop it with the next key.
          autoFocus={autoPlay && !isTyping()}
        />
      )}
      {transcript && <p className={styles.transcript}>{transcript}</p>}
    </SlideOverSection>
  );
}

function ProcessingFailed() {
  // Kept in this component only, so the banner is back after it is mounted anew.
  const [isClosed, setIsClosed] = useState(false);
  if (isClosed) return null;
  return (
    <Warning
      message={t(k.callList_audioplayer_error)}
      label={t(k.global_button_close_label)}
      onClick={() => setIsClosed(true)}
    />
  );
}

const Warning = ({ message, label, onClick }: { message: string; label: string; onClick: () => void }) => (
  <InlineBanner
    tone={NotificationTone.WARNING}
    message={message}
    actions={
      <Button buttonSize={ButtonSize.SMALL} onClick={onClick}>
        {label}
      </Button>
    }
  />
);
