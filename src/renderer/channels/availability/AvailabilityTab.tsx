/*
 * Lists a channel's members and, for a contact center, puts the service level above them and
 * filter buttons before the list. Member rows come from the context of MemberInfosProvider, which
 * therefore has to stand above this tab. The chosen filters are kept in local storage for each
 * channel, pass through toMemberFilters on reading, and decide which rows reach MemberList. Both
 * kinds of list scroll in the tab's one container.
 */
import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type Channel, useCurrentUser } from '@/renderer/store';
import { ScrollContainer, useLocalStorageState } from '@/renderer/ui';
import { ServiceLevelSection } from '../statistics/ServiceLevelSection';
import { useHasContactCenterAnalytics } from '../useHasContactCenterAnalytics';
import styles from './AvailabilityTab.module.css';
import { useMemberRows } from './MemberInfosProvider';
import { MemberList } from './MemberList';
import {
  getMemberFilterLabel,
  MEMBER_FILTERS,
  type MemberFilter,
  memberFilterStatuses,
  memberMatchesStatusFilter,
  toggleMemberStatusFilter,
  toMemberFilters,
} from './memberFilter';

/**
 * Ties the filter buttons to the list they control, for assistive technology.
 */
const LIST_ID = 'contact-center-member-list';

/** Who can take the channel's calls, and for a contact center how its queue is doing. */
export function AvailabilityTab({ channel }: { channel: Channel }) {
  // State instead of a ref: the element is null in the first render, and setting it renders again
  // so that the virtualized list receives it.
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const isContactCenter = useHasContactCenterAnalytics([channel]);
  const channelId = channel.id;

  // Reports a view on mounting and again when the channel changes, but not on other renders.
  useEffect(() => {
    if (!isContactCenter) return;
    amplitudeTrack({ name: 'Contact Center View Opened', properties: { channel_id: channelId } });
  }, [isContactCenter, channelId]);

  return (
    <ScrollContainer ref={setScroller} gutter="only-when-needed" className={styles.scroller}>
      <div className={styles.content}>
        {isContactCenter && <ServiceLevelSection channelId={channelId} />}
        {isContactCenter ? (
          <FilterableMemberList channelId={channelId} scroller={scroller} />
        ) : (
          <AllMembers scroller={scroller} />
        )}
      </div>
    </ScrollContainer>
  );
}

type ListProps = { scroller: HTMLElement | null };

/**
 * A component of its own, so that the tab itself doesn't subscribe to the member rows.
 */
const AllMembers = ({ scroller }: ListProps) => <MemberList members={useMemberRows()} scroller={scroller} />;

function FilterableMemberList({ channelId, scroller }: ListProps & { channelId: string }) {
  const members = useMemberRows();
  // Typed as unknown because storage may hold a damaged or outdated value; the key contains the
  // channel, so each keeps its own choice.
  const [stored, store] = useLocalStorageState<unknown>(
    `contact-center-member-filter-status-${channelId}`,
    null,
  );
  // With no members there are neither buttons nor an empty state. It stands after the hooks, which
  // must run in every render.
  if (members.length === 0) return null;

  const filters = toMemberFilters(stored);
  // Used for the list with all chosen filters and for each button with its own filter alone. The
  // number on a button thus doesn't depend on what is chosen: with DND pressed, the button for
  // ONLINE still counts those online.
  const matching = (choice: MemberFilter[]) =>
    members.filter((each) => memberMatchesStatusFilter(each, choice));
  const shown = matching(filters);

  function toggle(value: MemberFilter) {
    // From ['ONLINE'], DND gives ['ONLINE', 'DND']; switching off the last filter gives ['ALL'],
    // so the stored choice isn't empty.
    const choice = toggleMemberStatusFilter(value, filters);
    store(choice);
    // Sends the fixed English names, not the translated labels, so reports don't vary with the
    // language.
    amplitudeTrack({
      name: 'Contact Center Member Filter Changed',
      properties: { contact_center_member_filter: choice.map((filter) => MEMBER_FILTERS[filter]) },
    });
    amplitudeTrack({
      name: 'Contact Center Used',
      properties: { channel_id: channelId, action: 'member_filter_changed' },
    });
  }

  return (
    <>
      <fieldset className={styles.filters} aria-label={t(k.contactCenter_memberFilter_group_label)}>
        {memberFilterStatuses.map((value) => (
          <button
            key={value}
            type="button"
            className={styles.filter}
            aria-pressed={filters.includes(value)}
            aria-controls={LIST_ID}
            onClick={() => toggle(value)}
          >
            {`${getMemberFilterLabel(value)} [${matching([value]).length}]`}
          </button>
        ))}
      </fieldset>
      <div id={LIST_ID}>
        {shown.length > 0 ? (
          <MemberList members={shown} scroller={scroller} showRelativeTime />
        ) : (
          <MemberFilterEmptyState filters={filters} />
        )}
      </div>
    </>
  );
}

/**
 * Appears only for a narrower choice than ALL, since ALL matches every member and an empty channel
 * has returned earlier.
 */
function MemberFilterEmptyState({ filters }: { filters: MemberFilter[] }) {
  // Joins the labels with "or" in the user's language, as a member needs to match just one of the
  // filters.
  const list = new Intl.ListFormat(useCurrentUser().getLocale(), { type: 'disjunction' });
  const labels = list.format(filters.map((filter) => `"${getMemberFilterLabel(filter)}"`));
  return (
    <p className={styles.empty} role="status">
      {t(k.contactCenter_memberFilter_emptyState_label, labels)}
    </p>
  );
}
