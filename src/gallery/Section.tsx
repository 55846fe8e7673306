import type { ReactNode } from 'react';
import styles from './Section.module.css';

export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <h2>{title}</h2>
    {children}
  </section>
);

/** Specimens side by side, with what they show in front when a label is given. */
export const Line = ({ label, children }: { label?: string; children: ReactNode }) => (
  <div className={styles.line}>
    {label && <span className={styles.label}>{label}</span>}
    {children}
  </div>
);

export const Half = ({ children }: { children: ReactNode }) => <div className={styles.half}>{children}</div>;
