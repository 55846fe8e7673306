/*
 * Wraps a sparks icon in a tooltip that carries the explanation, while the icon itself is hidden
 * from screen readers. The size picks the style class and the icon's measure, 12 for small and 14
 * for medium.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { Tooltip } from '../tooltip/Tooltip';
import styles from './AiBadge.module.css';

type AiBadgeProps = { size?: 'small' | 'medium' };

/** Marks what AI made. */
export const AiBadge = ({ size = 'small' }: AiBadgeProps) => (
  <Tooltip
    content={t(k.global_aiBadge_hover_label)}
    placement="bottom-start"
    padding={{ right: 20 }}
    usePortal
    className={styles.anchor}
    popoverClassName={styles.hint}
  >
    <span className={clsx(styles.badge, styles[size])} aria-hidden>
      <SolidIcons.AiSparks size={size === 'small' ? 12 : 14} />
    </span>
  </Tooltip>
);
