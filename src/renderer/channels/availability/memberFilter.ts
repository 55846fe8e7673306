import { k, t } from '@/i18n';
import { getPresenceStatusLabel } from '@/renderer/ui';
import type { ChannelMemberView } from './memberRows';

/** The filters in the order of their buttons, with their names in the analytics. */
export const MEMBER_FILTERS = {
  ALL: 'All',
  ONLINE: 'Online',
  RINGING: 'Ringing',
  BUSY: 'Busy',
  FOLLOW_UP: 'Follow Up',
  DND: 'Do Not Disturb',
  LOGGED_OUT: 'Logged Out',
  OFFLINE: 'Offline',
} as const;
export type MemberFilter = keyof typeof MEMBER_FILTERS;

export const memberFilterStatuses = Object.keys(MEMBER_FILTERS) as MemberFilter[];

type Member = Pick<ChannelMemberView, 'dialedIn' | 'status'>;

/** Who has left only their personal channel still takes this one's calls. */
function getEffectiveMemberStatus({ dialedIn, status }: Member): string {
  if (!dialedIn) return 'LOGGED_OUT';
  return status === 'PERSONALLY_NOT_AVAILABLE' ? 'ONLINE' : status;
}

export const memberMatchesStatusFilter = (member: Member, filters: readonly string[]): boolean =>
  filters.includes('ALL') || filters.includes(getEffectiveMemberStatus(member));

/** What is stored may be anything. No choice means all. */
export function toMemberFilters(choice: unknown): MemberFilter[] {
  const filters = Array.isArray(choice) ? choice.filter((value) => memberFilterStatuses.includes(value)) : [];
  return filters.length > 0 ? filters : ['ALL'];
}

export function toggleMemberStatusFilter(value: MemberFilter, current: MemberFilter[]): MemberFilter[] {
  if (value === 'ALL') return ['ALL'];
  const others = current.filter((filter) => filter !== value && filter !== 'ALL');
  return toMemberFilters(current.includes(value) ? others : [...others, value]);
}

export function getMemberFilterLabel(value: MemberFilter): string {
  if (value === 'ALL') return t(k.contactCenter_memberFilter_all_label);
  if (value === 'LOGGED_OUT') return t(k.global_description_dialedOut);
  return getPresenceStatusLabel(value) ?? value;
}
