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
  readonly #onProgress: (isCreated: boolean) => void;
  #sentAt: number | undefined;
  #running: Promise<void> | undefined;

  /** `onProgress` runs once the request goes out, and when the task exists. */
  constructor(identifier: CallLogIdentifier, onProgress: (isCreated: boolean) => void) {
    this.#identifier = identifier;
    this.#onProgress = onProgress;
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
    if (!exists) {
      this.#sentAt = Date.now();
      this.#onProgress(false);
      await integrationPlatformService.createTask(source, input);
    }
    this.#onProgress(true);
  }
}
