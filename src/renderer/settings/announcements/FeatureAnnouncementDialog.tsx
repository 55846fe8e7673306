/*
 * Leads through feature announcements in a dialog and records which ones have been seen. The
 * dialog picks the list, new or complete, and Steps walks through it with an index of its own.
 * Going on, finishing and the close button mark the current announcement as seen; going back and
 * "show later" don't. If there turns out to be nothing to show, the dialog closes itself.
 */
import clsx from 'clsx';
import { useEffect, useEffectEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { type FeatureAnnouncement, markFeatureAnnouncementSeen } from '@/renderer/core/announcements';
import { showDialog, useAppDispatch, useDialogState } from '@/renderer/store';
import {
  Button,
  ButtonType,
  CloseButton,
  DialogShell,
  type DialogViewProps,
  ScrollContainer,
  useDialogTitleId,
  useFeatureAnnouncements,
  useSearchParams,
  useTheme,
} from '@/renderer/ui';
import styles from './FeatureAnnouncementDialog.module.css';
import { renderAnnouncementRichText } from './renderAnnouncementRichText';

/** Presents the announcements step by step: the new ones, or all when asked to or when none is new. */
export function FeatureAnnouncementDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  const { allAnnouncements, newAnnouncements, hasNone } = useFeatureAnnouncements();
  // Both conditions are needed: a link asking for the new ones while none is new would otherwise
  // lead to an empty dialog.
  const isOnlyNews = useSearchParams().get('announcements') === 'new' && newAnnouncements.length > 0;
  // Always calls the latest closeDialog without making it a dependency, so the effect runs when
  // hasNone changes and not whenever the parent passes a new function.
  const leave = useEffectEvent(closeDialog);
  useEffect(() => {
    if (hasNone) leave();
  }, [hasNone]);
  return (
    <DialogShell type="intro" animatingOut={isAnimatingOut === 'intro'}>
      <div className={styles.frame}>
        <HiddenTitle />
        <Steps announcements={isOnlyNews ? newAnnouncements : allAnnouncements} closeDialog={closeDialog} />
      </div>
    </DialogShell>
  );
}

const HiddenTitle = () => (
  <h2 id={useDialogTitleId()} className="sr-only">
    {t(k.dialog_intro_ariaLabel)}
  </h2>
);

type StepsProps = DialogViewProps & {
  announcements: FeatureAnnouncement[];
};

function Steps({ announcements, closeDialog }: StepsProps) {
  const dispatch = useAppDispatch();
  const [index, setIndex] = useState(0);
  const current = announcements[index];
  // An empty list has no current step and renders nothing. The check comes after the hooks,
  // because their number mustn't differ between renders. The functions below need current! since
  // TypeScript doesn't carry the check into function declarations.
  if (!current) return null;
  const isLast = index === announcements.length - 1;

  // Marks just the step on display. Closing at the second of four leaves the third and fourth
  // unseen; the first was marked on the way.
  function finish() {
    markFeatureAnnouncementSeen(current!.key);
    closeDialog();
  }

  function goOn() {
    if (!isLast) {
      markFeatureAnnouncementSeen(current!.key);
      setIndex(index + 1);
      return;
    }
    // Closing comes before the request for the favorites dialog. That request is made here and not
    // in finish, so the close button doesn't open it.
    finish();
    if (current!.key === 'showing-favorites') dispatch(showDialog({ type: 'favorites' }));
  }

  // The scroller is keyed by announcement and thus built anew at each step, so a text starts at
  // its top even if the one before was scrolled down. On the first step the left button means
  // "later" and calls closeDialog directly, leaving the announcement unseen.
  return (
    <>
      <div className={styles.column}>
        <div className={styles.text} aria-live="polite">
          <ScrollContainer key={current.key} gutter="only-when-needed" className={styles.scroller}>
            {renderAnnouncementRichText(current.mainContent)}
          </ScrollContainer>
        </div>
        {announcements.length > 1 && <StepMarkers count={announcements.length} index={index} />}
        <footer className={styles.footer}>
          <Button buttonType={ButtonType.QUIET} onClick={index > 0 ? () => setIndex(index - 1) : closeDialog}>
            {t(index > 0 ? k.global_button_back_label : k.global_button_showLater_label)}
          </Button>
          <Button buttonType={ButtonType.PRIMARY} onClick={goOn}>
            {isLast ? current.buttonLabel || t(k.global_button_done_label) : t(k.global_button_next_label)}
          </Button>
        </footer>
      </div>
      <Picture announcement={current} />
      <span className={styles.close}>
        <CloseButton onClick={finish} />
      </span>
    </>
  );
}

/**
 * The markers are one image to a screen reader, with the position as its label: index 1 of 3 reads
 * "2 / 3".
 */
const StepMarkers = ({ count, index }: { count: number; index: number }) => (
  <div role="img" aria-label={`${index + 1} / ${count}`} className={styles.markers}>
    {Array.from({ length: count }, (_, step) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a marker is nothing but its place.
      <span key={step} className={clsx(styles.marker, step === index && styles.active)} />
    ))}
  </div>
);

function Picture({ announcement }: { announcement: FeatureAnnouncement }) {
  const { imageDarkMode, imageLightMode } = announcement;
  const image = useTheme() === 'dark' ? imageDarkMode : imageLightMode;
  // The frame stays even without a picture for the theme. The key gives each announcement an img
  // element of its own, so the previous picture doesn't linger while the next one loads.
  return (
    <div className={styles.picture}>
      {/* The address has no scheme of its own and takes the page's. */}
      {image && <img key={announcement.key} src={image.fields.file.url} alt="" />}
    </div>
  );
}
