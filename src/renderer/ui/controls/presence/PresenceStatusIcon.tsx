/*
 * Looks up the glyph for a status and wraps it in a span that carries the size. A status without a
 * glyph, such as UNKNOWN, still renders the span, only empty.
 */
import clsx from 'clsx';
import type { ComponentType } from 'react';
import type { UserStatusState, ZelPbxStatusState } from '@/renderer/data';
import {
  DoNotDisturbGlyph,
  FollowUpGlyph,
  InCallGlyph,
  MobileOnlyGlyph,
  NotAvailableGlyph,
  OfflineGlyph,
  OnlineGlyph,
  RingingGlyph,
} from './PresenceGlyphs';
import styles from './PresenceStatusIcon.module.css';

/** A colleague's presence on either PBX; UNKNOWN shows none. */
type PresenceStatus = UserStatusState | ZelPbxStatusState | 'UNKNOWN';

/**
 * The annotation lets any string be looked up and makes the result possibly undefined, while
 * `satisfies` checks the keys written here against `PresenceStatus`.
 */
const glyphs: Partial<Record<string, ComponentType>> = {
  ONLINE: OnlineGlyph,
  IN_CALL: InCallGlyph,
  BUSY: InCallGlyph,
  RINGING: RingingGlyph,
  DND: DoNotDisturbGlyph,
  FOLLOW_UP: FollowUpGlyph,
  PERSONALLY_NOT_AVAILABLE: NotAvailableGlyph,
  OFFLINE: OfflineGlyph,
  ONLINE_MOBILE_ONLY: MobileOnlyGlyph,
} satisfies Partial<Record<PresenceStatus, ComponentType>>;

type PresenceStatusIconProps = { status: string; size?: 'medium' | 'small'; className?: string };

export function PresenceStatusIcon({ status, size = 'medium', className }: PresenceStatusIconProps) {
  // The capital matters: JSX would take a lower-case name for an HTML tag.
  const Glyph = glyphs[status];
  return <span className={clsx(styles.icon, styles[size], className)}>{Glyph && <Glyph />}</span>;
}
