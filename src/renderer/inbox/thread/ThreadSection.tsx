/*
 * Holds small building blocks for a thread's event: a titled section, a note viewer built on it
 * and a label for AI work. The viewer compares the note with a collapsed height and chooses its
 * classes by the result.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { RichText, useOverflowDetection } from '@/renderer/ui';
import styles from './ThreadSection.module.css';

type ThreadSectionProps = { headline: ReactNode; children?: ReactNode };

/** A small titled part of a thread's event. */
export const ThreadSection = ({ headline, children }: ThreadSectionProps) => (
  <section className={styles.section}>
    <h3 className={styles.headline}>{headline}</h3>
    {children}
  </section>
);

type ThreadNoteViewerProps = { headline: string; note: string; showFullNote?: boolean };

const COLLAPSED_HEIGHT = 196;

/** A long note is cut, and fades out. */
export function ThreadNoteViewer({ headline, note, showFullNote = false }: ThreadNoteViewerProps) {
  // With `showFullNote` the ref isn't attached, so the note goes unmeasured, and the collapsed
  // class is dropped as well.
  const { ref, isOverflowing } = useOverflowDetection(COLLAPSED_HEIGHT, [note]);
  return (
    <ThreadSection headline={headline}>
      <RichText
        ref={showFullNote ? undefined : ref}
        html={note}
        className={clsx(styles.note, !showFullNote && styles.collapsed, isOverflowing && styles.faded)}
      />
    </ThreadSection>
  );
}

/** Says what AI is working on. */
export const AiShineLabel = ({ label }: { label: string }) => <span className={styles.shine}>{label}</span>;
