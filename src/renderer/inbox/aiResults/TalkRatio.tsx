/*
 * Draws how the talking time is split between the speakers, as a bar of coloured shares with a
 * legend below. The shares arrive already calculated and sorted, and bar and legend walk the same
 * list, so their order matches. Names come from the contact for the remote side and from the event
 * owner for the other.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { SpeakerType } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { SlideOverSection } from '@/renderer/ui';
import { useEventOwner } from '../detail/useEventOwner';
import type { SpeakerTime } from './getTalkRatio';
import styles from './TalkRatio.module.css';

type TalkRatioProps = { speakers: SpeakerTime[]; contact: ContactRecord | null; ownerId: string | null };

/**
 * Speakers are strings here because they were collected as map keys, so the enum value is
 * converted before comparing.
 */
const isRemote = (speaker: string) => speaker === String(SpeakerType.REMOTE);

export function TalkRatio({ speakers, contact, ownerId }: TalkRatioProps) {
  const isOwnCall = useCurrentUser().webUserId === ownerId;
  const owner = useEventOwner(ownerId);
  const remoteLabel = contact
    ? getContactDisplayName(contact).title
    : t(k.callDetail_conversationShare_interlocutor);
  // Stays undefined while no owner is found; the legend then shows the mark without a name.
  const userLabel = isOwnCall ? t(k.callDetail_conversationShare_userLabel) : owner?.name;
  // Widths use the exact percentages and only the labels are rounded, so labels may not add up to
  // 100: 62.5 and 37.5 read 63% and 38%.
  return (
    <SlideOverSection headline={t(k.callDetail_conversationShare_title)} className={styles.ratio}>
      <div className={styles.bar}>
        {speakers.map(({ speaker, timePercentage }) => (
          <span
            key={speaker}
            className={clsx(styles.share, isRemote(speaker) && styles.remote)}
            style={{ width: `${timePercentage}%` }}
          >
            {Math.round(timePercentage)}%
          </span>
        ))}
      </div>
      <ul className={styles.legend}>
        {speakers.map(({ speaker }) => (
          <li key={speaker}>
            <span className={clsx(styles.mark, isRemote(speaker) && styles.remote)} />
            <span className={styles.name}>{isRemote(speaker) ? remoteLabel : userLabel}</span>
          </li>
        ))}
      </ul>
    </SlideOverSection>
  );
}
