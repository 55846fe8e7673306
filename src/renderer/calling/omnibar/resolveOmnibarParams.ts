/*
 * Works out how the omnibar starts: what a chosen number is used for, and which channel and phone
 * or number the call comes from. Values in the query go before those derived from the page's path.
 * The classic and the zel PBX have separate branches, and each fills its own sender field.
 */
import { getRouteChannelId, PERSONAL_CHANNEL_ROUTE_ID } from '@/renderer/core/paths';
import { type AccountState, type Channel, channelSenderNumber, isPersonalChannel } from '@/renderer/store';

/** What a chosen number is used for. */
export type OmnibarSearchType = 'default' | 'addParticipant' | 'click2Dial';

export type OmnibarParams = {
  searchType: OmnibarSearchType;
  channelId?: string;
  /** The phone to dial from on the classic PBX. */
  channelPhoneId?: string;
  /** The number to dial with on the zel PBX. */
  senderPhoneNumber?: string;
  targetPhoneNumber?: string;
  callStartingPoint: string;
};

type Account = {
  webUserId: string;
  hasZelPbx: boolean | null;
  channels: readonly Channel[];
  channelSettings: AccountState['channelSettings'];
};

const SEARCH_TYPES: readonly string[] = [
  'default',
  'addParticipant',
  'click2Dial',
] satisfies OmnibarSearchType[];

function findRouteChannelId(path: string, channels: readonly Channel[]): string | undefined {
  const id = getRouteChannelId(path);
  return !id || id === PERSONAL_CHANNEL_ROUTE_ID ? channels.find(isPersonalChannel)?.id : id;
}

/** What the query of the dialog's route asks for, completed by the page that it was opened on. */
export function resolveOmnibarParams(
  query: URLSearchParams,
  path: string,
  { webUserId, hasZelPbx, channels, channelSettings }: Account,
): OmnibarParams {
  // An empty parameter counts as missing, so "channelId=" still gets the fallback behind ??.
  const read = (name: string) => query.get(name) || undefined;
  const searchType = read('searchType') ?? '';
  const common = {
    searchType: SEARCH_TYPES.includes(searchType) ? (searchType as OmnibarSearchType) : 'default',
    targetPhoneNumber: read('targetPhoneNumber'),
    callStartingPoint: read('callStartingPoint') ?? 'Omnibar',
  };
  const routeChannelId = findRouteChannelId(path, channels);
  const phone = read('channelPhoneId');
  // A null hasZelPbx takes this branch too.
  if (!hasZelPbx) {
    const settings = routeChannelId ? channelSettings[routeChannelId] : undefined;
    const channelPhoneId = phone ?? settings?.selectedPhoneId;
    return { ...common, channelId: read('channelId') ?? routeChannelId, channelPhoneId };
  }
  // A channel where the user has no sender number is replaced by the personal channel.
  const senderNumber = channelSenderNumber(routeChannelId, channels, webUserId);
  const ownChannelId = senderNumber ? routeChannelId : channels.find(isPersonalChannel)?.id;
  // On the zel PBX the query's channelPhoneId is used as the sender number, for example
  // "anonymous".
  return {
    ...common,
    channelId: read('channelId') ?? ownChannelId,
    senderPhoneNumber: phone ?? senderNumber,
  };
}
