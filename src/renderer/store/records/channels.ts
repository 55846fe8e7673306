import { k, t } from '@/i18n';
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { getRouteChannelId, PERSONAL_CHANNEL_ROUTE_ID } from '@/renderer/core/paths';
import type { ChannelDocument } from '@/renderer/data';

export type ChannelIconInfo = { type: 'personal' | 'default'; icon: string };
/** A line of the account, with its numbers in the form with "+". */
export type Channel = ChannelDocument & {
  id: string;
  /** The name in the interface language. */
  getName(): string;
  getIcon(): ChannelIconInfo;
};

type ChannelKind = Pick<ChannelDocument, 'type' | 'channelType'> | null | undefined;

export const isPersonalChannel = (channel: ChannelKind): boolean =>
  channel?.channelType ? channel.channelType === 'personal' : channel?.type === 'private';
export const isPrivateChannel = (channel: ChannelKind): boolean => channel?.type === 'private';
export const isSharedChannel = (channel: ChannelKind): boolean =>
  channel?.channelType ? channel.channelType === 'shared' : channel?.type === 'acd';
export const isContactCenterChannel = (channel: ChannelKind): boolean =>
  channel?.channelType === 'contact_center';

const CHANNEL_EMOJIS = [...'📒📐🧲🧩🎲🛎👑💼🎒🏆⏰🔋💡🎩🪐🚀🎨🧭'];

/** The same emoji for the same channel on every colleague's screen. */
export function channelEmoji(name: string, id: string): string {
  const text = name + id;
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (31 * hash + text.charCodeAt(index)) | 0;
  return CHANNEL_EMOJIS[Math.abs(hash) % CHANNEL_EMOJIS.length]!;
}

function decorate(channel: ChannelDocument & { id: string }): Channel {
  const getName = () => {
    if (channel.type === 'private') return channel.name || t(k.events_header_callList);
    if (channel.channelType === 'personal') return t(k.global_channel_personal_label);
    return channel.name || t(k.global_text_phoneNumberType_unknown);
  };
  return {
    ...channel,
    phoneNumbers: channel.phoneNumbers.map(normalizeStoredPhoneNumber),
    getName,
    getIcon: () =>
      channel.channelType === 'personal'
        ? { type: 'personal', icon: '👤' }
        : { type: 'default', icon: channel.icon || channelEmoji(getName(), channel.id) },
  };
}

const decorated = new WeakMap<object, Channel>();

/** The same document gives the same channel, so that an unchanged one renders nothing again. */
export function decorateChannel(document: ChannelDocument & { id: string }): Channel {
  const channel = decorated.get(document) ?? decorate(document);
  decorated.set(document, channel);
  return channel;
}

const { compare: compareNames } = new Intl.Collator();

/** Personal channels first, then contact-centre channels when the plan has their statistics, then by name. */
export function channelComparator(hasContactCenterAnalytics: boolean) {
  const rank = (channel: Channel) => {
    if (isPersonalChannel(channel)) return 0;
    return hasContactCenterAnalytics && isContactCenterChannel(channel) ? 1 : 2;
  };
  return (a: Channel, b: Channel): number => rank(a) - rank(b) || compareNames(a.getName(), b.getName());
}

/** Accounts keep the channels of their earlier PBX, which mean nothing on the present one. */
export function filterChannelsForPbx<T extends Pick<ChannelDocument, 'type' | 'channelType'>>(
  channels: T[],
  hasZelPbx: boolean,
): T[] {
  const isPersonal = ({ channelType }: T) => channelType === 'personal';
  if (!hasZelPbx) return channels.filter((channel) => !isPersonal(channel));
  return channels.some(isPersonal) ? channels.filter(({ type }) => type !== 'private') : channels;
}

export function isChannelRouteActive(path: string, channel: Channel): boolean {
  const routeId = getRouteChannelId(path);
  return routeId === channel.id || (routeId === PERSONAL_CHANNEL_ROUTE_ID && isPersonalChannel(channel));
}
