/*
 * Draws a fixed-size SVG in layers, each painted over the one before: the app icon, then a
 * gradient-filled badge on its lower right corner, then a microphone made of a rounded bar and one
 * stroked path. It is hidden from screen readers.
 */
import { useId } from 'react';

/** The app's icon with a microphone on its corner, as the system's question shows it. The same in both themes. */
export function MicrophonePermissionIllustration() {
  // Ids are shared by the whole page, so generated ones keep two copies from taking each other's
  // gradients.
  const [rim, face] = [useId(), useId()];
  return (
    <svg aria-hidden="true" width={69} height={71} viewBox="0 0 69 71">
      <linearGradient id={rim} x2="0" y2="1">
        <stop stopColor="#b3c3c6" />
        <stop offset="1" stopColor="#8b9293" />
      </linearGradient>
      <linearGradient id={face} x2="0" y2="1">
        <stop stopColor="#e3f2f8" />
        <stop offset="1" stopColor="#bec7ca" />
      </linearGradient>
      <image href="./icon.svg" width={66} height={66} />
      <rect
        x={37.5}
        y={38.5}
        width={29.33}
        height={29.33}
        rx={4.19}
        fill={`url(#${rim})`}
        filter="drop-shadow(0 1.05px 1.05px #00000030)"
      />
      <rect x={38.55} y={39.55} width={27.24} height={27.24} rx={3.14} fill={`url(#${face})`} />
      <rect x={48.9} y={43.5} width={6.6} height={12} rx={3.3} fill="#829093" />
      <path
        d="M46 52a6.2 6.2 0 0 0 12.4 0M52.2 58.4v4M48.7 62.6h7"
        fill="none"
        stroke="#829093"
        strokeWidth={1.6}
        strokeLinecap="round"
      />
    </svg>
  );
}
