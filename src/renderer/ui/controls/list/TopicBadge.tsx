import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './TopicBadge.module.css';

/** The topic of an AI agent's result, in the colour that the agent gave it. */
export const TopicBadge = ({ children, color }: { children: ReactNode; color: string }) => (
  <span className={clsx(styles.badge, styles[color.toLowerCase()])}>{children}</span>
);
