import { callLogger } from '@/renderer/core/logging';

/**
 * The device id under which one call talks to the call service and the media server. The server keeps one peer
 * for each id, and all windows of a browser share the saved one, so only one call at a time may use that. Any
 * other goes by an id of its own, and is another device to the service.
 */
export class DeviceLease {
  id: string = crypto.randomUUID();
  readonly #savedId: string;
  readonly #requests: Promise<unknown>[] = [];
  #releaseLock = () => {};
  readonly #released = new Promise<void>((resolve) => {
    this.#releaseLock = resolve;
  });

  constructor(savedId: string) {
    this.#savedId = savedId;
  }

  /** Takes the saved id if it is free. Never waits for it. */
  acquire(): Promise<void> {
    return new Promise<void>((resolve, reject) => {
      navigator.locks
        .request(`device-${this.#savedId}`, { ifAvailable: true }, (lock) => {
          if (lock) this.id = this.#savedId;
          resolve();
          return this.#released;
        })
        .catch(reject);
    }).catch((error: unknown) => callLogger.warn('Could not lock the device id', error));
  }

  /** For requests to the peer: handled late, they would hit the peer of the next call with this id. */
  holdDuring<Result>(request: (deviceId: string) => Promise<Result>): Promise<Result> {
    const running = request(this.id);
    this.#requests.push(running);
    return running;
  }

  release(): void {
    void Promise.allSettled(this.#requests).then(this.#releaseLock);
  }
}
