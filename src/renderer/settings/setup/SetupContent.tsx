import DOMPurify from 'dompurify';
import { type ReactNode, useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import styles from './SetupContent.module.css';

type SetupContentLeftProps = {
  /** HTML: spans, of which the one with `data-highlight` stands out. */
  title: string;
  description?: string;
  children: ReactNode;
};

export function SetupContentLeft({ title, description, children }: SetupContentLeftProps) {
  const { pathname } = useLocation();
  const heading = useRef<HTMLHeadingElement>(null);
  // The button that led here is gone; keyboard and screen reader go on at the title.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new title or path is a new screen.
  useEffect(() => heading.current?.focus(), [title, pathname]);
  return (
    <div className={styles.left} data-setup-content-layout-left="">
      <div className={styles.column}>
        <header className={styles.header}>
          <h1
            ref={heading}
            tabIndex={-1}
            className={styles.title}
            // biome-ignore lint/security/noDangerouslySetInnerHtml: nothing but spans is left of it.
            dangerouslySetInnerHTML={{ __html: DOMPurify.sanitize(title, { ALLOWED_TAGS: ['span'] }) }}
          />
          {description && <p className={styles.description}>{description}</p>}
        </header>
        {children}
      </div>
    </div>
  );
}

/** Holds the screen's picture, which a narrow window does without. */
export const SetupContentRight = ({ children }: { children: ReactNode }) => (
  <div className={styles.right} aria-hidden="true">
    {children}
  </div>
);
