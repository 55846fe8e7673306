/*
 * Renders a chip with a tooltip for the 30 day retention. The texts are fixed to that period and
 * no account data is read, so the caller decides when it applies.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Tooltip } from '@/renderer/ui';
import styles from './EventRetentionHint.module.css';

const TOOLTIP_DELAY_MS = 200;

/** Tells why a list ends where it does. */
export const EventRetentionHint = ({ className }: { className?: string }) => (
  <div className={clsx(styles.hint, className)}>
    <Tooltip
      content={t(k.inbox_event_retention_30_days_tooltip)}
      delay={TOOLTIP_DELAY_MS}
      padding={8}
      usePortal
    >
      <span className={styles.chip}>
        <Icons.Pending size={16} />
        {t(k.inbox_event_retention_30_days)}
      </span>
    </Tooltip>
  </div>
);
