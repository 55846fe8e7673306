/*
 * Draws the presence pictures as small SVGs on a shared 12 by 12 canvas. Each exported glyph
 * passes its shapes to one frame, which hides them from assistive technology and writes the state
 * to `data-state`. The shapes use two CSS variables for colour, so they follow whatever values
 * those have where the glyph stands.
 */
import type { ReactNode } from 'react';
import styles from './PresenceGlyphs.module.css';

const intense = 'var(--intense)';
const soft = 'var(--soft)';

const Glyph = ({ state, children }: { state?: string; children: ReactNode }) => (
  <svg
    aria-hidden="true"
    className={styles.glyph}
    viewBox="0 0 12 12"
    fill="none"
    strokeLinecap="round"
    data-state={state}
  >
    {children}
  </svg>
);

/**
 * Radius 5.5 around 6 spans 0.5 to 11.5, which keeps the edge inside the canvas. One element can
 * serve several glyphs, as React elements are immutable.
 */
const disc = <circle cx="6" cy="6" r="5.5" fill={intense} />;

export const OnlineGlyph = () => <Glyph state="online">{disc}</Glyph>;

/**
 * Half of the 2.5 stroke lies outside the radius: 4.25 + 1.25 = 5.5, the same outer edge as the
 * disc.
 */
export const InCallGlyph = () => (
  <Glyph state="in-a-call">
    <circle cx="6" cy="6" r="4.25" fill={soft} stroke={intense} strokeWidth="2.5" />
  </Glyph>
);

/**
 * Carries the same `data-state` as a call, so a selector on that attribute matches both. The ring
 * again ends at 4.75 + 0.75 = 5.5.
 */
export const RingingGlyph = () => (
  <Glyph state="in-a-call">
    <circle cx="6" cy="6" r="4.75" fill={soft} stroke={intense} strokeWidth="1.5" className={styles.pulse} />
    <circle cx="6" cy="6" r="2" fill={intense} />
  </Glyph>
);

export const DoNotDisturbGlyph = () => (
  <Glyph state="do-not-disturb">
    {disc}
    <path d="M3.5 6h5" stroke={soft} strokeWidth="1.8" />
  </Glyph>
);

export const FollowUpGlyph = () => (
  <Glyph state="in-follow-up">
    {disc}
    <path d="M6 3.25v3L8 7.5" stroke={soft} strokeWidth="1.4" strokeLinejoin="round" />
  </Glyph>
);

export const NotAvailableGlyph = () => (
  <Glyph state="not-available">
    {disc}
    <path d="M8.9 3.1a4.1 4.1 0 0 1-5.8 5.8z" fill={soft} />
  </Glyph>
);

export const OfflineGlyph = () => (
  <Glyph state="offline">
    {disc}
    <path d="m4.3 4.3 3.4 3.4m0-3.4L4.3 7.7" stroke={soft} strokeWidth="1.4" />
  </Glyph>
);

export const MobileOnlyGlyph = () => (
  <Glyph state="mobile">
    <rect x="3.5" y="1" width="5" height="10" rx="1.25" fill={soft} stroke={intense} />
    <path d="M1.25 4.25a4 4 0 0 0 0 3.5m9.5-3.5a4 4 0 0 1 0 3.5" stroke={intense} />
  </Glyph>
);
