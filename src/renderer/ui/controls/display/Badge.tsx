/*
 * Shows a label after an optional icon; type adds the style class of that name, and without it the
 * base style stands alone.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './Badge.module.css';

type BadgeProps = {
  label: ReactNode;
  type?: 'connected' | 'connecting' | 'disconnected' | 'error';
  icon?: ReactNode;
  className?: string;
};

export const Badge = ({ label, type, icon, className }: BadgeProps) => (
  <span className={clsx(styles.badge, type && styles[type], className)}>
    {icon}
    {label}
  </span>
);
