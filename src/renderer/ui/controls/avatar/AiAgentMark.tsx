/*
 * Draws a dark disc with a gradient ring and three upright strokes, scaled to fill whatever box it
 * is put in.
 */
import { useId } from 'react';

/** The picture of an AI agent: its own colours, the same in both themes. */
export function AiAgentMark() {
  // The url(#…) reference looks up ids in the whole document, so each mark on a page needs its
  // own.
  const gradientId = useId();
  return (
    <svg aria-hidden="true" viewBox="0 0 16 16" width="100%" height="100%" fill="none">
      <circle cx="8" cy="8" r="8" fill="#121212" />
      <circle cx="8" cy="8" r="6.75" stroke={`url(#${gradientId})`} strokeWidth="0.9" />
      <path d="M5.5 7v2M8 5.25v5.5M10.5 7v2" stroke="#fff" strokeWidth="1.2" strokeLinecap="round" />
      <defs>
        <linearGradient id={gradientId} x1="2" y1="2" x2="14" y2="14" gradientUnits="userSpaceOnUse">
          <stop offset="0.168269" stopColor="#DEFF00" />
          <stop offset="0.259615" stopColor="#C6FFC6" />
          <stop offset="0.524038" stopColor="#AABCFF" />
          <stop offset="0.817308" stopColor="#E2D8FF" />
        </linearGradient>
      </defs>
    </svg>
  );
}
