import type { z } from 'zod';
import type { zCallLogDraft_RequestDto, zTaskData } from '@/renderer/data';
import type { ServiceContext } from '../backEnd';

type Draft = z.output<typeof zCallLogDraft_RequestDto>;
export type EntityReference = NonNullable<Draft['integrationEntities']>[number];

/** One call at one record of a CRM. */
export type CallEntry = Pick<
  Draft,
  'note' | 'outcome' | 'summary' | 'direction' | 'startTime' | 'endTime' | 'state'
> & {
  sessionId: string;
  entity: EntityReference;
};
type CrmTask = z.output<typeof zTaskData> & { source: string };

/** What the CRMs have been given. */
export class Crms {
  /** The names of those that answer every call entry with an error. */
  readonly failing = new Set<string>();
  readonly #callEntries: Map<string, CallEntry>;
  readonly #tasks: CrmTask[];

  constructor({ keep }: ServiceContext) {
    this.#callEntries = keep('crmCallEntries', new Map());
    this.#tasks = keep('crmTasks', []);
  }

  /** Creates the entry or replaces it; false when the CRM refuses. */
  writeCallEntry(logId: string, entry: CallEntry): boolean {
    if (this.failing.has(entry.entity.source)) return false;
    this.#callEntries.set(logId, entry);
    return true;
  }

  addTask(task: CrmTask): void {
    this.#tasks.push(task);
  }

  /** Oldest first; of one call, or of all. */
  callEntries(sessionId?: string): CallEntry[] {
    return [...this.#callEntries.values()].filter((entry) => !sessionId || entry.sessionId === sessionId);
  }

  tasks(sessionId?: string): CrmTask[] {
    return this.#tasks.filter(({ attributes }) => !sessionId || attributes.sessionId === sessionId);
  }
}
