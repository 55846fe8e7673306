/*
 * Shows what is left of a quota as a headline and a bar, above a button for the upsell. It is
 * worked out from the props on each render. With nothing left, the headline names the first of
 * next month instead of a number, and the button becomes the primary one.
 */
import clsx from 'clsx';
import { type CSSProperties, useId } from 'react';
import { k, t } from '@/i18n';
import { Button, ButtonSize, ButtonType } from '@/renderer/ui';
import styles from './AiQuotaBanner.module.css';

/** More segments than these would be narrower than their gaps. */
const MAX_SEPARATE_SEGMENTS = 50;

type AiQuotaBannerProps = { total: number; used: number; locale: string; onUpsell: () => void };

/** How many AI-powered conversations are left this month. */
export function AiQuotaBanner({ total, used, locale, onUpsell }: AiQuotaBannerProps) {
  const headlineId = useId();
  // More can be used than the total: 12 of 10 gives 0, not -2.
  const left = Math.max(0, total - used);
  // A total of 0 also counts as exhausted. For that case `--total` is kept at 1 or more below.
  const isExhausted = left === 0;
  return (
    <div className={clsx(styles.banner, isExhausted && styles.exhausted)}>
      <p id={headlineId} className={styles.headline}>
        {isExhausted
          ? t(k.settingsBoosts_banner_boostsExhausted_headline, formatFirstOfNextMonth(locale))
          : t(k.settingsBoosts_banner_available_headline, String(left))}
      </p>
      <div
        role="progressbar"
        aria-labelledby={headlineId}
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={left}
        className={clsx(styles.bar, total <= MAX_SEPARATE_SEGMENTS && styles.segmented)}
        style={{ '--total': Math.max(1, total), '--left': left } as CSSProperties}
      />
      <Button
        buttonSize={ButtonSize.SMALL}
        buttonType={isExhausted ? ButtonType.PRIMARY : ButtonType.DEFAULT}
        onClick={onUpsell}
      >
        {t(k.settingsBoosts_banner_upsell_action_label)}
      </Button>
    </div>
  );
}

function formatFirstOfNextMonth(locale: string): string {
  const today = new Date();
  // Month 12 rolls over, so in December this is 1 January of the next year. The date follows the
  // device's time zone.
  const first = new Date(today.getFullYear(), today.getMonth() + 1, 1);
  return first.toLocaleDateString(locale, { day: 'numeric', month: 'long' });
}
