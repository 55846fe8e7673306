import type { ServiceContext } from '../backEnd';

export interface DialledChannel {
  accountId: string;
  channelId: string;
  /** Web users whom the channel rings. */
  members: readonly string[];
}

/** The channel that a number belongs to, by the accounts' channel documents. */
export function findChannel(context: ServiceContext, number: string): DialledChannel | undefined {
  const stored = number.replace(/^\+/, '');
  for (const accountId of new Set(context.people.map((person) => person.accountId))) {
    const channel = context.documents
      .list(`Accounts/${accountId}/channels`)
      .find(({ data }) => (data.phoneNumbers as string[] | undefined)?.includes(stored));
    if (channel) {
      return {
        accountId,
        channelId: channel.id,
        members: (channel.data.members as string[] | undefined) ?? [],
      };
    }
  }
  return undefined;
}
