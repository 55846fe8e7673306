/*
 * Leads one agent through a whole day in a single long test, once for each kind of PBX. Setup, a
 * missed call, the call back with recording, note and transfer, the log entry in the CRM and the
 * sign-out build on each other, so a failed step stops all that come after it. `pbx` covers the
 * differences between the two kinds, except for the name of the button that hands the call over.
 * The page is worked as a user would, and the service's documents, contacts and calls are read to
 * see what came of it.
 */
import { afterEach, expect, test } from 'vitest';
import type { Service } from '@/service';
import { Agent } from './callLogging/Agent';
import { classic, type Pbx, zel } from './calls/pbxs';
import { type RunningApp, signInAs, signOut, startApp } from './harness';
import { InboxDriver } from './inbox/InboxDriver';
import { setPermissions } from './settings/setPermissions';

const NOTE = 'Wants the brass pendants by Friday';

let app: RunningApp;
afterEach(() => app.close());

/**
 * Turns a prepared user back into one who has set nothing up, and so has to run before the
 * sign-in. Integrations and favourites are deleted, except those whose id starts with "PARLONA".
 */
function makeNewcomer({ documents }: Service, { uid }: Pbx) {
  documents.update(`users/${uid}`, {
    onboarding: { path: '/setup/start', completed: false },
    defaultCallLoggingEntityTypes: {},
    integrationConfiguration: {},
  });
  for (const collection of [`users/${uid}/integrations`, `users/${uid}/favorites`]) {
    for (const { id } of documents.list(collection)) {
      if (!id.startsWith('PARLONA')) documents.delete(`${collection}/${id}`);
    }
  }
}

test.each([
  ['zel', zel, 'Connect'],
  ['classic', classic, 'Transfer & leave'],
])('a first working day on the %s PBX', { timeout: 240_000 }, async (_kind, pbx, handOver) => {
  // The app starts signed out so that the user's documents can be changed first, and without
  // permissions so that the setup has to obtain the microphone.
  app = await startApp({
    signIn: false,
    hasPermissions: false,
    hasNews: true,
    storage: { audioSetupCompleted: '' },
  });
  const { page, context, service } = app;
  const { accountId, channelId } = pbx;
  const agent = new Agent(pbx, service, page);
  const inbox = new InboxDriver(page, service, accountId, channelId);
  // `exact` applies to strings only; a regular expression matches as it is written.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const press = (name: string) => agent.card.getByRole('button', { name, exact: true }).click();
  // Collects uncaught errors from before the sign-in to the sign-out, so that one that does no
  // visible harm still fails the test at the end.
  const crashes: string[] = [];
  page.on('pageerror', ({ message }) => crashes.push(message));
  makeNewcomer(service, pbx);
  inbox.seed({});

  // The setup, with a CRM.
  await signInAs(page, pbx.user);
  await button('Start').click();
  await button(/^Microphone/).click();
  await setPermissions(app, 'granted');
  await button('Next').click();
  await button('Save Preferences').click();
  await button(/Salesforce$/).click();
  // The wait for the new page has to begin before the click, or the consent window could open
  // unnoticed.
  const [consent] = await Promise.all([context.waitForEvent('page'), button(/Connect to/).click()]);
  await consent.getByRole('button', { name: 'Allow' }).click();
  await consent.getByRole('heading', { name: 'Connected' }).waitFor();
  await consent.close();
  await page.getByRole('checkbox', { name: 'Contacts' }).check();
  await page.getByRole('checkbox', { name: 'Summary' }).check();
  await button('Save & start app').click();
  await button('Next').click();
  await button('Done').click();

  // A customer gets no answer and leaves a voicemail.
  const book = service.pendrel.bookOf(accountId);
  // The contacts have to be there before the phone rings, since the caller is to be recognised by
  // number.
  await expect.poll(() => book.countOf('SALESFORCE')).toBeGreaterThan(0);
  await expect.poll(() => pbx.isReady(service)).toBe(true);
  // Takes a contact with a last name and at least one number, as both are needed: the number to
  // call from, the name to look for on the card.
  const customer = book.contacts.find(
    ({ source, lastName, phoneNumbers }) => source === 'SALESFORCE' && lastName && phoneNumbers[0],
  )!;
  const name = `${customer.firstName} ${customer.lastName}`;
  const from = customer.phoneNumbers[0]!.e164;
  await pbx.ring(service, { from });
  await agent.card.getByText(name).first().waitFor();
  // The caller's wait ends as unanswered, which leads on to the voicemail played below.
  pbx.getCall(service)!.leg.hangUp('noAnswer');
  // The missed call is the first document of the inbox at this point. The call back is later found
  // as the one with another id.
  const missed = service.documents.list(inbox.path)[0]!.id;
  await inbox.row(missed).getByText(name).click();
  await inbox.event(missed).getByRole('button', { name: 'Play voicemail', exact: true }).click();
  // From 00:01 to 00:09, so an empty recording of 00:00 doesn't pass.
  await expect.poll(() => page.locator('[data-recording-duration]').textContent()).toMatch(/^00:0[1-9]/);
  await page.keyboard.press('Escape');

  // The call back is recorded, gets a note and goes on to somebody else.
  await inbox.thread.getByRole('button', { name: 'Dial' }).click();
  await press('Record');
  await button('Start recording').click();
  await expect.poll(() => pbx.getCall(service)?.isRecorded).toBe(true);
  const sessionId = service.documents.list(inbox.path).find(({ id }) => id !== missed)!.id;
  await agent.note.click();
  await page.keyboard.type(NOTE);
  await press('Transfer');
  await page.getByRole('dialog').getByRole('combobox').fill(pbx.target);
  await page.getByRole('option', { name: pbx.target, disabled: false }).click();
  // The other side has to have answered before the call is handed over.
  await expect.poll(() => pbx.getCall(service)?.call.transfer?.legs.TARGET.isAnswered).toBe(true);
  await press(handOver);
  // The review counts down and logs the call; then the app asks how it sounded.
  await page.getByRole('dialog').getByRole('button', { name: '👍' }).click();
  await expect
    .poll(() => service.pendrel.crms.callEntries())
    .toMatchObject([
      {
        sessionId,
        entity: { id: customer.id, source: 'SALESFORCE' },
        direction: 'OUT',
        note: `<p>${NOTE}</p>`,
      },
    ]);

  // It is all in the customer's thread, where the call back has settled the voicemail.
  await expect.poll(inbox.threadIds).toEqual([sessionId, missed]);
  await inbox.event(sessionId).getByText(NOTE).waitFor();
  // Gives those of the two calls that are still unresolved. "Mark open" brings back only the newer
  // one, so the list goes from none to `sessionId` and back to none.
  const openCalls = () => [sessionId, missed].filter((id) => inbox.stored(id)?.unresolved);
  await expect.poll(openCalls).toEqual([]);
  await inbox.thread.getByRole('button', { name: 'Mark open' }).click();
  await expect.poll(openCalls).toEqual([sessionId]);
  await inbox.thread.getByRole('button', { name: 'Mark done' }).click();
  await expect.poll(openCalls).toEqual([]);

  await signOut(page);
  await button('Login').waitFor();
  // Signing out also has to take the phone off the PBX.
  await expect.poll(() => pbx.isReady(service)).toBe(false);
  expect(crashes).toEqual([]);
});
