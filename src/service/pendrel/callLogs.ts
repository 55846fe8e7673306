/*
 * Collects the edits of call log drafts and, once an edit says that it is ready, plays the writing
 * of the log to the CRM. Each edit is merged into the stored draft first. A ready one then marks a
 * document per linked record as pending, and a delayed step marks the same documents successful
 * and notes the summary on the log.
 */
import { randomUUID } from 'node:crypto';
import { sha1 } from 'js-sha1';
import { z } from 'zod';
import { zCallLogDraft_RequestDto } from '@/renderer/data';
import type { Documents, Person, ServiceContext } from '../backEnd';
import { zId } from '../router';

export const zCallLogDraft = zCallLogDraft_RequestDto.extend({
  correlationAttributes: z.object({ sessionId: zId, channelId: zId }),
});
type CallLogDraft = z.output<typeof zCallLogDraft>;

/** So long a CRM takes to answer. */
const WRITE_MS = 1200;

/** Keeps the drafts; one that is ready is written to the CRM, which shows in the call log's documents. */
export class CallLogs {
  /** By `<account id>/<session id>`, the latest state of each. */
  readonly drafts: Map<string, CallLogDraft>;
  private readonly documents: Documents;

  constructor(private readonly context: ServiceContext) {
    this.drafts = context.keep('callLogDrafts', new Map());
    this.documents = context.documents;
  }

  /**
   * The merge is shallow: a field in the change replaces the stored one whole, lists included, and
   * a field that is left out keeps its earlier value.
   */
  edit({ accountId, webUserId }: Person, change: CallLogDraft) {
    const { sessionId, channelId } = change.correlationAttributes;
    const key = `${accountId}/${sessionId}`;
    const draft = { ...this.drafts.get(key), ...change };
    this.drafts.set(key, draft);
    // This asks the change and not the merged draft, so a ready flag from an earlier edit doesn't
    // send later edits by itself.
    if (!change.readyToSend) return;
    const log = `Accounts/${accountId}/channels/${channelId}/call-logs/${sessionId}`;
    const entities = [...(draft.integrationEntities ?? []), ...(draft.loggedIntegrationEntities ?? [])];
    // A record that was logged before keeps its document and its logId, so logging again updates
    // the entry. It is the same record only if id, source and type all match.
    const paths = entities.map(({ id, source, type }) => {
      const known = this.documents
        .list(`${log}/entities`)
        .find(({ data }) => data.id === id && data.source === source && data.type === type);
      const path = `${log}/entities/${known?.id ?? randomUUID()}`;
      const logId = known?.data.logId ?? randomUUID();
      this.documents.update(path, { owner: webUserId, id, source, type, logId, state: 'PENDING' });
      return path;
    });
    // The draft is a new object on every edit, so what finish gets is the state at this moment,
    // whatever is edited during the wait.
    this.context.later(WRITE_MS, () => this.finish(log, paths, draft));
  }

  private finish(log: string, entityPaths: string[], draft: CallLogDraft) {
    for (const path of entityPaths) this.documents.update(path, { state: 'SUCCESSFUL' });
    // Without a summary the records still count as written, but the log's own document stays as it
    // is. An empty summary is not undefined and goes on.
    if (draft.summary === undefined) return;
    this.documents.update(log, {
      'summary.included': !!draft.shouldIncludeSummary,
      'summary.lastSyncedHash': sha1(draft.summary),
    });
  }
}
