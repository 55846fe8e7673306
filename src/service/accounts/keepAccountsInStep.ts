/*
 * Listens to document changes and brings what depends on them up to date. A changed inbox has its
 * open calls recounted and its figures pushed. A change in `Accounts` recounts the channels of all
 * accounts instead, because the cutoff for open calls is stored with the account.
 */
import type { Push } from '../backEnd';
import type { DocumentBackEnd } from '../documents';
import { createFigurePusher } from './contactCenterFigures';

const INBOX = /^(Accounts\/[^/]+)\/channels\/([^/]+)\/inbox-events$/;
const THIRTY_DAYS_MS = 30 * 86_400_000;

/** What the cloud does by itself when documents change: counts open calls, and pushes a contact center's figures. */
export function keepAccountsInStep(documents: DocumentBackEnd, push: Push) {
  const pushFigures = createFigurePusher(documents, push);

  /** Calls from before this time count as gone. */
  function findCutoffMs(account: string): number {
    const { period, cutoffDate = 0 } = (documents.get(account)?.eventRetention ?? {}) as {
      period?: string;
      cutoffDate?: Date;
    };
    // No call starts as late as this, so the count becomes 0.
    if (period === 'NEVER') return Number.POSITIVE_INFINITY;
    // The later limit wins: with DAYS_30 and a cutoff date 10 days ago, calls older than 10 days
    // no longer count.
    return Math.max(+cutoffDate, period === 'DAYS_30' ? Date.now() - THIRTY_DAYS_MS : 0);
  }

  function countOpenCalls(account: string, channelId: string) {
    const channel = `${account}/channels/${channelId}`;
    const cutoffMs = findCutoffMs(account);
    // A call without a start is taken as one from 1970, so any cutoff above 0 leaves it out.
    const unresolvedCalls = documents
      .list(`${channel}/inbox-events`)
      .filter(
        ({ data }) => data.unresolved && +((data.call as { startedAt?: Date })?.startedAt ?? 0) >= cutoffMs,
      ).length;
    const known = documents.get(channel);
    // Written only if the number differs, so a recount that finds nothing new causes no further
    // change.
    if (known && known.unresolvedCalls !== unresolvedCalls) documents.update(channel, { unresolvedCalls });
  }

  return documents.onChange((collections) => {
    // An account's retention may have changed.
    const hasNewRetention = collections.includes('Accounts');
    for (const collection of collections) {
      const [, account, channelId] = INBOX.exec(collection) ?? [];
      if (!account || !channelId) continue;
      // With new retention the loop below counts this channel along with the others.
      if (!hasNewRetention) countOpenCalls(account, channelId);
      pushFigures(account.replace('Accounts/', ''), channelId);
    }
    for (const { id } of hasNewRetention ? documents.list('Accounts') : []) {
      for (const channel of documents.list(`Accounts/${id}/channels`))
        countOpenCalls(`Accounts/${id}`, channel.id);
    }
  });
}
