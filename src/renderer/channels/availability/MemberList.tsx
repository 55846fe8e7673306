/*
 * Draws channel members as a virtualized list whose rows open a contact's details or start a call
 * or transfer. MemberList computes which rows are near the visible part; each row then looks up
 * its own contact by the member's id. Badge and label are both derived from presence together with
 * being dialed in, so that someone who is online but dialed out doesn't look reachable.
 */
import { useVirtualizer } from '@tanstack/react-virtual';
import { memo, useRef } from 'react';
import { k, t } from '@/i18n';
import { useContactById } from '@/renderer/contacts/useContactById';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { formatPersonName } from '@/renderer/core/crm/contactNames';
import { getColleagueId } from '@/renderer/core/crm/contactRecord';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { within } from '@/renderer/core/waiting';
import { setCurrentSlideover, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { Avatar, CallSplitButton, PresenceStatusLabel, useIsMounted } from '@/renderer/ui';
import { PersonSummary } from '../PersonSummary';
import styles from './MemberList.module.css';
import type { ChannelMemberView } from './memberRows';

/**
 * Serves as estimate, as height and as step between rows, so it has to agree with the real height:
 * the row with index 2 starts at 104.
 */
const ROW_HEIGHT_PX = 52;
/** A detail that opens later than this would surprise whoever has clicked. */
const LOOKUP_LIMIT_MS = 5000;

type MemberListProps = {
  members: ChannelMemberView[];
  /** The positioned element that the list scrolls in, perhaps below other content. */
  scroller: HTMLElement | null;
  showRelativeTime?: boolean;
};

/** Each row asks for its colleague's numbers, so only those in sight are drawn. */
export function MemberList({ members, scroller, showRelativeTime = false }: MemberListProps) {
  const list = useRef<HTMLUListElement>(null);
  // How far the list begins below the scroller's top. In the first render there is no element yet
  // and 0 stands in.
  const scrollMargin = list.current?.offsetTop ?? 0;
  // Without the margin, content above the list would shift the range, and the wrong rows would be
  // drawn.
  const virtualizer = useVirtualizer({
    count: members.length,
    getScrollElement: () => scroller,
    estimateSize: () => ROW_HEIGHT_PX,
    scrollMargin,
    overscan: 8,
  });
  return (
    <ul ref={list} className={styles.list} style={{ height: virtualizer.getTotalSize() }}>
      {virtualizer.getVirtualItems().map(({ index }) => (
        <li
          key={members[index]!.id}
          className={styles.row}
          style={{ top: index * ROW_HEIGHT_PX, height: ROW_HEIGHT_PX }}
          aria-posinset={index + 1}
          aria-setsize={members.length}
        >
          <ChannelMemberRow {...members[index]!} showRelativeTime={showRelativeTime} />
        </li>
      ))}
    </ul>
  );
}

type ChannelMemberRowProps = ChannelMemberView & { showRelativeTime: boolean };

/**
 * The member is spread into single props, so memo compares field by field and a rebuilt row object
 * with the same values isn't drawn again.
 */
const ChannelMemberRow = memo(function ChannelMemberRow(member: ChannelMemberRowProps) {
  const dispatch = useAppDispatch();
  const region = useCurrentUser().getPhoneNumberRegion();
  const { contact, reload } = useContactById(getColleagueId(member.id));
  const isMounted = useIsMounted();
  const { dialType, dial, offer } = useDialOrTransfer('');
  const name = formatPersonName(member.firstName, member.lastName);
  // Used in the transfer tooltip: a colleague without a name is called by their first phone
  // number, in the format of the user's region.
  const displayName = name || localizePhoneNumber(contact?.phoneNumbers[0]?.e164 ?? '', region);

  // Uses the contact at hand, or loads it and gives up with null after the limit.
  async function showContact() {
    const found = contact ?? (await within(LOOKUP_LIMIT_MS, reload(), () => null));
    // A row scrolled out of sight is unmounted, so a lookup that ends after that opens nothing.
    if (!found || !isMounted()) return;
    amplitudeTrack({ name: 'Inbox Tab Contact Clicked', properties: { tab: 'availability' } });
    dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact: found } }));
  }

  return (
    <>
      <button type="button" className={styles.member} onClick={showContact}>
        <PersonSummary
          name={name}
          statusNote={member.statusNote}
          avatar={
            <Avatar
              type="contact"
              size="small"
              name={name}
              src={member.avatarUrl}
              status={getBadgeStatus(member)}
              dimmed={!member.dialedIn}
            />
          }
        >
          <MemberStatusLabel {...member} />
        </PersonSummary>
      </button>
      <CallSplitButton
        {...offer(contact)}
        buttonSize="small"
        tooltip={
          dialType === 'transfer' ? t(k.global_callButton_transfer_tooltip_label, displayName) : undefined
        }
        onClick={(number) => dial(dialType, number, contact, 'Availability')}
      />
    </>
  );
});

/**
 * These are shown as they are, dialed in or not, as none of them promises that the member can be
 * reached.
 */
const UNAVAILABLE_STATUSES = ['DND', 'FOLLOW_UP', 'RINGING', 'BUSY', 'OFFLINE'];

/** The green dot promises that the channel's calls reach the member. */
function getBadgeStatus({ status, dialedIn }: ChannelMemberView): string {
  // DND stays DND even when dialed out, while ONLINE when dialed out becomes UNKNOWN, and so does
  // PERSONALLY_NOT_AVAILABLE in either case.
  return UNAVAILABLE_STATUSES.includes(status) || (status === 'ONLINE' && dialedIn) ? status : 'UNKNOWN';
}

function MemberStatusLabel(member: ChannelMemberRowProps) {
  // Comes first, because being dialed out outweighs any presence in the text.
  if (!member.dialedIn) {
    // The stored times are those of the presence, not of the logging out.
    return <PresenceStatusLabel status={member.status} text={t(k.global_description_dialedOut)} />;
  }
  // Has to precede the last check, where the badge of this status is UNKNOWN and the label would
  // vanish.
  if (member.status === 'PERSONALLY_NOT_AVAILABLE') {
    return <PresenceStatusLabel {...member} text={t(k.channel_zelPbxStatus_label_availableInChannel)} />;
  }
  // For a status without a badge of its own the result is false, which React renders as nothing.
  return getBadgeStatus(member) !== 'UNKNOWN' && <PresenceStatusLabel {...member} />;
}
