/*
 * Builds settings pages from three nested frames: a page, cards and sections. Heading levels
 * follow the nesting: the page uses `h2`, a card `h3`, and a section `h3` or, inside a card with a
 * heading, `h4`. The card passes that on through IsInCard, so a section need not be told where it
 * stands. Cards and sections look at their children first and leave out the box that would stay
 * empty.
 */
import clsx from 'clsx';
import { createContext, type ReactNode, use } from 'react';
import styles from './SettingsContainers.module.css';

type ContainerProps = {
  title?: ReactNode;
  badge?: ReactNode;
  description?: ReactNode;
  className?: string;
  children?: ReactNode;
};

/** Whether a card's heading stands above a section's. */
const IsInCard = createContext(false);

/** A bordered card with an optional heading above it; nothing without children. */
export function SettingsCard({
  title,
  badge,
  description,
  noPadding = false,
  className,
  children,
}: ContainerProps & { noPadding?: boolean }) {
  // The heading goes too, so a card whose parts are all switched off leaves no title behind.
  if (!hasContent(children)) return null;
  const card = <div className={clsx(styles.card, noPadding && styles.noPadding, className)}>{children}</div>;
  // Sections in such a card keep `h3`, as it has no heading above them.
  if (!title && !description) return card;
  return (
    <div className={styles.cardBlock}>
      {title && (
        <h3 className={styles.cardTitle}>
          {title} {badge}
        </h3>
      )}
      {description && <p className={styles.description}>{description}</p>}
      <IsInCard value>{card}</IsInCard>
    </div>
  );
}

/**
 * Looks into nested arrays: [false, [null]] and [] are empty, [false, 0] is not, since React draws
 * the 0. An element counts even if its component draws nothing.
 */
const hasContent = (children: ReactNode): boolean =>
  Array.isArray(children) ? children.some(hasContent) : children != null && typeof children !== 'boolean';

/**
 * Badge and description belong to the title and are not drawn without it.
 */
export function SettingsSection({ title, badge, description, className, children }: ContainerProps) {
  const Heading = use(IsInCard) ? 'h4' : 'h3';
  return (
    <section className={styles.section}>
      {title && (
        <header>
          <div className={styles.titleRow}>
            <Heading>{title}</Heading>
            {badge && <div>{badge}</div>}
          </div>
          {description && <p className={styles.description}>{description}</p>}
        </header>
      )}
      {hasContent(children) && <div className={className}>{children}</div>}
    </section>
  );
}

/** The frame of a settings page; hidden, title included, while its children draw nothing. */
export function SettingsPageFrame({
  title,
  badge,
  actions,
  description,
  className,
  containerClassName,
  children,
}: ContainerProps & { actions?: ReactNode; containerClassName?: string }) {
  return (
    <section className={clsx(styles.frame, containerClassName)}>
      <header>
        <div className={styles.frameTitle}>
          <h2 className={styles.titleRow}>
            {title}
            {badge}
          </h2>
          {actions && <div className={styles.actions}>{actions}</div>}
        </div>
        {description && <div className={styles.description}>{description}</div>}
      </header>
      <div className={clsx(styles.frameContent, className)}>{children}</div>
    </section>
  );
}
