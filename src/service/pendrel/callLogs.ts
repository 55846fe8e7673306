import { randomUUID } from 'node:crypto';
import { sha1 } from 'js-sha1';
import type { z } from 'zod';
import type { zCallLogDraft_RequestDto } from '@/renderer/data';
import type { Documents, Person } from '../backEnd';

export type CallLogDraft = z.output<typeof zCallLogDraft_RequestDto>;

/** So long a CRM takes to answer. */
const WRITE_MS = 1200;

/** Keeps the drafts; one that is ready is written to the CRM, which shows in the call log's documents. */
export class CallLogs {
  /** By session id, the latest state of each. */
  readonly drafts = new Map<string, CallLogDraft>();

  constructor(private readonly documents: Documents) {}

  edit({ accountId, webUserId }: Person, change: CallLogDraft) {
    const { sessionId, channelId } = change.correlationAttributes as Record<string, string>;
    const draft = { ...this.drafts.get(sessionId!), ...change };
    this.drafts.set(sessionId!, draft);
    if (!change.readyToSend) return;
    const log = `Accounts/${accountId}/channels/${channelId}/call-logs/${sessionId}`;
    const entities = [...(draft.integrationEntities ?? []), ...(draft.loggedIntegrationEntities ?? [])];
    const paths = entities.map(({ id, source, type }) => {
      const known = this.documents
        .list(`${log}/entities`)
        .find(({ data }) => data.id === id && data.source === source && data.type === type);
      const path = `${log}/entities/${known?.id ?? randomUUID()}`;
      const logId = known?.data.logId ?? randomUUID();
      this.documents.update(path, { owner: webUserId, id, source, type, logId, state: 'PENDING' });
      return path;
    });
    setTimeout(() => this.finish(log, paths, draft), WRITE_MS).unref();
  }

  private finish(log: string, entityPaths: string[], draft: CallLogDraft) {
    for (const path of entityPaths) this.documents.update(path, { state: 'SUCCESSFUL' });
    if (draft.summary === undefined) return;
    this.documents.update(log, {
      'summary.included': !!draft.shouldIncludeSummary,
      'summary.lastSyncedHash': sha1(draft.summary),
    });
  }
}
