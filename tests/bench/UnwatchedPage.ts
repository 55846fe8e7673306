/*
 * Drives a browser tab by sending it DevTools commands wrapped in messages of a browser-wide
 * session. A command goes out under a fresh number, and its promise resolves when the listener
 * from the constructor receives an answer with that number. Navigation, scripts, keystrokes and
 * heap snapshots share this one path. Finding and clicking are built on top of it, by running a
 * small script in the page again and again until it succeeds.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, CDPSession } from 'playwright-core';

/**
 * Either an answer, with the id of its command, or an event, with a method and params. The nested
 * result is that of Runtime.evaluate, which wraps the script's value once more.
 */
interface Message {
  id?: number;
  error?: { message: string };
  result?: { result?: { value?: unknown }; exceptionDetails?: { exception?: { description?: string } } };
  method?: string;
  params?: { chunk?: string };
}

/**
 * A page that runs as for a user. A test driver attaches itself to each page and worker, which start later for it, and
 * looks into every error, also those that a library expects and catches.
 */
export class UnwatchedPage {
  readonly #browser: CDPSession;
  readonly #sessionId: string;
  /**
   * Resolvers of the commands still under way, by id. An entry goes once its answer has come.
   */
  readonly #waiting = new Map<number, (answer: Message) => void>();
  #lastId = 0;
  #heapSnapshot = '';

  constructor(browser: CDPSession, sessionId: string) {
    this.#browser = browser;
    this.#sessionId = sessionId;
    browser.on('Target.receivedMessageFromTarget', ({ sessionId: from, message }) => {
      if (from !== sessionId) return;
      const answer = JSON.parse(message) as Message;
      if (answer.method === 'HeapProfiler.addHeapSnapshotChunk') this.#heapSnapshot += answer.params?.chunk;
      // Events carry no id and look up 0, which finds nobody because ids start at 1.
      this.#waiting.get(answer.id ?? 0)?.(answer);
    });
  }

  static async open(browser: Browser): Promise<UnwatchedPage> {
    const session = await browser.newBrowserCDPSession();
    const { targetId } = await session.send('Target.createTarget', {
      url: 'about:blank',
      width: 1440,
      height: 900,
    });
    const { sessionId } = await session.send('Target.attachToTarget', { targetId });
    const page = new UnwatchedPage(session, sessionId);
    await page.#send('Page.enable');
    // The compiler of these scripts marks functions with a helper that pages don't have.
    await page.addInitScript('globalThis.__name = (value) => value');
    return page;
  }

  /** Runs in each page before any of its own script. */
  async addInitScript(script: string | (() => void)): Promise<void> {
    // Only the function's source text reaches the page, so it can't use variables from around it.
    const source = typeof script === 'string' ? script : `(${script})()`;
    await this.#send('Page.addScriptToEvaluateOnNewDocument', { source });
  }

  async goto(url: string): Promise<void> {
    // Resolves when the browser has answered the command, not when the page has loaded. Callers
    // wait for what they need themselves.
    await this.#send('Page.navigate', { url });
  }

  async evaluate<Result, Argument = undefined>(
    script: (argument: Argument) => Result,
    argument?: Argument,
  ): Promise<Awaited<Result>> {
    const { result, exceptionDetails } = await this.#send('Runtime.evaluate', {
      expression: `(${script})(${JSON.stringify(argument)})`,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    // A script that throws still counts as an answered command, so #send doesn't notice it.
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? 'The script failed');
    return result?.value as Awaited<Result>;
  }

  /** Waits for an element with this text, also over navigations, and clicks it if asked. */
  async find(selector: string, text = '', isClicked = false): Promise<void> {
    const deadline = Date.now() + 15_000;
    // A navigation can destroy the page's context in the middle of a try; that counts as not found
    // yet. An empty text fits whichever element matches the selector first.
    while (!(await this.evaluate(findElement, { selector, text, isClicked }).catch(() => false))) {
      if (Date.now() > deadline) throw new Error(`There is no ${selector} "${text}"`);
      await wait(20);
    }
  }

  click = (selector: string, text = '') => this.find(selector, text, true);

  async press(key: 'Enter'): Promise<void> {
    const keystroke = { key, code: key, windowsVirtualKeyCode: 13, text: '\r' };
    await this.#send('Input.dispatchKeyEvent', { type: 'keyDown', ...keystroke });
    await this.#send('Input.dispatchKeyEvent', { type: 'keyUp', ...keystroke });
  }

  async takeHeapSnapshot(): Promise<string> {
    // The chunks are appended as events before the command is answered, so the text is whole when
    // #send returns. Without the reset it would follow the previous snapshot.
    this.#heapSnapshot = '';
    await this.#send('HeapProfiler.takeHeapSnapshot');
    return this.#heapSnapshot;
  }

  async #send(method: string, params: object = {}): Promise<NonNullable<Message['result']>> {
    const id = ++this.#lastId;
    // Registered before sending, so that the answer can't come before somebody waits for it.
    const answered = new Promise<Message>((resolve) => this.#waiting.set(id, resolve));
    const message = JSON.stringify({ id, method, params });
    await this.#browser.send('Target.sendMessageToTarget', { sessionId: this.#sessionId, message });
    const { error, result = {} } = await answered;
    this.#waiting.delete(id);
    if (error) throw new Error(`${method}: ${error.message}`);
    return result;
  }
}

function findElement({ selector, text, isClicked }: { selector: string; text: string; isClicked: boolean }) {
  const element = [...document.querySelectorAll<HTMLElement>(selector)].find(({ textContent }) =>
    textContent?.includes(text),
  );
  // Found and clicked in the same script, so the page can't swap the element in between.
  if (isClicked) element?.click();
  return !!element;
}
