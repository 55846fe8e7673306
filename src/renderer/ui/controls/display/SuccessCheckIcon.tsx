/*
 * Keeps the icon and the check mark both rendered; success only sets data-success on the box,
 * which leaves the change between them to the stylesheet.
 */
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import styles from './SuccessCheckIcon.module.css';

type SuccessCheckIconProps = {
  icon: ReactNode;
  isSuccess: boolean;
  size?: 'medium' | 'small' | 'micro';
};

/** An icon that turns into a check mark. */
export function SuccessCheckIcon({ icon, isSuccess, size = 'medium' }: SuccessCheckIconProps) {
  // 'small' and 'micro' share 16 pixels; the check mark gets the same size as the box.
  const pixels = size === 'medium' ? 20 : 16;
  return (
    <span
      className={styles.box}
      style={{ width: pixels, height: pixels }}
      data-success={isSuccess || undefined}
    >
      <span className={styles.icon}>{icon}</span>
      <Icons.Check size={pixels} className={styles.check} />
    </span>
  );
}
