/*
 * Shows the translated beta label as a badge in one style.
 */
import { k, t } from '@/i18n';
import { Badge } from '@/renderer/ui';
import styles from './BetaBadge.module.css';

export const BetaBadge = () => (
  <Badge label={t(k.inboxEventDetail_beta_subheadline)} className={styles.beta} />
);
