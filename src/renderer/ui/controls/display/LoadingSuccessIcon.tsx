import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { Spinner } from '../spinner/Spinner';
import styles from './LoadingSuccessIcon.module.css';

type LoadingSuccessIconProps = {
  icon: ReactNode;
  isLoading: boolean;
  isSuccessful: boolean;
  size?: 'medium' | 'small';
};

/** An icon that gives way to a spinner, then to a check mark. */
export function LoadingSuccessIcon({
  icon,
  isLoading,
  isSuccessful,
  size = 'medium',
}: LoadingSuccessIconProps) {
  const pixels = size === 'medium' ? 16 : 12;
  const state = isLoading ? 'loading' : isSuccessful ? 'success' : 'idle';
  return (
    // The key starts the fade anew for each state.
    <span key={state} className={styles.box} style={{ width: pixels, height: pixels }}>
      {state === 'loading' && <Spinner size={size} />}
      {state === 'success' && <Icons.Check size={pixels} />}
      {state === 'idle' && icon}
    </span>
  );
}
