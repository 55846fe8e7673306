import type { DocumentBackEnd } from '../documents';

const INBOX = /^(Accounts\/[^/]+\/channels\/[^/]+)\/inbox-events$/;

/** What the cloud does by itself when documents change: counts open calls, and shows the classic PBX's presence. */
export function keepAccountsInStep(documents: DocumentBackEnd) {
  function countOpenCalls(inbox: string, channel: string) {
    const unresolvedCalls = documents.list(inbox).filter(({ data }) => data.unresolved).length;
    const known = documents.get(channel);
    if (known && known.unresolvedCalls !== unresolvedCalls) documents.update(channel, { unresolvedCalls });
  }

  function showDnd() {
    for (const { data: user } of documents.list('users')) {
      const path = `Accounts/${user.masterSipId}/webusers/${user.webUserId}`;
      const userStatus = documents.get(path)?.userStatus;
      if (user.isDnd && userStatus === 'ONLINE') documents.update(path, { userStatus: 'DND' });
      if (!user.isDnd && userStatus === 'DND') documents.update(path, { userStatus: 'ONLINE' });
    }
  }

  return documents.onChange((collections) => {
    for (const collection of collections) {
      const channel = INBOX.exec(collection)?.[1];
      if (channel) countOpenCalls(collection, channel);
    }
    if (collections.includes('users')) showDnd();
  });
}
