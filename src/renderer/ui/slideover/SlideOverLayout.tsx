/*
 * Renders the section that holds the open slide-over view and keeps it mounted while hidden, inert
 * so that nothing in it can be reached. Opening and closing pass the focus through the hand-over
 * hook, and the state of the last render decides whether the opening skips its transition.
 */
import clsx from 'clsx';
import { type ReactNode, useEffect, useRef } from 'react';
import { useDialogState } from '@/renderer/store';
import styles from './SlideOverLayout.module.css';
import { SLIDE_OVER_TITLE_ID } from './slideOverTitle';
import { useFocusHandOver } from './useFocusHandOver';

type SlideOverLayoutProps = {
  children: ReactNode;
  hide: boolean;
  classname?: string;
};

/** The column at the right edge of the main area. */
export function SlideOverLayout({ children, hide, classname }: SlideOverLayoutProps) {
  const isDialogOpen = useDialogState().currentDialog !== null;
  const section = useRef<HTMLElement>(null);
  const previous = useRef({ hide, isDialogOpen });
  useFocusHandOver(section, !hide);

  // A dialog that hands over to the slide-over shows it in place at once.
  const opensFromDialog = !hide && previous.current.hide && previous.current.isDialogOpen;
  // Runs after every render, so while rendering the ref still holds the values before. Going from
  // hidden with a dialog open to shown gives the instant class; the next render finds hide false
  // there and drops it.
  useEffect(() => {
    previous.current = { hide, isDialogOpen };
  });

  return (
    <section
      ref={section}
      tabIndex={-1}
      inert={hide}
      data-borrows-focus
      data-slide-over={hide ? 'hidden' : 'open'}
      aria-labelledby={SLIDE_OVER_TITLE_ID}
      className={clsx(styles.slideOver, hide && styles.hidden, opensFromDialog && styles.instant, classname)}
    >
      <div className={styles.content}>{children}</div>
    </section>
  );
}
