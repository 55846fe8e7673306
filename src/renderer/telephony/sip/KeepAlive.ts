import type { UserAgent } from 'sip.js';
import { within } from '@/renderer/core/waiting';

const INTERVAL_MS = 15_000;
/** The SIP core itself would wait for half a minute. */
const ANSWER_TIMEOUT_MS = 5000;
/** Responses that the SIP core generates when the server is silent or the socket is gone. */
const FAILURES = [408, 503];

/** Pings the registrar with OPTIONS, at an interval and on demand. */
export class KeepAlive {
  readonly #userAgent: UserAgent;
  readonly #onFailure: () => void;
  #isStopped = false;
  readonly #timer = setInterval(() => void this.check(), INTERVAL_MS);

  constructor(userAgent: UserAgent, onFailure: () => void) {
    this.#userAgent = userAgent;
    this.#onFailure = onFailure;
  }

  /** Whether the connection still carries messages both ways. */
  async check(): Promise<boolean> {
    const isAlive = await isAnswering(this.#userAgent);
    if (this.#isStopped) return false;
    if (!isAlive) this.#onFailure();
    return isAlive;
  }

  stop(): void {
    this.#isStopped = true;
    clearInterval(this.#timer);
  }
}

function isAnswering({ configuration, userAgentCore: core }: UserAgent): Promise<boolean> {
  const own = configuration.uri;
  const registrar = own.clone();
  registrar.user = undefined;
  const answer = new Promise<boolean>((resolve) => {
    core.request(core.makeOutgoingRequestMessage('OPTIONS', registrar, own, own, {}), {
      onAccept: () => resolve(true),
      onReject: ({ message }) => resolve(!FAILURES.includes(message.statusCode ?? 0)),
    });
  });
  return within(ANSWER_TIMEOUT_MS, answer, () => false);
}
