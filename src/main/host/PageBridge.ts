/*
 * Connects the shell with the script that it places in each document of a window. The page sends
 * JSON text through a binding; the bridge checks where it comes from and what it holds, calls the
 * handler and sends the answer back by evaluating a call in the page. Events of the shell take the
 * same way out. What counts is the pair of own page and current script context, which navigation
 * events keep up to date, so neither direction reaches across to a foreign or later document.
 */
import { readFileSync } from 'node:fs';
import * as z from 'zod/mini';
import type { BridgeHandlers, BridgeSetup, ShellMessage } from '@/bridge';
import { bridgeMembers } from '@/bridge/bridgeMembers';
import { createLogger } from '../LogHandler';
import { toPageAddress } from '../utils/addresses';
import type { DevToolsSession } from './DevToolsPipe';

const logger = createLogger('bridge');

const SEND_NAME = '__parlonaSend';
const RECEIVE_NAME = '__parlonaReceive';
/**
 * Read once on import as plain text, because it runs in the page and not in this process.
 */
const PAGE_SIDE = readFileSync(new URL('../../bridge/installBridge.js', import.meta.url), 'utf8');

type MemberName = keyof typeof bridgeMembers;
const memberNames = Object.keys(bridgeMembers) as MemberName[];

/**
 * `name` has to be a member known to the bridge, so a page can't reach other properties of the
 * handlers object, such as inherited ones.
 */
const PageMessageSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('subscriptions'), names: z.array(z.string()) }),
  z.object({
    type: z.literal('call'),
    name: z.enum(memberNames),
    args: z.array(z.unknown()),
    id: z.optional(z.number()),
  }),
]);

type PageBridgeOptions = Pick<BridgeSetup, 'ownPages' | 'hasDevTools'> & { handlers: BridgeHandlers };

/** The shell's end of the bridge of one window. Only the top document counts, and only if it is one of the app's. */
export class PageBridge {
  readonly #session: DevToolsSession;
  readonly #options: PageBridgeOptions;
  readonly #handlers: Partial<Record<MemberName, (...args: unknown[]) => unknown>>;
  /**
   * False until the first navigation is reported, so nothing passes before that.
   */
  #isOwnPage = false;
  #contextId: number | undefined;
  #subscriptions: string[] = [];

  constructor(session: DevToolsSession, topFrameId: string, options: PageBridgeOptions) {
    this.#session = session;
    this.#options = options;
    this.#handlers = options.handlers as Record<string, (...args: unknown[]) => unknown>;
    // Taken from the browser when a document is committed: the document itself can rewrite its address.
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== topFrameId) return;
      this.#isOwnPage = options.ownPages.includes(toPageAddress(frame.url));
      // A new document has subscribed to nothing; it sends its own list when it is ready.
      this.#subscriptions = [];
    });
    session.on('Runtime.executionContextsCleared', () => {
      this.#contextId = undefined;
    });
    session.on('Runtime.executionContextCreated', ({ context: { id, auxData } }) => {
      // Frames inside the page and isolated worlds have contexts of their own, which are passed
      // over here.
      if (auxData?.frameId === topFrameId && auxData.isDefault) this.#contextId = id;
    });
    session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      if (name !== SEND_NAME) return;
      // Both checks are needed: the address alone would also admit a frame within an own page, and
      // the context alone would admit any page at the top.
      if (this.#isOwnPage && executionContextId === this.#contextId) void this.#receive(payload);
      else logger.warn('Refused a message from a foreign page');
    });
  }

  /** Holds for every later document of the window. */
  async install(): Promise<void> {
    const { ownPages, hasDevTools } = this.#options;
    // Methods without a handler are left out, so the page can see what this desktop offers.
    // Constants are computed here, once, and later documents get the same value without asking.
    const members = memberNames
      .map((name) => ({ name, kind: bridgeMembers[name].kind }))
      .filter(({ name, kind }) => kind === 'event' || this.#handlers[name])
      .map((member) => ({
        ...member,
        value: member.kind === 'constant' ? this.#handlers[member.name]?.() : undefined,
      }));
    const setup: BridgeSetup = {
      sendName: SEND_NAME,
      receiveName: RECEIVE_NAME,
      ownPages,
      members,
      hasDevTools,
    };
    // Without `export`, the function can stand in brackets as an expression and be called on the
    // spot with the setup as its argument.
    const source = `(${PAGE_SIDE.replace('export function', 'function')})(${JSON.stringify(setup)})`;
    await this.#session.send('Runtime.addBinding', { name: SEND_NAME });
    await this.#session.send('Page.addScriptToEvaluateOnNewDocument', { source });
  }

  isListening(name: string): boolean {
    return this.#subscriptions.includes(name);
  }

  send(message: ShellMessage, contextId = this.#contextId): void {
    // An answer carries the context its call came from. If the window has moved on since, the ids
    // differ and the message is dropped, so it can't reach the next document.
    if (!this.#isOwnPage || contextId === undefined || contextId !== this.#contextId) return;
    const expression = `${RECEIVE_NAME}(${JSON.stringify(message)})`;
    // The document may be going just now.
    this.#session.send('Runtime.evaluate', { expression, contextId }).catch(() => {});
  }

  async #receive(payload: string) {
    const message = PageMessageSchema.safeParse(parseJson(payload)).data;
    if (!message) return logger.warn('Refused a message that is none of the bridge');
    if (message.type === 'subscriptions') {
      // The page sends its full list each time, which replaces the former one.
      this.#subscriptions = message.names;
      return;
    }
    const { name, args, id } = message;
    // Noted before the handler is awaited, as the window may show another document by the time it
    // finishes.
    const contextId = this.#contextId;
    const answer = (result: { value?: unknown; error?: string }) => {
      // A call without an id expects no answer, not even an error.
      if (id !== undefined) this.send({ type: 'answer', id, ...result }, contextId);
    };
    try {
      // Goes by the schemas and not by the arguments: a missing argument is checked as undefined,
      // and a surplus one never reaches the handler.
      const checked = bridgeMembers[name].schemas.map((schema, index) => schema.safeParse(args[index]));
      // Without the arguments: they may hold anything.
      if (checked.some(({ success }) => !success)) throw new Error('Invalid arguments');
      answer({ value: await this.#handlers[name]?.(...checked.map(({ data }) => data)) });
    } catch (error) {
      // The details stay in the log; the page learns only which call failed.
      logger.error(`${name} failed`, error);
      answer({ error: `${name} failed` });
    }
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Undefined fits no message schema, so broken JSON is refused like any other unknown message.
    return undefined;
  }
}
