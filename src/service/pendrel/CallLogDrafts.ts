import { sha1 } from 'js-sha1';
import { z } from 'zod';
import {
  type EntityDocument,
  type KelmTerminationReason,
  toCrmCallState,
  zCallLogDraft_RequestDto,
} from '@/renderer/data';
import type { Documents, Person, ServiceContext } from '../backEnd';
import { escapeHtml } from '../escapeHtml';
import { zId } from '../router';
import type { Crms, EntityReference } from './Crms';

export const zCallReference = z.object({ sessionId: zId, channelId: zId });
export const zCallLogDraft = zCallLogDraft_RequestDto.extend({ correlationAttributes: zCallReference });
type Draft = z.output<typeof zCallLogDraft>;

type StoredLog = {
  owner?: string;
  note?: { content: string; createdAt?: Date };
  summary?: { content?: string; included?: boolean };
  selectedOutcome?: { id: string };
};
type StoredEvent = {
  call?: {
    direction: string;
    establishedAt?: Date | null;
    terminatedAt?: Date | null;
    terminatedReason?: KelmTerminationReason | null;
  };
  documentation?: { summary?: { status: string; text?: string; keyPoints?: string[] } };
};
type StoredEntity = EntityDocument & { path: string };
type Target = StoredEntity & { logId: string };
type Paths = { log: string; event: string; task: string };

/** So long a CRM takes to answer. */
const WRITE_MS = 1200;
const SUMMARY_POLL_MS = 500;
const SUMMARY_POLLS = 60;
/** So long after a call's deletion some window may still push its log, which had been saved before. */
const LATE_PUSH_MS = 60_000;

const pathsOf = (eventPath: string): Paths => ({
  event: eventPath,
  log: eventPath.replace('/inbox-events/', '/call-logs/'),
  task: eventPath.replace('/inbox-events/', '/tasks/'),
});

const isSame = (a: EntityReference) => (b: EntityReference) =>
  a.id === b.id && a.type === b.type && a.source === b.source;

/**
 * Merges the edits of each call's draft and shows them in the call log's documents. A draft that is marked ready is
 * written to the CRM, one entry for each record; marking it again changes those entries.
 */
export class CallLogDrafts {
  /** By the call log's path. */
  readonly #drafts: Map<string, Draft>;
  readonly #context: ServiceContext;
  readonly #documents: Documents;
  readonly #crms: Crms;

  constructor(context: ServiceContext, crms: Crms) {
    this.#drafts = context.keep('callLogDrafts', new Map());
    this.#context = context;
    this.#documents = context.documents;
    this.#crms = crms;
    for (const log of this.#drafts.keys())
      this.#resume(pathsOf(log.replace('/call-logs/', '/inbox-events/')));
  }

  /** A push that the end of the service has cut off. */
  #resume(paths: Paths) {
    this.#writeLater(paths, this.#listPending(paths));
  }

