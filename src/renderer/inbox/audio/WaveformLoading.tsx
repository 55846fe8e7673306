/*
 * Draws a row of placeholder bars, as many as fit its container, with heights computed from a
 * fixed contour. The container is measured before the first paint and again when the window is
 * resized, and getBarPercent then turns a bar's place in the row into its height.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import styles from './WaveformLoading.module.css';

const BAR_PITCH_PX = 5;
const CONTOUR = [3, 0.5, 4, 0.5, 3, 2.5, 2, 3, 0, 2];
const TALLEST_PERCENT = 80;

function getBarPercent(index: number, count: number): number {
  // With 20 bars, index 3 gives position 1.35: between the points 0.5 and 4 that is 1.725, or 0.43
  // of the maximum 4, and with a ripple of about 1.05 the bar gets 36 percent.
  const position = (index / count) * (CONTOUR.length - 1);
  const [from = 0, to = 0] = CONTOUR.slice(Math.floor(position));
  const contour = (from + (to - from) * (position % 1)) / Math.max(...CONTOUR);
  const ripple = Math.cos(6 * position - Math.PI) / 5 + 1;
  return Math.trunc(contour * TALLEST_PERCENT * ripple);
}

/** Bars in the shape of a waveform, for the time until the real one is there. */
export function WaveformLoading() {
  const container = useRef<HTMLDivElement>(null);
  const [count, setCount] = useState(0);
  useLayoutEffect(() => {
    const measure = () => setCount(Math.floor((container.current?.clientWidth ?? 0) / BAR_PITCH_PX));
    measure();
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, []);

  return (
    <div ref={container} className={styles.bars} aria-hidden="true">
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its position
        <span key={index} style={{ height: `${getBarPercent(index, count)}%` }} />
      ))}
    </div>
  );
}
