/*
 * Listens to the user's own member infos across all channels of the account and turns each single
 * change into store updates. Every sign-in starts the listener afresh, replacing the one before.
 * Each change is then checked, matched to its channel, logged and, unless it is a removal,
 * reported as a login or logout. With an app extension given, it also records whether that
 * extension is among the channel's endpoints.
 */
import { onAuthStateChanged } from 'firebase/auth';
import type { DocumentChange } from 'firebase/firestore';
import { getCloudAuth, loadDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { keepListening } from '@/renderer/core/waiting';
import { ChannelCollection, MemberInfoDocumentSchema } from '@/renderer/data';
import { reportChannelDialIn } from '../documents/dialIn';
import type { AppDispatch, RootState } from '../rootReducer';
import { setAppExtensionActive } from '../slices/accountSlice';

/**
 * Follows in which channels the user is logged in. It needs to know what exactly has changed, in all channels at
 * once, so the page listens itself.
 */
export function subscribeToOwnMemberInfos(
  dispatch: AppDispatch,
  webuserId: string,
  accountId: string,
  appExtensionUserName?: string,
): () => void {
  const logFailure = (error: unknown) =>
    console.error(
      `Could not subscribe to channel member-info for webuser ${webuserId} for account ${accountId} in Firestore`,
      error,
    );
  // Shared by the stop function and `listen`, which may still be waiting for the database when the
  // caller stops.
  let isStopped = false;
  let stopListening: (() => void) | undefined;
  const listen = async () => {
    const { collectionGroup, getDatabase, onSnapshot, query, where } = await loadDatabase();
    // Without this check, a stop during the wait above would be followed by a listener that nobody
    // ends.
    if (isStopped) return;
    const own = query(
      collectionGroup(getDatabase(), ChannelCollection.MEMBER_INFOS),
      where('accountId', '==', accountId),
      where('webuserId', '==', webuserId),
    );
    // A second sign-in gets here with the earlier listener still held; ending it first keeps
    // changes from being handled twice.
    stopListening?.();
    stopListening = keepListening((succeed, fail) =>
      onSnapshot(
        own,
        (snapshot) => {
          // The first snapshot reports each existing document as added, so the current state of
          // all channels passes through here once at the start.
          succeed();
          for (const change of snapshot.docChanges()) dispatch(followChange(change, appExtensionUserName));
        },
        (error) => {
          logFailure(error);
          fail();
        },
      ),
    );
  };
  // The database ends a listener for good with the cloud login, even if the next login follows at once.
  const stopFollowing = onAuthStateChanged(getCloudAuth(), (user) => {
    // The callback also runs on sign-out, with null, when there is nothing to listen as.
    if (user) listen().catch(logFailure);
  });
  return () => {
    // Set first, so that a `listen` still under way gives up. The auth listener goes next, as it
    // could start another one.
    isStopped = true;
    stopFollowing();
    stopListening?.();
  };
}

/**
 * Builds a thunk, because the channel's name has to be looked up in the state at the time of the
 * change.
 */
const followChange =
  ({ type, doc }: DocumentChange, appExtensionUserName: string | undefined) =>
  (dispatch: AppDispatch, getState: () => RootState): void => {
    const { data, error } = MemberInfoDocumentSchema.safeParse(doc.data());
    // The first parent is the collection and the second the document that holds it: for
    // `channels/c1/infos/w1` this gives `c1`. A collection at the root has no such document, hence
    // the `?.`.
    const channelId = doc.ref.parent.parent?.id;
    if (!data || !channelId) {
      schemaLogger.warn(
        data ? 'ChannelId not found in member info' : `MemberInfo ${doc.id} has invalid format.`,
        error,
      );
      return;
    }
    const { webuserId, dialedIn, endpointIds = [] } = data;
    const { channels } = getState().account;
    // The channels come from a listener of their own and may not be loaded yet; the name is only
    // for the log, so a '?' will do.
    const name = channels.find(({ id }) => id === channelId)?.getName() ?? '?';
    const change = dialedIn ? 'logged in' : 'logged out';
    const event = type === 'removed' ? 'user was removed from channel' : change;
    appLogger.info(`Channel: name="${name}", ${event}, channel-id="${channelId}"`);
    // A removed document still carries its last data, where `dialedIn` may be true, so going on
    // could report a login to a channel the user has just left.
    if (type === 'removed') return;
    reportChannelDialIn(dispatch, webuserId, channelId, dialedIn);
    if (!appExtensionUserName) return;
    // Without `endpointIds` in the document the list is empty, which makes the extension inactive.
    const isAppExtensionActive = endpointIds.includes(appExtensionUserName);
    dispatch(setAppExtensionActive({ channelId, isAppExtensionActive }));
  };
