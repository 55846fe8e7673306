/*
 * Draws a row of dots that light up with the microphone's volume. An effect opens the chosen
 * device and passes the stream to `followLevel`, which measures it on each frame and writes the
 * width of the bar straight to the SVG, without rendering React again. One abort signal per
 * opening ties everything together: a change of device, disabling, unmounting or an error aborts
 * it, and that ends the stream, the audio context and the frame loop.
 */
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { Icons } from '@/renderer/assets/icons';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { appLogger } from '@/renderer/core/logging';
import { stopStream } from '@/renderer/telephony/audio/devices';
import { useMediaDevices } from '@/renderer/telephony/react';
import styles from './MicrophoneLevelMeter.module.css';

/**
 * 25 dots, 5 wide and 10 apart: the last starts at 240 and ends at 245, the width of the SVG.
 */
const DOT_POSITIONS = Array.from({ length: 25 }, (_, index) => index * 10);
/** The mean of the analyser's bytes at which every dot is lit. */
const FULL_LEVEL = 200;

type MicrophoneLevelMeterProps = { inputDevice: AudioDevice | null; disabled?: boolean };

/** Shows that the microphone picks up sound. It is open only while the meter is shown. */
export function MicrophoneLevelMeter({ inputDevice, disabled = false }: MicrophoneLevelMeterProps) {
  const { getMicrophoneStream } = useMediaDevices();
  // As an effect event it is no dependency, so a new `getMicrophoneStream` function does not
  // reopen the microphone.
  const openMicrophone = useEffectEvent((id: string) => getMicrophoneStream(id));
  const deviceId = inputDevice?.id ?? 'default';
  // Keeps the id and not just a flag, so the meter hides for the failed device and returns when
  // another is chosen.
  const [failedDeviceId, setFailedDeviceId] = useState<string>();
  const bar = useRef<SVGRectElement>(null);
  const maskId = useId();

  useEffect(() => {
    if (disabled) return;
    const capture = new AbortController();
    const show = (level: number) => bar.current?.setAttribute('width', `${level * 100}%`);
    setFailedDeviceId(undefined);
    openMicrophone(deviceId)
      .then((stream) => followLevel(stream, show, capture.signal))
      .catch((error) => {
        appLogger.error('Could not measure the level of the microphone', error);
        // An error after the cleanup belongs to an opening that no longer counts, so it must not
        // hide the meter.
        if (!capture.signal.aborted) setFailedDeviceId(deviceId);
        // Needed when `followLevel` itself throws: the stream is open by then, and the abort stops
        // it.
        capture.abort();
      });
    return () => {
      capture.abort();
      show(0);
    };
  }, [deviceId, disabled]);

  if (failedDeviceId === deviceId) return null;
  const dots = DOT_POSITIONS.map((x) => <rect key={x} x={x} width={5} height={5} rx={2} />);
  return (
    <div className={styles.meter} data-disabled={disabled || !inputDevice || undefined}>
      <Icons.InputDevice size={20} />
      <svg aria-hidden="true" width={245} height={5} viewBox="0 0 245 5">
        <mask id={maskId} fill="white">
          {dots}
        </mask>
        <g className={styles.dots}>{dots}</g>
        <rect
          ref={bar}
          id="micRect"
          width={0}
          height={5}
          rx={2}
          mask={`url(#${maskId})`}
          className={styles.level}
        />
      </svg>
    </div>
  );
}

/** Reports the level, from 0 to 1, on every frame, and ends the stream when the signal aborts. */
function followLevel(stream: MediaStream, report: (level: number) => void, signal: AbortSignal): void {
  // A listener added after the abort would not be called, so a stream that arrives late is stopped
  // here.
  if (signal.aborted) {
    stopStream(stream);
    return;
  }
  // Registered before the audio context is created, so that the stream is stopped even if that
  // fails.
  signal.addEventListener('abort', () => stopStream(stream));

  const context = new AudioContext();
  signal.addEventListener('abort', () => void context.close());
  const analyser = new AnalyserNode(context, { fftSize: 512, smoothingTimeConstant: 0.55 });
  context.createMediaStreamSource(stream).connect(analyser);

  // Speech lies in the lowest third of the spectrum.
  const bins = new Uint8Array(Math.floor(analyser.frequencyBinCount / 3));
  // A mean of 50 gives 50 / 200 = 0.25, a quarter of the bar; from 200 up the level stays at 1.
  const measure = () => {
    if (signal.aborted) return;
    analyser.getByteFrequencyData(bins);
    const mean = bins.reduce((sum, value) => sum + value, 0) / bins.length;
    report(Math.min(mean / FULL_LEVEL, 1));
    requestAnimationFrame(measure);
  };
  measure();
}
