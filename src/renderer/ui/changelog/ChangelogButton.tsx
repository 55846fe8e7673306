/*
 * Renders a button whose popover lists the changelog and, if there are any, the topics of feature
 * announcements. Two sources decide on the dot: entry ids kept in local storage, and announcements
 * that still count as new. Opening the popover marks both as seen, whether or not the user scrolls
 * through them. From the topics the user can go on to a dialog with all announcements, which
 * closes the popover.
 */
import clsx from 'clsx';
import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type FeatureAnnouncement, markFeatureAnnouncementSeen } from '@/renderer/core/announcements';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { Button } from '../controls/button/Button';
import { ButtonSize } from '../controls/button/buttonTypes';
import { ScrollContainer } from '../controls/display/ScrollContainer';
import { FloatingPopover } from '../controls/popover/FloatingPopover';
import { useLocalStorageState } from '../hooks/useLocalStorageState';
import styles from './ChangelogButton.module.css';
import { type ChangelogEntry, useChangelog } from './useChangelog';
import { useFeatureAnnouncements } from './useFeatureAnnouncements';

/** Shows what is new in the app, with a dot while some of it hasn't been seen. */
export function ChangelogButton() {
  const entries = useChangelog();
  const { allAnnouncements, newAnnouncements } = useFeatureAnnouncements();
  // Outlives a restart, as it is kept in local storage; on first use it is empty, so every entry
  // counts as unseen.
  const [seenIds, setSeenIds] = useLocalStorageState<string[]>('lastSeenChangelogItemsIds', []);
  const [isOpen, setIsOpen] = useState(false);
  // With entries 1 and 2 and only 1 stored, the dot shows; one new announcement is enough as well.
  const hasUnseen = newAnnouncements.length > 0 || entries.some(({ id }) => !seenIds.includes(id));

  function changeOpen(open: boolean) {
    setIsOpen(open);
    // Closing only updates the state; marking and tracking belong to the opening.
    if (!open) return;
    // Replaces the stored ids instead of adding to them, so ids of entries that have left the
    // changelog don't pile up.
    setSeenIds(entries.map(({ id }) => id));
    for (const { key } of newAnnouncements) markFeatureAnnouncementSeen(key);
    amplitudeTrack({ name: 'Changelog Opened' });
  }

  return (
    <FloatingPopover
      id="changelog"
      placement="top"
      offset={12}
      padding={12}
      ariaLabel={t(k.global_changelog_title)}
      popoverClassName={styles.panel}
      onOpen={changeOpen}
      renderTrigger={(setReference, triggerProps) => (
        <button
          type="button"
          ref={setReference}
          title={t(k.global_changelog_button_label)}
          aria-description={hasUnseen ? t(k.global_changelog_unseen_description) : undefined}
          className={clsx(styles.trigger, isOpen && styles.open)}
          {...triggerProps}
        >
          <Icons.Announcement size={20} />
          {hasUnseen && <span className={styles.dot} />}
        </button>
      )}
      content={(close) => (
        <>
          <h2 className={styles.title}>{t(k.global_changelog_title)}</h2>
          <ChangelogList entries={entries} />
          {allAnnouncements.length > 0 && (
            <AnnouncementTopics announcements={allAnnouncements} close={close} />
          )}
        </>
      )}
    />
  );
}

function ChangelogList({ entries }: { entries: ChangelogEntry[] }) {
  const scroller = useRef<HTMLDivElement>(null);

  // The list takes the focus, so that the arrow keys scroll it at once.
  useEffect(() => {
    const element = scroller.current;
    // The ref is filled by the time the effect runs; the check covers a scroller that hands out no
    // element.
    if (!element) return;
    // A plain element takes focus only with a tab index; role and label then tell a screen reader
    // what has been focused.
    element.tabIndex = 0;
    element.role = 'region';
    element.ariaLabel = t(k.global_changelog_title);
    // Focusing would otherwise let the browser scroll the surroundings to bring the list into
    // view.
    element.focus({ preventScroll: true });
  }, []);

  return (
    <ScrollContainer ref={scroller} gutter="only-when-needed" className={styles.scroller}>
      <ul className={styles.list}>
        {entries.length === 0 && <li className={styles.entry}>{t(k.global_changelog_emptyState_label)}</li>}
        {entries.map(({ id, content, formattedDate }) => (
          <li key={id} className={styles.entry}>
            <span className={styles.content}>{content}</span>
            <span className={styles.date}>{formattedDate}</span>
          </li>
        ))}
      </ul>
    </ScrollContainer>
  );
}

type AnnouncementTopicsProps = {
  announcements: FeatureAnnouncement[];
  close: () => void;
};

function AnnouncementTopics({ announcements, close }: AnnouncementTopicsProps) {
  const dispatch = useAppDispatch();

  function showAnnouncements() {
    // Asks for all announcements, not just the new ones, since opening the popover has already
    // marked those as seen.
    dispatch(showDialog({ type: 'intro', params: { announcements: 'all' } }));
    close();
  }

  return (
    <div className={styles.footer}>
      <p>{t(k.changelog_featureAnnouncement_text)}</p>
      <ul className={styles.topics}>
        {announcements.map(({ key, topic }) => (
          <li key={key}>{topic}</li>
        ))}
      </ul>
      <Button buttonSize={ButtonSize.SMALL} onClick={showAnnouncements}>
        {t(k.avatarMenu_button_showFeatureInfo_label)}
      </Button>
    </div>
  );
}
