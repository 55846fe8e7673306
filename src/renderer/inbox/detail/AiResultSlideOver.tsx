/*
 * Wraps an AI result in the common detail layout, with its headline, an AI badge and a back
 * button. Going back replaces the slide-over with the event's detail on its 'ci' tab, while Esc
 * hides it altogether.
 */
import type { ReactNode } from 'react';
import type { InboxEventIdentifier } from '@/renderer/data';
import { hideSlideover, setCurrentSlideover, useAppDispatch } from '@/renderer/store';
import { AiBadge, DetailPageLayout, SlideOverHeader, useHotkey, useIsDialogOpen } from '@/renderer/ui';
import styles from './AiResultSlideOver.module.css';

type AiResultSlideOverProps = {
  headline: string;
  subHeadline?: string;
  actions?: ReactNode;
  subHeader?: ReactNode;
  /** The event detail that the back button returns to. */
  detail: { inboxEventIdentifier: InboxEventIdentifier; contactId?: string; owner: string | null };
  children: ReactNode;
};

/** The frame of an AI result that has a slide-over of its own. */
export function AiResultSlideOver({ headline, detail, children, ...header }: AiResultSlideOverProps) {
  const dispatch = useAppDispatch();
  // Off while a dialog is open, so that an Esc meant for the dialog doesn't take the slide-over
  // away with it.
  useHotkey('esc', () => void dispatch(hideSlideover()), { enabled: !useIsDialogOpen() });
  const goBack = () =>
    dispatch(setCurrentSlideover({ type: 'inboxEventDetail', params: { ...detail, activeTab: 'ci' } }));
  const title = (
    <span className={styles.title}>
      {headline}
      <AiBadge />
    </span>
  );
  return (
    <DetailPageLayout header={<SlideOverHeader {...header} headline={title} onBackClick={goBack} />}>
      {children}
    </DetailPageLayout>
  );
}
