/*
 * Renders the controls of a recording: a play button, the waveform as a slider that the keyboard
 * can operate, and the remaining time. Playback state and actions come from the player passed in,
 * whose waveformRef has to sit on the slider element, since the waveform is drawn into it. While
 * isLoading is set, placeholder bars are added beside that element, which stays mounted.
 */
import type { KeyboardEvent } from 'react';
import { SolidIcons } from '@/renderer/assets/icons';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { ButtonSize, ButtonType, IconButton } from '@/renderer/ui';
import type { WaveformPlayer } from './useWaveformPlayer';
import { WaveformLoading } from './WaveformLoading';
import styles from './WaveformView.module.css';

const SEEK_STEP_SECONDS = 5;
const SEEK_PAGE_SECONDS = 30;

type WaveformViewProps = {
  player: WaveformPlayer;
  label: string;
  isEnabled: boolean;
  isLoading: boolean;
  autoFocus: boolean;
};

export function WaveformView({ player, label, isEnabled, isLoading, autoFocus }: WaveformViewProps) {
  const { waveformRef, isPlaying, durationSeconds, positionSeconds, togglePlayPause, seek } = player;
  // The play button needs isEnabled alone, so it can be pressed before the duration is known, and
  // the player keeps the wish. Seeking has to wait for a duration above 0.
  const canSeek = isEnabled && durationSeconds > 0;

  function handleKeyDown(event: KeyboardEvent) {
    if (!canSeek || event.altKey || event.ctrlKey || event.metaKey) return;
    // A target may lie outside the file: at second 3 the left arrow asks for -2, which the
    // player's seek clamps to 0.
    const target = {
      ArrowLeft: positionSeconds - SEEK_STEP_SECONDS,
      ArrowDown: positionSeconds - SEEK_STEP_SECONDS,
      ArrowRight: positionSeconds + SEEK_STEP_SECONDS,
      ArrowUp: positionSeconds + SEEK_STEP_SECONDS,
      PageDown: positionSeconds - SEEK_PAGE_SECONDS,
      PageUp: positionSeconds + SEEK_PAGE_SECONDS,
      Home: 0,
      End: durationSeconds,
    }[event.key];
    if (event.key === ' ') togglePlayPause();
    else if (target !== undefined) seek(target);
    else return;
    // Handled keys alone get here, so space and arrows don't scroll the page, while Tab keeps its
    // usual effect.
    event.preventDefault();
  }

  return (
    <div className={styles.player}>
      <IconButton
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.SMALL}
        icon={isPlaying ? <SolidIcons.Pause size={16} /> : <SolidIcons.Play size={16} />}
        ariaLabel={isPlaying ? 'Pause' : 'Play'}
        tooltip={false}
        disabled={!isEnabled}
        autoFocus={autoFocus}
        onClick={togglePlayPause}
      />
      <div className={styles.track}>
        <div
          ref={waveformRef}
          role="slider"
          tabIndex={canSeek ? 0 : -1}
          aria-label={label}
          aria-disabled={!canSeek}
          aria-valuemin={0}
          aria-valuemax={durationSeconds}
          aria-valuenow={positionSeconds}
          aria-valuetext={`${formatMinutesSeconds(positionSeconds)} / ${formatMinutesSeconds(durationSeconds)}`}
          className={styles.waveform}
          onKeyDown={handleKeyDown}
        />
        {isLoading && <WaveformLoading />}
      </div>
      <span data-recording-duration="true">{formatMinutesSeconds(durationSeconds - positionSeconds)}</span>
    </div>
  );
}
