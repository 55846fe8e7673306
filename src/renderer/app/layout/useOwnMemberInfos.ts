import { subscribeToOwnMemberInfos, useAppDispatch, useAppSelector, useCurrentUser } from '@/renderer/store';
import { useFeed } from '../feeds/useFeed';

/** Keeps the store current on which channels' calls reach the user, and this app. */
export function useOwnMemberInfos(): void {
  const { id: userId, webUserId, masterSipId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const extensionName = useAppSelector(({ extensions }) => extensions.appExtension?.username ?? '');
  useFeed(
    () => subscribeToOwnMemberInfos(dispatch, webUserId, masterSipId, extensionName),
    [userId, webUserId, masterSipId, extensionName],
  );
}
