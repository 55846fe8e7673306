import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { within } from '@/renderer/core/waiting';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { isTaskStoredAsCreated } from './readStoredCallLog';

/** So long a push waits for it. */
const PUSH_LIMIT_MS = 20_000;

type CrmTask = { source: string; input: Parameters<typeof integrationPlatformService.createTask>[1] };

/** Creates the follow-up task of a call in its CRM: once, however often the log is pushed. */
export class TaskRequest {
  readonly #identifier: CallLogIdentifier;
  readonly #onCreated: () => void;
  #sentAt: number | undefined;
  #running: Promise<void> | undefined;

  constructor(identifier: CallLogIdentifier, onCreated: () => void) {
    this.#identifier = identifier;
    this.#onCreated = onCreated;
  }

  get sentAt(): number | undefined {
    return this.#sentAt;
  }

  /** Each request makes a task, so one that a push has given up on goes on, and the next push waits for it. */
  async send(task: CrmTask): Promise<void> {
    this.#running ??= this.#create(task).finally(() => {
      this.#running = undefined;
    });
    await within(PUSH_LIMIT_MS, this.#running);
  }

  async #create({ source, input }: CrmTask): Promise<void> {
    const exists = !!this.#sentAt && (await isTaskStoredAsCreated(this.#identifier));
    this.#sentAt = Date.now();
    if (!exists) await integrationPlatformService.createTask(source, input);
    this.#onCreated();
  }
}
