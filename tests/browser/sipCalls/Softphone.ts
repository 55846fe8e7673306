/*
 * Drives one person's softphone page from the test process. Opening it signs the person in, builds
 * the phone in the page from the service's documents and returns once its status is CONNECTED.
 * After that, methods send a function or an operation name into the page, act on `window.phone`
 * there and bring the result back. The call itself lives in the page, so the waiting methods poll
 * it until the value they read matches.
 */
import type { Browser, Page } from 'playwright-core';
import { expect, vi } from 'vitest';
import type { Service } from '@/service';
import { launchBrowser } from '../chromium';
import { openProfile } from '../harness';
import type { PhoneSetup } from './page';

/** With microphones to choose from. */
export const launchPhones = () => launchBrowser(['--use-fake-device-for-media-stream=device-count=3']);

type Phone = Window['phone'];
type Operation = Parameters<Phone['press']>[0];

/** One person's softphone in a browser window of its own. */
export class Softphone {
  readonly #service: Service;

  constructor(
    readonly page: Page,
    service: Service,
    readonly webUserId: string,
  ) {
    this.#service = service;
  }

  static async open(browser: Browser, service: Service, webUserId: string): Promise<Softphone> {
    // The id must belong to one of the service's people, since the name, account and documents
    // below are all taken from that person.
    const person = service.people.find((each) => each.webUserId === webUserId)!;
    const page = await (await openProfile(browser)).newPage();
    await page.goto(service.url);
    await page.waitForFunction(() => window.softphone, undefined, { polling: 50 });
    // `void` drops the promise, so this returns while signing in is still under way and the name
    // can be clicked.
    await page.evaluate(() => void window.softphone.signIn());
    await page.getByText(`${person.firstName} ${person.lastName}`).click();
    // `isSignedIn` turns true only in a page loaded with a `code` in its address. The `?.` covers
    // polls that run before that load has set `window.softphone`.
    await page.waitForFunction(() => window.softphone?.isSignedIn, undefined, { polling: 50 });
    // `id` comes last so that the document's own id wins over a field of that name in its data.
    const list = (path: string) => service.documents.list(path).map(({ id, data }) => ({ ...data, id }));
    const flags = service.documents.get(`AccountFeatureFlags/${person.accountId}`);
    await page.evaluate((setup) => window.softphone.start(setup), {
      hasZelPbx: flags?.hasZelPbx,
      extension: service.zelPbx.credentialsFor(webUserId),
      accountId: person.accountId,
      userId: person.uid,
      phones: list(`users/${person.uid}/phones`),
      channels: list(`Accounts/${person.accountId}/channels`),
    } as unknown as PhoneSetup);
    const phone = new Softphone(page, service, webUserId);
    await phone.waitForStatus('CONNECTED');
    return phone;
  }

  /**
   * The function travels as source text and runs in the page, so it can use its parameter and the
   * page's globals but no variables of the test around it.
   */
  read<Result>(read: (phone: Phone) => Result | Promise<Result>): Promise<Result> {
    return this.page.evaluate(`(${read})(window.phone)`);
  }

  waitForStatus(status: string, timeout?: number): Promise<void> {
    return this.expectSoon((phone) => phone.getStatus(), status, timeout);
  }

  waitForState(state: string, timeout?: number): Promise<void> {
    // Before the first call `getInfo()` gives undefined, which just keeps the polling going.
    return this.expectSoon((phone) => phone.getInfo()?.state, state, timeout);
  }

  waitForEndOfCall(): Promise<void> {
    // Also true before any call, so dial first: `dial` has marked the phone as dialling by the
    // time it returns.
    return this.expectSoon((phone) => phone.isIdle(), true);
  }

  async expectSoon<Result>(
    read: (phone: Phone) => Result,
    expected: Result,
    timeout = 20_000,
  ): Promise<void> {
    // Hooks wait too, where `expect.poll` isn't allowed.
    await vi.waitFor(async () => expect(await this.read(read)).toEqual(expected), { timeout });
  }

  /** Doesn't wait for the INVITE. */
  async dial(number: string, senderNumber?: string): Promise<void> {
    // Without `senderNumber`, undefined reaches the page and the phone's default, the first of
    // `phones`, applies.
    await this.page.evaluate(([to, from]) => void window.phone.dial(to!, from), [
      number,
      senderNumber,
    ] as const);
  }

  /** Gives the code of the failure, if there was one. */
  press(operation: Operation, ...args: unknown[]): Promise<string | undefined> {
    // `evaluate` passes on a single argument, hence the pair of name and values.
    return this.page.evaluate(([name, values]) => window.phone.press(name, ...values), [
      operation,
      args,
    ] as const);
  }

  hears(): Promise<{ level: number; hz: number }> {
    return this.read((phone) => phone.listen());
  }

  /** The people on the other end whom the service plays, the first party first. */
  get partners() {
    const { zelPbx, classicPbx } = this.#service;
    return [...zelPbx.partnersOf(this.webUserId), ...classicPbx.partnersOf(this.webUserId)];
  }

  async callSomebody(number = '+4940123100'): Promise<void> {
    await this.dial(number);
    await this.waitForState('Established');
  }

  async hangUp(): Promise<void> {
    await this.press('terminate');
    await this.waitForEndOfCall();
  }
}
