/*
 * Sets out a page as a header, a body and an optional footer. Only the children are placed in the
 * ScrollContainer, so the header and the footer do not scroll away with them.
 */
import type { ReactNode } from 'react';
import { ScrollContainer } from '../controls/display/ScrollContainer';
import styles from './DetailPageLayout.module.css';

type DetailPageLayoutProps = {
  header: ReactNode;
  children: ReactNode;
  footer?: ReactNode;
};

export function DetailPageLayout({ header, children, footer }: DetailPageLayoutProps) {
  return (
    <div className={styles.layout} data-detail-page-layout>
      <div className={styles.header}>{header}</div>
      <ScrollContainer gutter="only-when-needed" className={styles.body}>
        {children}
      </ScrollContainer>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
}
