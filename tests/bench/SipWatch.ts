import type { Service } from '@/service';

interface Awaited {
  pattern: RegExp;
  resolve(time: number): void;
}

/** Tells when a message of the softphone reaches the PBX, on the clock that the browser has too. */
export class SipWatch {
  #awaited: Awaited[] = [];

  constructor({ zelPbx }: Service) {
    zelPbx.onMessage = (message) => {
      const time = performance.timeOrigin + performance.now();
      const hits = this.#awaited.filter(({ pattern }) => pattern.test(message));
      this.#awaited = this.#awaited.filter((awaited) => !hits.includes(awaited));
      for (const { resolve } of hits) resolve(time);
    };
  }

  /** The first attempt has no password yet. */
  registration = () => this.#next(/^REGISTER .*\r\nAuthorization:/s);
  invite = () => this.#next(/^INVITE /);
  acceptance = () => this.#next(/^SIP\/2\.0 200 .*\r\nCSeq: \d+ INVITE/s);

  #next(pattern: RegExp): Promise<number> {
    return new Promise((resolve) => this.#awaited.push({ pattern, resolve }));
  }
}
