/*
 * Drives the app through a telephone call as a user would and lets tests compare what the service
 * received with what was typed. `startAgent` seeds the browser's storage, starts the app, and
 * hands out an `Agent` once the PBX is ready and the inbox is on screen. `takeCall` has to come
 * first, because the `TakenCall` that it returns carries the session id and the name by which the
 * other methods find the log, the pushes and the CRM entries of that call. The locators are
 * getters, so each use looks at the screen afresh.
 */
import type { FrameLocator, Page } from 'playwright-core';
import { vi } from 'vitest';
import type { DorixContact } from '@/renderer/data';
import type { Service } from '@/service';
import type { PlayedLeg } from '@/service/pbx';
import { cardOf, type Pbx, seeInbox } from '../calls/pbxs';
import { type AppOptions, type RunningApp, startApp } from '../harness';

export const DRAFT_EDITS = 'POST /pendrel/call-log-drafts.edit';

export type TakenCall = { caller: PlayedLeg; sessionId: string; contact: DorixContact; name: string };

/** Somebody who takes calls from the customers in their CRM and logs them. */
export class Agent {
  /**
   * Index of the next customer. It only goes up, so one agent can take as many calls as there are
   * fitting contacts; after that `takeCall` finds `undefined` and throws.
   */
  #callCount = 0;

  constructor(
    readonly pbx: Pbx,
    readonly service: Service,
    readonly page: Page,
    readonly screen: Page | FrameLocator = page,
  ) {}

  get card() {
    return cardOf(this.screen);
  }

  get log() {
    return this.screen.locator('[aria-labelledby="slideover-title"] [data-detail-page-layout]');
  }

  get note() {
    return this.log.locator('[contenteditable="true"]').first();
  }

  get pushButton() {
    return this.log.locator('[data-cy="push-to-crm-overlay"] button');
  }

  /** Each call comes from another customer, who works for a company. */
  async takeCall(channelId = this.pbx.channelId, accept = 'Accept'): Promise<TakenCall> {
    const { accountId, crm } = this.pbx;
    const book = this.service.pendrel.bookOf(accountId);
    // The number has to belong to a single contact, or the card could show another name than the
    // one waited for below. The third call, for example, takes index 2 of the filtered list.
    const contact = book.contacts.filter(
      ({ source, organization, name, lastName, phoneNumbers: [number] }) =>
        source === crm &&
        organization &&
        (name ?? lastName) &&
        number &&
        book.findByNumber(number.e164).length === 1,
    )[this.#callCount++]!;
    const name = contact.name ?? `${contact.firstName} ${contact.lastName}`;
    const from = contact.phoneNumbers[0]!.e164;
    const caller = await this.pbx.ring(this.service, { from, channelId });
    await this.card.getByText(name).first().waitFor();
    await this.card.getByRole('button', { name: accept, exact: true }).click();
    await this.card
      .getByText(/00:\d\d/)
      .first()
      .waitFor();

    // The session id is the id of the inbox event. Stored numbers lack the plus sign, hence the
    // added one, and `terminatedAt` rules out events of calls that have ended.
    const [event] = this.service.documents
      .list(`Accounts/${accountId}/channels/${channelId}/inbox-events`)
      .filter(({ data }) => {
        const call = data.call as { remotePhoneNumber: string; terminatedAt: unknown };
        return `+${call.remotePhoneNumber}` === from && !call.terminatedAt;
      });
    return { caller, sessionId: event!.id, contact, name };
  }

  /** Returns when the note of this call has the caret. */
  async openLog({ name }: TakenCall): Promise<void> {
    await this.card.getByRole('button', { name: /^(Call Log|Anrufprotokollierung)/ }).click();
    await this.log.locator(`[contenteditable="true"][aria-label*="${name}"]:focus`).waitFor();
  }

  async choose(field: string, option: string): Promise<void> {
    await this.log.getByRole('combobox', { name: field }).click();
    await this.screen.getByRole('option', { name: option, exact: true }).click();
  }

  /** The edits that marked this call's draft ready, refused ones too. */
  pushesOf({ sessionId }: TakenCall) {
    // Both conditions matter: edits without `readyToSend` merely save the draft, and other calls
    // use the same route.
    return this.service.requests
      .received(DRAFT_EDITS)
      .map(({ body }) => body as { readyToSend?: true; correlationAttributes: { sessionId: string } })
      .filter((edit) => edit.readyToSend && edit.correlationAttributes.sessionId === sessionId);
  }

  entriesOf({ sessionId }: TakenCall) {
    return this.service.pendrel.crms.callEntries(sessionId);
  }
}

/** A computer that has just been asked how a call sounded. */
const RATING = { lastShownAt: Date.now(), weekNumber: 0, weeklyCount: 0, lastShownAtDayTiming: null };
export const WITHOUT_RATING = { 'call-rating-state': JSON.stringify(RATING) };

/** With the review after every call, if asked for, and without the question how the call sounded. */
export async function startAgent(
  pbx: Pbx,
  { reviewsEveryCall = false, ...options }: AppOptions & { reviewsEveryCall?: boolean } = {},
): Promise<{ app: RunningApp; agent: Agent }> {
  // The settings are serialised on their own and then once more inside `saved`, so they have to be
  // parsed twice.
  const settings = { callDetailSlideOverBehavior: 'open-after-call' };
  const saved = { settings: JSON.stringify(settings), _persist: JSON.stringify({ version: 12 }) };
  const storage = {
    ...WITHOUT_RATING,
    ...(reviewsEveryCall && { [`persist:${pbx.uid}`]: JSON.stringify(saved) }),
  };
  // `options` comes last: a `storage` or `user` given by the caller replaces the one built here as
  // a whole and is not merged with it.
  const app = await startApp({ user: pbx.user, storage, ...options });
  await vi.waitUntil(() => pbx.isReady(app.service), 60_000);
  await seeInbox(app.page);
  return { app, agent: new Agent(pbx, app.service, app.page) };
}
