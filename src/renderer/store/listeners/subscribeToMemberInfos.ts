/*
 * Hands the caller the valid member infos of one channel with every change, each with its
 * webuser's id.
 */
import { collectionPaths } from '@/renderer/core/paths';
import { type MemberInfoDocument, MemberInfoDocumentSchema, WebuserIdSchema } from '@/renderer/data';
import { subscribeToCollection } from './subscribeToCollection';

/** Its id is that of the member's webuser. */
export type ChannelMemberInfo = MemberInfoDocument & { id: string };

export const subscribeToMemberInfos = (
  accountId: string,
  channelId: string,
  onUpdate: (memberInfos: ChannelMemberInfo[]) => void,
): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.memberInfos(accountId, channelId),
    schema: MemberInfoDocumentSchema,
    // The id is the document's key and not covered by the schema above, so it is parsed on its
    // own. Placed after the spread, it wins over an `id` in the data.
    toRecord: (memberInfo, id) => ({ ...memberInfo, id: WebuserIdSchema.parse(id) }),
    describeInvalid: (id) => `MemberInfo ${id} has invalid format.`,
    errorText: 'Could not subscribe to MemberInfo in Firestore',
    onUpdate,
  });
