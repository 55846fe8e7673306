/*
 * Subscribes once to a channel's member infos and shares them through a context. From these, one
 * hook builds the sorted rows and the other a mere count, both joining in the webusers from the
 * store. Components that call the hooks have to stand below the provider; elsewhere they get an
 * empty list.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { shallowEqual } from 'react-redux';
import {
  type ChannelMemberInfo,
  selectWebuser,
  subscribeToMemberInfos,
  useAccountFeatureFlags,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { buildMemberRows, type ChannelMemberView, countAvailableMembers } from './memberRows';

/**
 * One constant array, because a new one in each render would look like a change to the context and
 * to useMemo.
 */
const NO_MEMBERS: ChannelMemberInfo[] = [];
const MemberInfosContext = createContext(NO_MEMBERS);

/** Listens to a channel's members. A change reaches those who ask for them, and leaves the rest of the view alone. */
export function MemberInfosProvider({ channelId, children }: { channelId: string; children: ReactNode }) {
  const { masterSipId } = useCurrentUser();
  // The channel is kept with its members, so that after a switch the old channel's members aren't
  // shown under the new one.
  const [latest, setLatest] = useState<{ channelId: string; memberInfos: ChannelMemberInfo[] }>();
  // What subscribeToMemberInfos returns becomes the effect's cleanup, run when the user's id or
  // the channel changes and on unmounting.
  useEffect(
    () =>
      subscribeToMemberInfos(masterSipId, channelId, (memberInfos) => setLatest({ channelId, memberInfos })),
    [masterSipId, channelId],
  );
  const memberInfos = latest?.channelId === channelId ? latest.memberInfos : NO_MEMBERS;
  return <MemberInfosContext value={memberInfos}>{children}</MemberInfosContext>;
}

export function useMemberRows(): ChannelMemberView[] {
  const memberInfos = useContext(MemberInfosContext);
  const user = useCurrentUser();
  const hasZelPbx = !!useAccountFeatureFlags().hasZelPbx;
  // flatMap drops members without a webuser and makes a new array each time; shallowEqual compares
  // its entries, so unrelated store changes don't rebuild the rows.
  const webusers = useAppSelector(
    (state) => memberInfos.flatMap(({ id }) => selectWebuser(state, id) ?? []),
    shallowEqual,
  );
  return useMemo(
    () => buildMemberRows(memberInfos, webusers, user, hasZelPbx),
    [memberInfos, webusers, user, hasZelPbx],
  );
}

export function useAvailableCount(): number {
  const memberInfos = useContext(MemberInfosContext);
  // The selector yields a number, so a store change that leaves the count as it was causes no
  // render.
  return useAppSelector((state) =>
    countAvailableMembers(
      memberInfos,
      (id) => selectWebuser(state, id),
      !!state.accountFeatureFlags.hasZelPbx,
    ),
  );
}
