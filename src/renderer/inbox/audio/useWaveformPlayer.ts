/*
 * Loads a cached recording into a WaveSurfer instance and gives the view its state and controls.
 * One effect builds the waveform for the current audioFile, a second recolours it, and a third
 * routes it to the speaker and then starts playback if that was asked for. The waveform state ties
 * them together: undefined while loading, null after a failure, otherwise the instance. The
 * module-wide lastPlayed lets a card pause the one that played before it, and phone calls pause
 * playback too.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type WaveSurfer from 'wavesurfer.js';
import { isOverForUser } from '@/renderer/core/calls/CallModelState';
import { appLogger } from '@/renderer/core/logging';
import { useAppSelector } from '@/renderer/store';
import { setAudioOutputDevice } from '@/renderer/telephony/audio/setAudioOutputDevice';
import { type CallView, findAudioDevice, useMultiCall } from '@/renderer/telephony/react';
import { useEmitterEvent, useTheme } from '@/renderer/ui';
import type { CachedRecording } from './audioCache';

const HEIGHT_PX = 40;
const FORCED_COLORS = matchMedia('(forced-colors: active)');

type WaveformPlayerOptions = {
  audioFile: CachedRecording | null;
  autoPlay: boolean;
  /** Called whenever playback has started. */
  onPlay?: () => void;
};

/** The browser replaces the colours of elements by the user's own, but not those of a canvas. */
function getColors() {
  if (FORCED_COLORS.matches) return { waveColor: 'CanvasText', progressColor: 'Highlight' };
  const style = getComputedStyle(document.documentElement);
  const get = (strength: string) => style.getPropertyValue(`--zel-color-global-content-primary-${strength}`);
  return { waveColor: get('soft'), progressColor: get('intense') };
}

function createWaveform(library: typeof WaveSurfer, container: HTMLElement): WaveSurfer {
  return library.create({
    ...getColors(),
    container,
    barWidth: 2.6,
    barGap: 2,
    barRadius: 8,
    barMinHeight: 3,
    height: HEIGHT_PX,
    barHeight: (HEIGHT_PX - 4) / HEIGHT_PX,
    normalize: true,
    cursorColor: 'transparent',
    cursorWidth: 8,
    dragToSeek: true,
    autoScroll: true,
  });
}

/** What was played last, in any card. */
let lastPlayed: WaveSurfer | undefined;

/** Draws a file's waveform into `waveformRef` and plays it on the speaker that the user chose for calls. */
export function useWaveformPlayer({ audioFile, autoPlay, onPlay }: WaveformPlayerOptions) {
  const theme = useTheme();
  const speakerId = useAppSelector(
    ({ settings }) => findAudioDevice(settings.devices, 'output', settings.preferredOutputDevice)?.id,
  );
  const waveformRef = useRef<HTMLDivElement>(null);
  // A wish that is used up once: autoPlay is read at mount, a press on play during loading sets it
  // as well, and the start of playback or a call clears it.
  const shouldAutoPlay = useRef(autoPlay);
  /** Null when it can't be drawn. */
  const [waveform, setWaveform] = useState<WaveSurfer | null>();
  const [isPlaying, setIsPlaying] = useState(false);
  const [positionSeconds, setPositionSeconds] = useState(0);
  // Lets listeners that are registered once per file call the latest onPlay, without making it a
  // dependency that would rebuild the waveform.
  const reportPlay = useEffectEvent(() => onPlay?.());

  useEffect(() => {
    const container = waveformRef.current;
    if (!audioFile || !container) return;
    let isDiscarded = false;
    let created: WaveSurfer | undefined;
    const moveTo = (seconds: number) => setPositionSeconds(Math.round(seconds));

    const load = async () => {
      const { default: library } = await import('wavesurfer.js');
      // The file may have changed or the component gone during the import. Without this check an
      // instance would be created after the cleanup had run, and nothing would destroy it.
      if (isDiscarded) return;
      created = createWaveform(library, container);
      created.on('timeupdate', moveTo);
      // The share runs from 0 to 1, so dragging to 0.25 of an 80-second file shows second 20.
      created.on('drag', (share) => moveTo(share * audioFile.duration));
      created.on('play', () => {
        if (lastPlayed !== created) lastPlayed?.pause();
        lastPlayed = created;
        setIsPlaying(true);
        reportPlay();
      });
      created.on('pause', () => setIsPlaying(false));
      // Stopping also rewinds to 0, so the next press on play starts from the beginning.
      created.on('finish', () => created?.stop());
      await created.loadBlob(new Blob([audioFile.buffer], { type: 'audio/mpeg' }));
      if (!isDiscarded) setWaveform(created);
    };
    load().catch((error) => {
      if (isDiscarded) return;
      appLogger.error('Could not load audio wave', error);
      setWaveform(null);
    });

    return () => {
      isDiscarded = true;
      created?.destroy();
      setWaveform(undefined);
      setIsPlaying(false);
      setPositionSeconds(0);
    };
  }, [audioFile]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a canvas doesn't follow the theme by itself
  useEffect(() => {
    const draw = () => waveform?.setOptions(getColors());
    draw();
    FORCED_COLORS.addEventListener('change', draw);
    return () => FORCED_COLORS.removeEventListener('change', draw);
  }, [waveform, theme]);

  useEffect(() => {
    const media = waveform?.getMediaElement();
    if (!waveform || !media) return;
    let isCurrent = true;
    setAudioOutputDevice(media, speakerId)
      .catch((error) => appLogger.warn('Could not choose the speaker', error))
      .then(() => {
        // The wish is cleared before playing, so a later change of speaker, which runs this effect
        // again, doesn't start the audio a second time. A failure to set the speaker is caught
        // above and doesn't prevent playback.
        if (!isCurrent || !shouldAutoPlay.current) return;
        shouldAutoPlay.current = false;
        return waveform.play();
      })
      .catch((error) => appLogger.error('Could not auto-play voicemail', error));
    return () => {
      isCurrent = false;
    };
  }, [waveform, speakerId]);

  const { eventEmitter } = useMultiCall();
  const giveWay = ({ state }: CallView) => {
    // Somebody else has taken it.
    if (isOverForUser(state)) return;
    // Needed besides the pause: a file that is still loading has nothing to pause yet and would
    // otherwise start during the call.
    shouldAutoPlay.current = false;
    waveform?.pause();
  };
  useEmitterEvent(eventEmitter, 'newOutgoingCall', giveWay);
  useEmitterEvent(eventEmitter, 'onCallAccepted', giveWay);

  // Stays 0 until the waveform is ready, which keeps the slider from seeking. The position is
  // capped by it, so rounding can't make the remaining time negative.
  const durationSeconds = waveform && audioFile ? Math.round(audioFile.duration) : 0;
  return {
    waveformRef,
    isLoading: waveform === undefined,
    isPlaying,
    durationSeconds,
    positionSeconds: Math.min(positionSeconds, durationSeconds),
    togglePlayPause() {
      // While the file is still coming, the wish is kept until it is there.
      if (waveform === undefined) shouldAutoPlay.current = true;
      else waveform?.playPause().catch((error) => appLogger.warn('Could not play audio', error));
    },
    seek: (seconds: number) => waveform?.setTime(Math.max(0, Math.min(seconds, waveform.getDuration()))),
  };
}

export type WaveformPlayer = ReturnType<typeof useWaveformPlayer>;
