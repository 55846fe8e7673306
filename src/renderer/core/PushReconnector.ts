import { z } from 'zod';
import { wsLogger } from './logging';

const MAX_ATTEMPTS = 10;
/** Closed abnormally, and closed for want of an authorisation: the client doesn't come back from these by itself. */
const RECONNECT_CODES = [1006, 4009];

const PushErrorSchema = z.object({
  type: z.literal('PusherError'),
  data: z.object({ code: z.number(), message: z.string().nullish() }),
});

/** Takes the errors of one push client and reconnects it, but not for ever while no subscription succeeds. */
export class PushReconnector {
  readonly #reconnect: () => void;
  readonly #logTexts: { unknown: string; known: string };
  #attempts = 0;

  constructor(reconnect: () => void, logTexts: { unknown: string; known: string }) {
    this.#reconnect = reconnect;
    this.#logTexts = logTexts;
  }

  onSubscribed(): void {
    this.#attempts = 0;
  }

  onError(event: unknown): void {
    const error = PushErrorSchema.safeParse(event).data?.data;
    if (!error) {
      wsLogger.error(this.#logTexts.unknown, event);
      return;
    }
    const { code, message } = error;
    wsLogger.error(`${this.#logTexts.known}: ${code}`, message);
    if (!RECONNECT_CODES.includes(code)) return;
    if (this.#attempts >= MAX_ATTEMPTS) {
      wsLogger.error(`PusherError ${code}: Max manual reconnect attempts reached, giving up.`);
      return;
    }
    this.#attempts += 1;
    wsLogger.info(`PusherError ${code}: Trying to reconnect (${this.#attempts}/${MAX_ATTEMPTS})…`);
    this.#reconnect();
  }
}
