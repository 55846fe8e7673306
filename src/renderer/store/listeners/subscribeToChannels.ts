/*
 * Keeps the store in step with the account's channels, limited to those whose `members` array
 * contains the webuser. With every change the valid channels arrive as one list, which is filtered
 * by `hasZelPbx` unless a test account asks for all of them, and is then dispatched.
 */
import { collectionPaths } from '@/renderer/core/paths';
import { ChannelDocumentSchema } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { filterChannelsForPbx } from '../records/channels';
import type { AppDispatch } from '../rootReducer';
import { loadChannels } from '../slices/accountSlice';
import { subscribeToCollection } from './subscribeToCollection';

/** The channels that the webuser is a member of. */
export function subscribeToChannels(
  accountId: string,
  webuserId: string,
  hasZelPbx: boolean,
  isTestAccount: boolean,
  hasContactCenterAnalytics: boolean,
  dispatch: AppDispatch,
): () => void {
  return subscribeToCollection({
    path: collectionPaths.channels(accountId),
    options: { where: [{ field: 'members', operator: 'array-contains', value: webuserId }] },
    schema: ChannelDocumentSchema,
    describeInvalid: (id) => `Channel ${id} has invalid format.`,
    errorText: 'Could not subscribe to Channels in Firestore',
    onUpdate: (channels) => {
      // The local switch counts only on a test account and only as the exact string 'true'. It is
      // read anew with each update, so flipping it has no effect until the next one.
      const showsAll = isTestAccount && localStore.getItem('showAllChannels') === 'true';
      dispatch(
        loadChannels({
          channels: showsAll ? channels : filterChannelsForPbx(channels, hasZelPbx),
          hasContactCenterAnalytics,
        }),
      );
    },
  });
}
