import type { ReactNode } from 'react';
import { SettingsSection } from '@/renderer/ui';
import styles from './SwitchList.module.css';

/** A titled section of switches, one below the other. */
export const SwitchList = ({ title, children }: { title: string; children: ReactNode }) => (
  <SettingsSection title={title} className={styles.list}>
    {children}
  </SettingsSection>
);
