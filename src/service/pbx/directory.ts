import type { ServiceContext } from '../backEnd';
import type { Leg } from './calls/Leg';
import type { Behaviour } from './calls/PlayedLeg';

export interface DialledChannel {
  accountId: string;
  channelId: string;
  /** Web users whom the channel rings: logged in, and not to be left alone. Nobody for a blocked caller. */
  members: readonly string[];
}

/** What a caller gets from a channel in which nobody takes calls. */
export const NOBODY_TAKES_CALLS: Behaviour = { respondsAfterMs: 500, refuses: 'busy' };

/** The channel that a number belongs to, by the accounts' channel documents. */
export function findChannel(
  context: ServiceContext,
  number: string,
  caller: string,
): DialledChannel | undefined {
  const stored = number.replace(/^\+/, '');
  for (const accountId of new Set(context.people.map((person) => person.accountId))) {
    const channel = context.documents
      .list(`Accounts/${accountId}/channels`)
      .find(({ data }) => (data.phoneNumbers as string[] | undefined)?.includes(stored));
    if (channel) {
      const members = context.blocklist.refuses(accountId, caller) ? [] : channel.data.members;
      return {
        accountId,
        channelId: channel.id,
        members: ((members as string[] | undefined) ?? []).filter((webUserId) =>
          context.presence.takesCalls({ accountId, webUserId }, channel.id),
        ),
      };
    }
  }
  return undefined;
}

/** A blocked caller hears busy before anything rings, and leaves no trace in the inbox. */
export function turnAwayIfBlocked({ people, blocklist }: ServiceContext, caller: Leg, to: string): boolean {
  const callee = people.find(({ webUserId }) => webUserId === to);
  const isBlocked = !!callee && blocklist.refuses(callee.accountId, caller.number);
  if (isBlocked) caller.hangUp('busy');
  return isBlocked;
}
