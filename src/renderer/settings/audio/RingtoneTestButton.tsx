/*
 * Toggles a test playback of the ringtone on a given output device. `isPlaying` drives an effect
 * that owns one `Audio` element per playback, and its cleanup runs on stop, on unmount and when
 * ringtone or device changes, in which case the new one starts from the beginning.
 */
import { useEffect, useState } from 'react';
import { SolidIcons } from '@/renderer/assets/icons';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { audioLogger } from '@/renderer/core/logging';
import { setAudioOutputDevice } from '@/renderer/telephony/audio/setAudioOutputDevice';
import { ButtonSize, IconButton } from '@/renderer/ui';
import styles from './RingtoneTestButton.module.css';

type RingtoneTestButtonProps = {
  outputDevice: AudioDevice | null;
  ringtone: string;
  disabled?: boolean;
  label: string;
};

/** Plays the ringtone on one device. Its progress runs along the lower edge of the positioned box around it. */
export function RingtoneTestButton({ outputDevice, ringtone, disabled, label }: RingtoneTestButtonProps) {
  const deviceId = disabled ? undefined : outputDevice?.id;
  const [isPlaying, setIsPlaying] = useState(false);
  const [progress, setProgress] = useState(0);
  // Resets the state when the device goes away or the button is disabled, so that playback does
  // not resume by itself later.
  if (isPlaying && !deviceId) setIsPlaying(false);

  useEffect(() => {
    if (!isPlaying) return;
    const audio = new Audio(ringtone);
    // Tells the pending promises and the frame loop that this playback is over.
    let isStopped = false;
    const followProgress = () => {
      if (isStopped) return;
      // The duration is NaN until the metadata has loaded, and `|| 0` turns that into an empty
      // bar. 5 of 20 seconds give 0.25.
      setProgress(audio.currentTime / audio.duration || 0);
      requestAnimationFrame(followProgress);
    };
    audio.onended = () => setIsPlaying(false);
    // Playing waits for the output device, so the ringtone does not start on another one.
    setAudioOutputDevice(audio, deviceId)
      .then(() => (isStopped ? undefined : audio.play()))
      .then(followProgress, (error) => {
        // Stopping can reject a `play()` that is still pending, which is no error.
        if (isStopped) return;
        audioLogger.error(`Error playing audio in onboarding for device=${deviceId}`, error);
        setIsPlaying(false);
      });
    return () => {
      isStopped = true;
      audio.pause();
      // Without a source, `load()` makes the element let go of its media.
      audio.removeAttribute('src');
      audio.load();
      setProgress(0);
    };
  }, [isPlaying, ringtone, deviceId]);

  return (
    <>
      <IconButton
        icon={isPlaying ? <SolidIcons.PauseAlt /> : <SolidIcons.PlayAlt />}
        ariaLabel={label}
        aria-pressed={isPlaying}
        buttonSize={ButtonSize.LARGE}
        disabled={!deviceId}
        tabIndex={deviceId ? undefined : -1}
        onClick={() => setIsPlaying(!isPlaying)}
      />
      {isPlaying && <AudioProgressBar progress={progress} />}
    </>
  );
}

const AudioProgressBar = ({ progress }: { progress: number }) => (
  <div className={styles.track}>
    <div className={styles.progress} style={{ width: `${progress * 100}%` }} />
  </div>
);
