import {
  subscribeToOwnMemberInfos,
  useAccountFeatureFlags,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { useFeed } from '../feeds/useFeed';

/** Keeps the store current on which channels' calls reach the user, and this app. */
export function useOwnMemberInfos(): void {
  const { id: userId, webUserId, masterSipId } = useCurrentUser();
  const dispatch = useAppDispatch();
  // A change of PBX clears what the store knows, and the listener tells changes only.
  const { hasZelPbx } = useAccountFeatureFlags();
  const extensionName = useAppSelector(({ extensions }) => extensions.appExtension?.username ?? '');
  useFeed(
    () => subscribeToOwnMemberInfos(dispatch, webUserId, masterSipId, extensionName),
    [userId, webUserId, masterSipId, extensionName, hasZelPbx],
  );
}
