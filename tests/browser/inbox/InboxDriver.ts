/*
 * Drives one channel's inbox from both ends: it writes calls into the service's documents and
 * reads back what the page shows of them. A test seeds calls under ids of its choice, opens the
 * inbox, and then compares rowIds, threadIds and route with stored. The same ids serve as document
 * names and as attributes of rows and thread events, which ties both ends together. Several
 * drivers may share a page or a service.
 */
import type { Page } from 'playwright-core';
import type { Service } from '@/service';

type SeededCall = {
  from: string;
  open?: boolean;
  minutesAgo?: number;
  call?: object;
  documentation?: object;
};

/** One channel's inbox, as its user sees it and as the service stores it. */
export class InboxDriver {
  readonly path: string;
  /**
   * Isn't reset by seed: the first two calls are 10 and 11 minutes old, and those of a later seed
   * are older still.
   */
  #callCount = 0;

  constructor(
    readonly page: Page,
    readonly service: Service,
    accountId: string,
    readonly channelId: string,
  ) {
    this.path = `Accounts/${accountId}/channels/${channelId}/inbox-events`;
  }

  get list() {
    return this.page.getByRole('region', { name: 'Inbox list' });
  }
  get thread() {
    return this.page.getByRole('region', { name: 'Contact dialog' });
  }
  get filter() {
    return this.page.locator('[data-button=inbox-filter]');
  }
  /**
   * These are arrow functions in fields, so a test can hand inbox.rowIds to a poll without losing
   * the instance.
   */
  row = (id: string) => this.page.locator(`[data-list-item-inbox-event-testid="${id}"]`);
  event = (id: string) => this.page.locator(`[data-thread-event="${id}"]`);
  rowIds = () => this.#readAll('data-list-item-inbox-event-testid');
  threadIds = () => this.#readAll('data-thread-event');
  stored = (id: string) => this.service.documents.get(`${this.path}/${id}`);
  /** What follows `inbox` in the address. */
  route = () => this.page.url().split('/inbox')[1];

  /** Replaces the channel's calls with these, newest first; missed ones unless they say otherwise. */
  seed(calls: Record<string, SeededCall>): void {
    for (const { id } of this.service.documents.list(this.path))
      this.service.documents.delete(`${this.path}/${id}`);
    // A call's own minutesAgo comes later in the spread and wins over the counted one.
    for (const [id, call] of Object.entries(calls))
      this.add(id, { minutesAgo: 10 + this.#callCount++, ...call });
  }

  /**
   * Without minutesAgo the call is from this moment, so it ranks above the seeded ones. Fields in
   * call override the defaults of a missed call.
   */
  add(id: string, { from, open = false, minutesAgo = 0, call, documentation }: SeededCall): void {
    const startedAt = new Date(Date.now() - minutesAgo * 60_000);
    this.service.documents.set(`${this.path}/${id}`, {
      call: {
        sessionId: id,
        onPhoneNumber: '494066969150',
        remotePhoneNumber: from.replace('+', ''),
        startedAt,
        terminatedAt: startedAt,
        terminatedReason: 'CANCELLED',
        direction: 'INCOMING',
        state: 'MISSED',
        ...call,
      },
      documentation,
      unresolved: open,
      owner: documentation ? 'w101' : null,
    });
  }

  /** Comes from another screen, with the filter All. */
  async open(route = ''): Promise<void> {
    // Leaving first makes sure that the list seen afterwards is a new one.
    await this.page.goto(`${this.service.url}/#/main/contacts`);
    await this.list.waitFor({ state: 'detached' });
    await this.page.goto(`${this.service.url}/#/main/channels/${this.channelId}/inbox${route}`);
    // The button toggles, so it may be clicked only while it says Open.
    if ((await this.filter.textContent()) === 'Open') await this.filter.click();
    await this.#waitForList();
  }

  async switchFilter(): Promise<void> {
    await this.filter.click();
    await this.#waitForList();
  }

  async useRowAction(id: string, name: string): Promise<void> {
    await this.row(id).locator('button[id]').first().hover();
    await this.row(id).getByRole('button', { name, exact: true }).click();
  }

  #waitForList() {
    // Attached is enough, since in a narrow window the thread can hide the list.
    return this.page.locator('[aria-label="Inbox list"][aria-busy=false]').waitFor({ state: 'attached' });
  }

  /**
   * Returns the ids in document order and leaves out elements that are inert.
   */
  #readAll(attribute: string) {
    return this.page
      .locator(`[${attribute}]:not([inert])`)
      .evaluateAll((all, name) => all.map((each) => each.getAttribute(name)), attribute);
  }
}