  #listPending(paths: Paths): Target[] {
    const isPending = (entity: StoredEntity): entity is Target =>
      entity.state === 'PENDING' && !!entity.logId;
    return this.#listEntities(paths).filter(isPending);
  }

  /** With the call's event. What is on its way to a CRM arrives there first. */
  delete(eventPath: string): void {
    const paths = pathsOf(eventPath);
    this.#takeAiSummary(paths);
    this.#write(paths, this.#listPending(paths));
    for (const { path } of this.#listEntities(paths)) this.#documents.delete(path);
    this.#documents.delete(paths.log);
    this.#documents.delete(paths.task);
    this.#forgetLater(paths);
  }

  #forgetLater({ log }: Paths) {
    this.#context.later(LATE_PUSH_MS, () => this.#drafts.delete(log));
  }

  edit(person: Person, change: Draft): void {
    const { sessionId, channelId } = change.correlationAttributes;
    const paths = pathsOf(`Accounts/${person.accountId}/channels/${channelId}/inbox-events/${sessionId}`);
    const draft = { ...this.#drafts.get(paths.log), ...change };
    this.#drafts.set(paths.log, draft);
    if (!this.#isDeleted(paths)) {
      this.#apply(person, paths, change);
    } else if (change.readyToSend) {
      // A CRM still gets the log of a deleted call, from which nothing else remains.
      this.#apply(person, paths, draft);
      this.delete(paths.event);
    } else {
      this.#forgetLater(paths);
    }
  }

  #apply(person: Person, paths: Paths, change: Draft) {
    this.#storeTexts(person, paths, change);
    if (change.integrationEntities) this.#storeSelection(person, paths, change.integrationEntities);
    if (change.readyToSend && !this.#isSkipped(person, paths, change)) this.#send(person, paths, change);
  }

  #storeTexts({ webUserId }: Person, paths: Paths, { note, outcome, summary, shouldIncludeSummary }: Draft) {
    const stored = this.#readLog(paths);
    const now = new Date();
    this.#documents.update(paths.log, {
      owner: stored.owner ?? webUserId,
      ...(note && { note: { content: note, createdAt: stored.note?.createdAt ?? now, updatedAt: now } }),
      ...(outcome && { selectedOutcome: { id: outcome, displayValue: outcome } }),
      ...(summary !== undefined && { 'summary.content': summary }),
      ...(shouldIncludeSummary && { 'summary.included': true }),
    });
  }

  /** The list replaces the sender's picks; what a CRM holds already stays. */
  #storeSelection({ webUserId }: Person, paths: Paths, selection: EntityReference[]) {
    const own = this.#listEntities(paths).filter(({ owner }) => owner === webUserId);
    for (const entity of own) {
      if (!entity.logId && !selection.some(isSame(entity))) this.#documents.delete(entity.path);
    }
    for (const entity of selection.filter((picked) => !own.some(isSame(picked)))) {
      const id = sha1([webUserId, entity.source, entity.type, entity.id].join());
      this.#documents.set(`${paths.log}/entities/${id}`, { ...entity, owner: webUserId });
    }
  }

  /** A short outgoing call is logged only by hand: a push from its review or the inbox alone says when the call was. */
  #isSkipped({ uid }: Person, paths: Paths, change: Draft): boolean {
    if (change.direction) return false;
    const minimumSeconds = Number(this.#documents.get(`users/${uid}`)?.loggedCallDuration ?? 0);
    const { direction, startTime, endTime } = this.#describeCall(paths);
    return direction === 'OUT' && endTime - startTime < minimumSeconds * 1000;
  }

  #send({ webUserId }: Person, paths: Paths, { loggedIntegrationEntities = [] }: Draft) {
    const targets = this.#listEntities(paths)
      .filter(
        ({ owner, logId }) =>
          owner === webUserId || loggedIntegrationEntities.some((each) => each.logId === logId),
      )
      // The same after the log's end, so that a CRM never gets a second entry for the call.
      .map((entity) => ({ ...entity, logId: entity.logId ?? sha1(entity.path) }));
    for (const { path, logId } of targets) this.#documents.update(path, { logId, state: 'PENDING' });
    this.#writeLater(paths, targets);
  }

  #writeLater(paths: Paths, targets: Target[]) {
    if (targets.length === 0) return;
    this.#context.later(WRITE_MS, () => {
      if (this.#isDeleted(paths)) return;
      const isSummaryComing = this.#takeAiSummary(paths);
      this.#write(paths, targets);
      if (isSummaryComing) this.#addSummaryLater(paths, targets, SUMMARY_POLLS);
    });
  }

  #addSummaryLater(paths: Paths, targets: Target[], pollsLeft: number) {
    this.#context.later(SUMMARY_POLL_MS, () => {
      if (this.#isDeleted(paths)) return;
      if (!this.#takeAiSummary(paths)) this.#write(paths, targets);
      else if (pollsLeft > 0) this.#addSummaryLater(paths, targets, pollsLeft - 1);
    });
  }

  #write(paths: Paths, targets: Target[]) {
    const { note, selectedOutcome, summary } = this.#readLog(paths);
    const summaryText = summary?.included ? summary.content : undefined;
    const entry = {
      ...this.#describeCall(paths),
      note: note?.content,
      outcome: selectedOutcome?.id,
      summary: summaryText?.trim() || undefined,
    };
    const results = targets.map(({ path, logId, id, type, source }) => {
      const isWritten = this.#crms.writeCallEntry(logId, { ...entry, entity: { id, type, source } });
      this.#documents.update(path, { state: isWritten ? 'SUCCESSFUL' : 'FAILED' });
      return isWritten;
    });
    if (summaryText !== undefined && results.every(Boolean)) {
      this.#documents.update(paths.log, { 'summary.lastSyncedHash': sha1(summaryText) });
    }
  }

  /** A log that includes the summary and has no text of its own gets the AI's. True while that is still being made. */
  #takeAiSummary(paths: Paths): boolean {
    const { summary } = this.#readLog(paths);
    const aiSummary = this.#readEvent(paths).documentation?.summary;
    if (!summary?.included || summary.content || !aiSummary) return false;
    if (aiSummary.status !== 'success') return ['waiting', 'loading'].includes(aiSummary.status);
    const points = aiSummary.keyPoints?.map((point) => `<li><p>${escapeHtml(point)}</p></li>`).join('');
    const content = points ? `<ul>${points}</ul>` : `<p>${escapeHtml(aiSummary.text ?? '')}</p>`;
    this.#documents.update(paths.log, { 'summary.content': content });
    return false;
  }

  /** What the draft doesn't say, the platform knows from the call's event. */
  #describeCall(paths: Paths) {
    const draft = this.#drafts.get(paths.log);
    const { call } = this.#readEvent(paths);
    const endTime = draft?.endTime ?? call?.terminatedAt?.getTime() ?? Date.now();
    return {
      sessionId: paths.event.split('/').at(-1)!,
      direction: draft?.direction ?? (call?.direction === 'INCOMING' ? ('IN' as const) : ('OUT' as const)),
      startTime: draft?.startTime ?? call?.establishedAt?.getTime() ?? endTime,
      endTime,
      // A draft that was edited in mid-call can't say how the call ended.
      state: call ? toCrmCallState(call.terminatedReason ?? null) : draft?.state,
    };
  }

  /** Every call has its event from the first ring on. */
  #isDeleted({ event }: Paths): boolean {
    return !this.#documents.get(event);
  }

  #readLog({ log }: Paths): StoredLog {
    return this.#documents.get(log) ?? {};
  }

  #readEvent({ event }: Paths): StoredEvent {
    return this.#documents.get(event) ?? {};
  }

  #listEntities({ log }: Paths): StoredEntity[] {
    return this.#documents
      .list(`${log}/entities`)
      .map(({ id, data }) => ({ ...(data as EntityDocument), path: `${log}/entities/${id}` }));
  }
}
