/*
 * Drives the whole app in a browser against the local service and checks how contacts are listed,
 * searched, edited, deleted and made favourites. One app with one database serves the tests in
 * order, so what a test changes is still there for the next. They steer the timing through the
 * service: a held request waits until it is released, a refused one fails, and reportChange tells
 * the app that a CRM has news. Many then compare the form on the screen with what the service
 * received or stored.
 */
import type { Route } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import type { DorixContact } from '@/renderer/data';
import { NORDHAUS } from '@/service/demo/people';
import { cardOf } from './calls/pbxs';
import { doubleClick } from './doubleClick';
import { type RunningApp, signOut, startApp } from './harness';

const USER = 'users/lena-brandt';
const FAVORITES = `${USER}/favorites`;

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
  await app.page.waitForURL(/inbox/);
});
afterAll(() => app.close());
beforeEach(async () => {
  const close = panel().getByRole('button', { name: 'Close', exact: true });
  if (await close.isVisible()) await close.click();
  // Goes to another page first, because opening the address that is already shown would change
  // nothing. The wait for the tab makes sure that the contacts were really left before they are
  // opened again.
  await visit('channels/private/favorites');
  await app.page.getByRole('tab', { name: 'Favorites' }).waitFor();
  await visit('contacts');
  await row(/./).waitFor();
});

/**
 * Addresses differ only after the #, so going to one doesn't load the page again: the app keeps
 * what it holds in memory from test to test.
 */
const visit = (path: string) => app.page.goto(`${app.service.url}/#/main/${path}`);
/**
 * Playwright applies exact to strings alone; a regular expression still matches a part of the
 * name.
 */
const button = (name: string | RegExp) => app.page.getByRole('button', { name, exact: true });
const textbox = (name: string | RegExp) => app.page.getByRole('textbox', { name });
const text = (words: string | RegExp) => app.page.getByText(words).first();
const list = () => app.page.getByRole('list', { name: 'Contacts' });
const row = (name: RegExp) => list().getByRole('button', { name }).first();
const panel = () => app.page.locator('[data-detail-page-layout]');
const focusedText = () => app.page.evaluate(() => document.activeElement?.textContent ?? '');
/** The snackbars of earlier tests may lie on the button, and a form that opens may take the focus from it. */
const startCreating = () => button('Create contact').dispatchEvent('click');
/**
 * The bodies come in the order in which the requests were received, so at(-1) is the latest.
 */
const sent = (start: string) => app.service.requests.received(start).map(({ body }) => body);
const favoriteIds = () => app.service.documents.list(FAVORITES).map(({ data }) => data.contactId);
const nameOf = ({ name, firstName, lastName }: DorixContact) => name ?? `${firstName} ${lastName}`;
/**
 * The app follows this document, and the new date makes it fetch the contacts again. Changing the
 * book alone would go unnoticed.
 */
const reportChange = () =>
  app.service.documents.update(`${USER}/integrations/HUBSPOT`, { lastContactChangeAt: new Date() });

/**
 * The refusal is also lifted when the test ends, so a test that fails halfway doesn't leave the
 * service refusing for the next. For this reason recover may run twice.
 */
function refuse(start: string) {
  const recover = app.service.requests.refuse(start, 503);
  onTestFinished(() => void recover());
  return recover;
}

/**
 * Searches first, since the list builds only the rows in view and the one that is wanted may not
 * be among them.
 */
async function openDetail(name: string) {
  await textbox('Search contact').fill(name);
  await row(new RegExp(name)).click();
  await panel().getByText(name).waitFor();
}

async function chooseFromMenu(entry: string) {
  await panel().locator('header').getByRole('button', { name: 'Open context menu' }).click();
  await app.page.getByRole('menuitem', { name: entry }).click();
}

async function choose(select: string, option: string) {
  await app.page.getByRole('combobox', { name: select }).last().click();
  await app.page.getByRole('option', { name: option, exact: true }).click();
}

test('the arrow keys lead far down the list, which pages on and builds only the rows in view', async () => {
  const { keyboard } = app.page;
  await row(/Derya Aydin/).waitFor();
  await textbox('Search contact').focus();
  await keyboard.press('ArrowDown');
  await keyboard.press('ArrowUp');
  expect(await focusedText()).toContain('Derya Aydin');

  const { contacts } = app.service.pendrel.bookOf(NORDHAUS.accountId);
  // The walk down the list stops at the first row with the name, so a contact that shares its name
  // with another would not do.
  const hasNamesake = (contact: DorixContact) =>
    contacts.some((other) => other !== contact && nameOf(other) === nameOf(contact));
  const farDown = contacts
    .slice(120)
    .find((each) => each.source === 'HUBSPOT' && each.lastName && !hasNamesake(each))!;
  const name = nameOf(farDown);
  // The limit ends the walk when the row never comes, and the checks below then fail instead of
  // the loop running on.
  for (let step = 0; step < 400 && !(await focusedText()).includes(name); step++)
    await keyboard.press('ArrowDown');
  // The book has more than 120 contacts, but only the rows around the focus may be in the
  // document.
  await expect.poll(() => list().getByRole('button').count()).toBeLessThan(40);
  await keyboard.press('Enter');
  await panel().getByText(name).waitFor();
  await keyboard.press('Escape');
  await expect.poll(focusedText).toContain(name);

  // With the focused row gone, the next one has the focus.
  const next = await list().evaluate((rows) => rows.querySelector('li:has(:focus) + li')?.textContent);
  // The text of the following row was read while the focus still marks its place; after the
  // deletion there is nothing left to find it by.
  await keyboard.press('Enter');
  // With the list held back, the row has to disappear and the focus to move by the app's own
  // doing, not through a list that was loaded anew.
  const release = app.service.requests.hold('/pendrel/contacts.list');
  onTestFinished(() => void release());
  await chooseFromMenu('Delete contact');
  await button('Delete').click();
  await row(new RegExp(name)).waitFor({ state: 'detached' });
  await app.page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(focusedText).toBe(next);
  // The top of the list is still out of view, so the deletion hasn't thrown the list back to its
  // start.
  expect(await row(/Derya Aydin/).count()).toBe(0);
}, 120_000);

test('a search needs three characters and keeps to the scope; a failed one can be tried again', async () => {
  // Four characters are typed, but the blanks at the end don't count, which leaves two.
  await textbox('Search contact').fill('pa  ');
  await text('Enter at least 3 characters').waitFor();
  await app.page.getByRole('tab', { name: 'internal' }).click();
  const recover = refuse('/pendrel/contacts.search');
  await textbox('Search contact').fill('pau');
  await button('Reload').waitFor();
  // A search that failed has found out nothing, so it must not claim to have found none.
  expect(await text('0 found').count()).toBe(0);
  recover();
  await button('Reload').click();
  await row(/Paula Reimers/).waitFor();
  await expect.poll(() => list().getByRole('button').count()).toBe(1);
  await text('1 found').waitFor();
});

test('a CRM that is down is an error, not an empty list or a dead favourite', async () => {
  const { documents } = app.service;
  // Two requests fail here: the look-up of single favourites and the list itself. The favourite
  // added below has an id that the CRM doesn't know, but as long as the CRM is down the app can't
  // tell that.
  const recoverGet = refuse('/pendrel/contacts.get');
  const recoverList = refuse('/pendrel/contacts.list');
  documents.set(`${FAVORITES}/dead`, {
    contactId: 'HUBSPOT_404',
    integrationName: 'HUBSPOT',
    displayName: 'Gerd Gone',
  });
  await app.page.getByRole('tab', { name: 'contacts' }).click();
  await button('Reload').waitFor();
  // The name comes from the favourite's own document. The row reports an error and offers no
  // removal, since a favourite that can't be looked up may well exist.
  await row(/Gerd Gone.*went wrong/).waitFor();
  expect(await button('Remove from favorites').count()).toBe(0);

  recoverGet();
  recoverList();
  await button('Reload').click();
  await row(/Aaron/).waitFor();
  await text('1 favorite could not be found in the CRM contacts.').waitFor();
  await button('Remove from favorites').click();
  await expect.poll(favoriteIds).not.toContain('HUBSPOT_404');
  // Only the dead favourite was removed; those whose look-up had failed for a time are still
  // there.
  expect(favoriteIds()).toHaveLength(6);
});

test('a new contact keeps what was typed and chosen, and reaches its CRM with only what that supports', async () => {
  await startCreating();
  // This field belongs to the form for the first CRM. It is left filled to show that it isn't sent
  // to the other one, which takes a full name instead.
  await textbox('Last Name').fill('Typed for HubSpot');
  // Half of it would be a number of its own.
  await textbox('Enter phone number').pressSequentially('49 40 66969201');
  expect(await textbox('Enter phone number').inputValue()).toBe('49 40 66969201');
  await textbox('Enter phone number').fill('03023125991');
  await choose('CRM / Contacts', 'parlona');
  await textbox('Full Name').fill('Aaa Neu');
  await app.page.getByRole('checkbox', { name: 'Share contact' }).click();
  await app.page.getByRole('checkbox', { name: 'Add to favorites' }).click();
  // Escape in an open list closes the list, not the form.
  await app.page.getByRole('combobox', { name: 'Select the type of phone number' }).click();
  await app.page.getByRole('option', { name: 'Home' }).waitFor();
  await app.page.keyboard.press('Escape');
  // Nor does a second Escape reach it while the dialog above still closes.
  await app.page.getByRole('button', { name: /Start call/ }).click();
  await app.page.getByRole('dialog').waitFor();
  await app.page.keyboard.press('Escape');
  await app.page.keyboard.press('Escape');
  // News from the CRM arrives while the form is open and must not reset it.
  reportChange();

  const recover = refuse('POST /pendrel/contacts.create');
  await button('Save').click();
  await text('CRM returned error').waitFor();
  recover();
  // The address belongs to a colleague already, so the field is marked as invalid and the form
  // stays open. Once it is cleared, Enter in another field saves.
  await textbox('E-Mail').fill(app.service.pendrel.bookOf(NORDHAUS.accountId).find('PARLONA', 'w102').email!);
  await textbox('E-Mail').press('Enter');
  await textbox('E-Mail').and(app.page.locator('[aria-invalid]')).waitFor();
  await textbox('E-Mail').clear();
  await textbox('Full Name').press('Enter');
  await panel().getByText('Private').waitFor();
  // Neither the last name nor the emptied e-mail is sent. The number typed as 03023125991 goes out
  // as +493023125991, and the wish for a favourite isn't part of the contact.
  expect(sent('POST /pendrel/contacts.create').at(-1)).toEqual({
    integrationName: 'PARLONA',
    data: {
      name: 'Aaa Neu',
      scope: 'PRIVATE',
      phoneNumbers: [{ label: 'WORK', phoneNumber: '+493023125991' }],
    },
  });
  // One row stands among the favourites and one in the list of contacts.
  await expect
    .poll(() =>
      list()
        .getByRole('button', { name: /Aaa Neu/ })
        .count(),
    )
    .toBe(2);
});

test('a contact that its CRM has taken without an answer is changed by the next try, not created again', async () => {
  await startCreating();
  await textbox('Last Name').fill('Lost');
  await textbox('E-Mail').fill('lost@example.com');
  await textbox('Enter phone number').fill('230');
  // The request is passed on, so the CRM stores the contact, but its answer is thrown away. To the
  // app this looks like a failed save. It happens once; the next try gets through.
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await app.page.route('**/contacts.create', loseAnswer, { times: 1 });
  await button('Save').click();
  await text('CRM returned error').waitFor();
  await textbox('E-Mail').fill('found@example.com');
  await button('Save').click();
  await panel().getByText('found@example.com').waitFor();
  const { contacts } = app.service.pendrel.bookOf(NORDHAUS.accountId);
  // The list holds a single contact with the second address: a second creation would leave one
  // with each.
  expect(contacts.filter(({ lastName }) => lastName === 'Lost')).toMatchObject([
    { email: 'found@example.com', phoneNumbers: [{ e164: '230' }] },
  ]);
});

test('a form that was left while it was saved comes back after a failure, and creates nothing twice', async () => {
  const { page, service } = app;
  const question = page.getByRole('dialog', { name: 'Confirmation' });
  const wayBack = (message: string) =>
    page.getByRole('alert').filter({ hasText: message }).getByRole('button', { name: 'Show', exact: true });
  await openDetail('Dolores Whitfield');
  await chooseFromMenu('Edit contact');
  await textbox('Organization').fill('Left Ltd');
  const release = service.requests.hold('POST /pendrel/contacts.update');
  await button('Save').click();
  await page.keyboard.press('Escape');
  // Set while the request is still waiting, so the save fails only after the form has been left.
  // Its failure can then be shown in a snackbar alone.
  refuse('POST /pendrel/contacts.update');
  release();
  await wayBack('Contact could not be saved').waitFor();

  await startCreating();
  await choose('CRM / Contacts', 'parlona');
  await textbox('Full Name').fill('Left Behind');
  await page.getByRole('checkbox', { name: 'Share contact' }).click();
  // Closes the panel between the moment the CRM has stored the contact and the loss of the answer,
  // so the form is certainly left while its save is under way.
  const leaveAndLoseAnswer = async (route: Route) => {
    await route.fetch();
    await panel().getByRole('button', { name: 'Close', exact: true }).click();
    await route.abort();
  };
  await page.route('**/contacts.create', leaveAndLoseAnswer, { times: 1 });
  await button('Save').click();
  await wayBack('CRM returned error').waitFor();

  await startCreating();
  // The way back now leads over a form with something typed in it. Cancel has to keep that text as
  // well as the snackbar; only the second click, with its consent, swaps the forms.
  await textbox('Last Name').fill('Half a wo');
  await wayBack('CRM returned error').click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  expect(await textbox('Last Name').inputValue()).toBe('Half a wo');
  await wayBack('CRM returned error').click();
  await question.getByRole('button', { name: 'Discard changes' }).click();
  await wayBack('CRM returned error').waitFor({ state: 'detached' });
  expect(await textbox('Full Name').inputValue()).toBe('Left Behind');

  // The form that came back is itself unsaved, so the other snackbar must ask too. After the save
  // nothing stands in its way, and the same button opens the first form without a question.
  await wayBack('Contact could not be saved').click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await button('Save').click();
  await panel().getByText('Private').waitFor();
  const { contacts } = service.pendrel.bookOf(NORDHAUS.accountId);
  // The CRM had stored this contact when the answer was lost, so saving the form again must not
  // add another.
  expect(contacts.filter(({ name }) => name === 'Left Behind')).toHaveLength(1);
  await wayBack('Contact could not be saved').click();
  await expect.poll(() => textbox('Organization').inputValue()).toBe('Left Ltd');
});

test('what only a snackbar leads back to is not lost without a question, until its contact is saved anew', async () => {
  const { page, service } = app;
  const update = 'POST /pendrel/contacts.update';
  // Asks the page as a browser would before leaving it: dispatchEvent returns false when a
  // listener cancels the event, so true here means that the user would be asked.
  const asksBeforeReload = () =>
    page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })));
  await openDetail('Dolores Whitfield');
  await chooseFromMenu('Edit contact');
  await textbox('Organization').fill('Left Ltd');
  const release = service.requests.hold(update);
  await button('Save').click();
  await page.keyboard.press('Escape');
  await textbox('Organization').waitFor({ state: 'detached' });
  // The form is gone and its save still open, and already now the text would be lost with the
  // page.
  await expect.poll(asksBeforeReload).toBe(true);
  const recover = refuse(update);
  release();
  await button('Show').waitFor();
  recover();
  // The service works again, but the text exists only behind the snackbar, so leaving the page and
  // signing out both still have to ask.
  await expect.poll(asksBeforeReload).toBe(true);
  await signOut(page);
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();

  // Saving the same contact anew makes the older text obsolete: its snackbar goes, and with it the
  // question.
  await chooseFromMenu('Edit contact');
  await textbox('Organization').fill('Saved Ltd');
  await button('Save').click();
  await panel().getByText('Saved Ltd').waitFor();
  await button('Show').waitFor({ state: 'detached' });
  await expect.poll(asksBeforeReload).toBe(false);
});

test("a caller's number is added to a contact, and the running call shows the name", async () => {
  const { page, service } = app;
  const caller = await service.zelPbx.ring({ to: 'w101', from: '+494055512399' });
  onTestFinished(() => caller.hangUp());
  await button('Accept').click();
  await page.getByRole('button', { name: /040 55512399/ }).click();
  await page.getByRole('menuitem', { name: 'Add to contact' }).click();
  await page.getByRole('combobox', { name: 'Search contact' }).fill('dolores');
  await page.getByRole('option', { name: 'Dolores Whitfield', selected: true }).waitFor();
  await page.keyboard.press('Enter');

  // Emptying a field counts as touching it, so the empty value has to win over what a colleague
  // enters.
  await textbox('Organization').fill('');
  // What a colleague changes meanwhile overwrites no touched field, and isn't overwritten by the others.
  const contact = service.pendrel.bookOf(NORDHAUS.accountId).find('HUBSPOT', 'abroad');
  // Changes the book directly, as a colleague would elsewhere. The form takes over the new e-mail,
  // which nobody touched, but not the organization.
  Object.assign(contact, { organization: 'Changed', email: 'changed@example.com' });
  reportChange();
  await expect.poll(() => textbox('E-Mail').inputValue()).toBe('changed@example.com');
  await button('Save').click();
  await panel().getByText('+1 415 555 0171').waitFor();
  // Shows both rules in one request: the organization stays empty, the e-mail is the colleague's,
  // and the caller's number stands after the one that was there.
  expect(sent('POST /pendrel/contacts.update').at(-1)).toMatchObject({
    contactId: 'abroad',
    data: {
      organization: '',
      email: 'changed@example.com',
      phoneNumbers: [
        { label: 'WORK', phoneNumber: '+14155550171' },
        { label: 'MOBILE', phoneNumber: '+494055512399' },
      ],
    },
  });
  // The number on the card of the running call has given way to the name.
  await button('Dolores Whitfield').waitFor();
});

test('a renamed favourite moves to its new place, and the omnibar knows the name', async () => {
  const { page } = app;
  await row(/Georg Winkler/).click();
  await chooseFromMenu('Edit contact');
  await textbox('First Name').fill('Aa');
  await textbox('Last Name').fill('Erster');
  // While the update is held, the panel goes on showing the old name; the new one may appear only
  // after the release.
  const release = app.service.requests.hold('POST /pendrel/contacts.update');
  await button('Save').click();
  await page.keyboard.press('Escape');
  await panel().getByText('Georg Winkler').waitFor();
  release();
  await panel().getByText('Aa Erster').waitFor();
  // The pattern matches any row, so this is the first one, where the new name now belongs by the
  // alphabet.
  await expect.poll(() => row(/./).textContent()).toContain('Aa Erster');
  await page.getByRole('button', { name: /Start call/ }).click();
  await page.getByRole('option', { name: /Aa Erster/ }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

test('a form outlasts the end of a call that asks for a review, and the call is logged', async () => {
  const { service } = app;
  const sessionId = 'ends-while-typing';
  const caller = await service.zelPbx.ring({
    to: 'w101',
    from: '+14155550171',
    ownNumber: '+494066969120',
    channelId: 'service-hotline',
    sessionId,
  });
  await startCreating();
  await textbox('Last Name').fill('Half a wo');
  await button('Accept').click();
  await caller.answered;
  await button('Hold').waitFor();
  caller.hangUp();
  // Waits for the log first, which shows that the end of the call has been dealt with. Only then
  // does a look at the form prove that it has outlasted it.
  await expect.poll(() => service.pendrel.crms.callEntries(sessionId)).not.toEqual([]);
  await expect.poll(() => textbox('Last Name').inputValue()).toBe('Half a wo');
});

test('a caller who is saved as a contact over the end of the call gets its log, also when the form is left early', async () => {
  const { page, service } = app;
  const leg = { to: 'w101', from: '+494055512366', ownNumber: '+494066969201', channelId: 'own-w101' };
  const caller = await service.zelPbx.ring({ ...leg, sessionId: 'saved-late' });
  await button('Accept').click();
  await caller.answered;
  await cardOf(page)
    .getByRole('button', { name: /040 55512366/ })
    .click();
  await page.getByRole('menuitem', { name: 'Create new contact' }).click();
  await textbox('Last Name').fill('Late');
  caller.hangUp();
  // The card has to be gone before the contact is saved, so that the save surely comes after the
  // end of the call.
  await cardOf(page).waitFor({ state: 'detached' });
  const release = service.requests.hold('POST /pendrel/contacts.create');
  onTestFinished(release);
  await button('Save').click();
  // Leaves the form while the creation is held. The log can be written only once the contact
  // exists, so this work has to go on without the form.
  await page.keyboard.press('Escape');
  await panel().waitFor({ state: 'detached' });
  release();
  await expect
    .poll(() => service.pendrel.crms.callEntries('saved-late'))
    .toMatchObject([{ entity: { source: 'HUBSPOT', type: 'contacts' } }]);
});

test('a half-typed contact gives way to a channel or another contact only after a question', async () => {
  const { page } = app;
  const question = page.getByRole('dialog', { name: 'Confirmation' });
  const openChannel = () => page.getByRole('navigation').getByText('Werkstatt').click();
  // Text that was typed and cleared again leaves nothing to lose, so the channel opens without a
  // question.
  await startCreating();
  await textbox('Last Name').fill('Taken back');
  await textbox('Last Name').clear();
  await openChannel();
  await panel().waitFor({ state: 'detached' });

  await visit('contacts');
  await startCreating();
  await textbox('Last Name').fill('Half a wo');
  // Asking for a new contact again must leave the half-typed one as it is.
  await startCreating();
  // Two quick clicks may raise one question only: after a single Cancel no dialog is left.
  await doubleClick(page.getByRole('navigation').getByText('Werkstatt'));
  await question.getByRole('button', { name: 'Cancel' }).click();
  await question.waitFor({ state: 'detached' });
  expect(await textbox('Last Name').inputValue()).toBe('Half a wo');
  await row(/Derya Aydin/).click();
  await question.getByRole('button', { name: 'Discard changes' }).click();
  await panel().getByText('Derya Aydin').waitFor();
});

test('what is typed into a contact while that is being saved stays in the form', async () => {
  await openDetail('Dolores Whitfield');
  await chooseFromMenu('Edit contact');
  await textbox('Organization').fill('Whitfield');
  await textbox('Enter phone number').first().fill('+1 415 555 0172');
  const release = app.service.requests.hold('POST /pendrel/contacts.update');
  await button('Save').click();
  // Typed after the save has been sent, so it isn't part of that request. The form must stay open
  // with it and offer to save again.
  await textbox('Organization').fill('Whitfield & Sons');
  release();
  // The button can be disabled while a save runs, so the click waits for the enabled one.
  await button('Save').and(app.page.locator(':enabled')).click();
  await panel().getByText('Whitfield & Sons').waitFor();
  const saved = app.service.pendrel.bookOf(NORDHAUS.accountId).find('HUBSPOT', 'abroad');
  // The number was in the form for both saves, and the second must not add it once more.
  expect(saved.phoneNumbers.filter(({ e164 }) => e164 === '+14155550172')).toHaveLength(1);
});

test('a number that a colleague stores while it is typed stands in the form once', async () => {
  await openDetail('Dolores Whitfield');
  await chooseFromMenu('Edit contact');
  await textbox('Enter phone number').first().fill('+1 415 555 0175');
  const count = await textbox('Enter phone number').count();
  const contact = app.service.pendrel.bookOf(NORDHAUS.accountId).find('HUBSPOT', 'abroad');
  // The colleague stores the very number that stands in the form. Taken for a further one, it
  // would add a field.
  contact.phoneNumbers[0]!.e164 = '+14155550175';
  contact.email = 'quicker@example.com';
  reportChange();
  // The e-mail was changed along with the number as a sign that the news has reached the form;
  // counted earlier, the fields would prove nothing.
  await expect.poll(() => textbox('E-Mail').inputValue()).toBe('quicker@example.com');
  expect(await textbox('Enter phone number').count()).toBe(count);
});

test('a colleague whose look-up has failed opens with the first click after that', async () => {
  const recover = refuse('/pendrel/contacts.get');
  await visit('channels/service-hotline/availability');
  // Visiting an address keeps the app in memory, so it takes a reload to have the look-ups made
  // again, this time against the refusal.
  await app.page.reload();
  const colleague = app.page.getByRole('listitem').filter({ hasText: 'Mats Olsen' });
  await colleague.getByRole('button').first().click();
  // The first click falls into the failure. After the recovery one more click is enough, without a
  // reload.
  recover();
  await colleague.getByRole('button').first().click();
  await panel().getByText('Mats Olsen').waitFor();
});

test('a favourite goes only when its contact has really been deleted', async () => {
  await openDetail('Özlem Übelacker');
  await button('Add to favorites').click();
  await expect.poll(favoriteIds).toContain('HUBSPOT_umlauts');
  // Tries the three ways a deletion can go: called off in the dialog, refused by the CRM, and
  // done. The favourite may disappear after the last one only.
  await chooseFromMenu('Delete contact');
  await button('Delete').waitFor();
  await app.page.keyboard.press('Escape');
  await button('Delete').waitFor({ state: 'hidden' });

  const recover = refuse('POST /pendrel/contacts.delete');
  await chooseFromMenu('Delete contact');
  await button('Delete').click();
  await text('The contact could not be deleted').waitFor();
  expect(favoriteIds()).toContain('HUBSPOT_umlauts');

  recover();
  await chooseFromMenu('Delete contact');
  await button('Delete').click();
  // The search still holds the name of the contact, so the list is empty once it is deleted.
  await text('No results found').waitFor();
  await expect.poll(favoriteIds).not.toContain('HUBSPOT_umlauts');
});

test('the star follows the clicks while the database is late, and goes back when it refuses', async () => {
  const { requests } = app.service;
  const count = () => favoriteIds().filter((id) => id === 'HUBSPOT_accents').length;
  await openDetail('Émile Étienne');
  const release = requests.hold(`WRITE ${FAVORITES}`);
  // The name of the button changes with its state, so finding the next one at all shows that the
  // star follows although no write has been answered.
  for (const name of ['Add to', 'Remove from', 'Add to']) await button(`${name} favorites`).click();
  // Records each later change of the label in an array that lives in the page. The handle always
  // reads its present content.
  const labels = await button('Remove from favorites').evaluateHandle((star) => {
    const seen: (string | null)[] = [];
    new MutationObserver(() => seen.push(star.ariaLabel)).observe(star, { attributeFilter: ['aria-label'] });
    return seen;
  });
  release();
  await expect.poll(count).toBe(1);
  await textbox('Search contact').clear();
  await row(/Émile Étienne/).waitFor();
  // The late answers to the three writes come in while the star already shows the final state, so
  // none of them may make it flicker.
  expect(await labels.jsonValue()).toEqual([]);

  refuse(`WRITE ${FAVORITES}`);
  await button('Remove from favorites').click();
  // This time the click shows at once and the refusal turns it back, which leaves exactly two
  // changes in the same array.
  await expect.poll(() => labels.jsonValue()).toEqual(['Add to favorites', 'Remove from favorites']);
  expect(count()).toBe(1);
});

test('a contact that two windows make a favourite at once is one favourite', async () => {
  const other = await app.context.newPage();
  onTestFinished(() => other.close());
  // Keeps the writes of both windows waiting, so that neither can see the other's favourite before
  // its own click.
  const release = app.service.requests.hold(`WRITE ${FAVORITES}`);
  onTestFinished(release);
  await other.goto(`${app.service.url}/#/main/contacts`);
  for (const page of [app.page, other]) {
    await page.getByRole('textbox', { name: 'Search contact' }).fill('Dolores Whitfield');
    await page
      .getByRole('button', { name: /Dolores Whitfield/ })
      .first()
      .click();
    await page.getByRole('button', { name: 'Add to favorites' }).click();
  }
  release();
  await expect.poll(favoriteIds).toContain('HUBSPOT_abroad');
  // Removing it once leaves no favourite behind, so the two clicks had not stored two of them.
  await button('Remove from favorites').click();
  await expect.poll(favoriteIds).not.toContain('HUBSPOT_abroad');
});

test('the dialog adds the thirtieth favourite and no further one', async () => {
  const { page, service } = app;
  // Fills the favourites up to 29. With 6 present, slice(500, 523) gives 23 others, and 6 + 23 =
  // 29.
  const others = service.pendrel.bookOf(NORDHAUS.accountId).contacts.slice(500, 529 - favoriteIds().length);
  for (const { id, source } of others) {
    service.documents.set(`${FAVORITES}/old-${source}-${id}`, { contactId: id, integrationName: source });
  }
  await visit('channels/private/favorites');
  // Older favourites get their name parts while they are shown.
  await expect
    .poll(() => service.documents.list(FAVORITES).every(({ data }) => 'lastName' in data))
    .toBe(true);
  await button('Add another favorite').click();
  // Enter is pressed on disabled options as well, where it must add nothing.
  const find = async (name: string, disabled: boolean) => {
    await page.getByRole('combobox', { name: 'Search contact' }).fill(name);
    await page.getByRole('option', { name, selected: true, disabled }).waitFor();
    await page.keyboard.press('Enter');
  };
  await find('Quentin Still', true);
  // This is the thirtieth. The option after it has to be disabled because the list is full.
  await find('Xenia Archer', false);
  await find('Zollhaus Galerie', true);
  await expect.poll(favoriteIds).toHaveLength(30);
  expect(favoriteIds()).toContain('HUBSPOT_read-only');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  expect(await button('Add another favorite').count()).toBe(0);
});

test('a short number is blocked and unblocked in one form; a refused change is taken back', async () => {
  const { page, service } = app;
  const blocked = () => [...service.api.blocklist.numbersOf(NORDHAUS.accountId)];
  // Waits until the last menu has gone, or the click could meet the entry of a menu that is
  // closing.
  const pick = async (entry: string) => {
    await page.getByRole('menu').waitFor({ state: 'detached' });
    await button('Open context menu').first().click();
    await page.getByRole('menuitem', { name: entry, exact: true }).click();
  };
  await visit('channels/private/inbox/number/12345');
  const recover = refuse('POST /api/v2/blacklist');
  await pick('Block phone number');
  await text('An error has occurred').waitFor();
  recover();
  // The menu offers to block again, so the refused change was taken back and not just reported.
  await pick('Block phone number');
  await expect.poll(blocked).toEqual(['+12345']);
  await pick('Unblock phone number');
  await text('12345 is no longer blocked').waitFor();
  // Blocking stored the short number with a plus, and unblocking must send the same form for the
  // entry to be found and removed.
  expect(blocked()).toEqual([]);
});

test("an inbox row's menu blocks its number, and Enter in its dialog opens the contact's form", async () => {
  const { page, service } = app;
  const call = { to: 'w101', from: '+494055512377', ownNumber: '+494066969201', channelId: 'own-w101' };
  // A call that ends before anyone accepts it leaves a row in the inbox.
  (await service.zelPbx.ring(call)).hangUp();
  await visit('channels/own-w101/inbox');
  const pick = async (entry: string) => {
    await page.getByRole('menu').waitFor({ state: 'detached' });
    const inboxRow = page.locator('[data-list-item-inbox-event-testid]');
    await inboxRow.getByText('040 55512377').click({ button: 'right' });
    await page.getByRole('menuitem', { name: entry, exact: true }).click();
  };
  await pick('Block phone number');
  await text('040 55512377 is blocked').waitFor();
  // The same call is now ended as soon as it comes in, so the block works for callers and not on
  // the screen alone.
  expect((await service.zelPbx.ring(call)).hasEnded).toBe(true);

  await pick('Add to contact');
  await page.getByRole('combobox', { name: 'Search contact' }).fill('quentin still');
  await page.getByRole('option', { name: 'Quentin Still', selected: true }).waitFor();
  // The focus goes back to the row, which the same key must not open.
  await page.keyboard.press('Enter');
  await expect.poll(() => textbox('Enter phone number').inputValue()).toBe('040 55512377');
});

test('what is typed about a contact outlasts its deletion by a colleague, who may be quicker in that too', async () => {
  const book = app.service.pendrel.bookOf(NORDHAUS.accountId);
  // Takes the contact out of the book without the app having asked for it, then lets the app know.
  const deleteElsewhere = (id: string) => {
    book.delete('HUBSPOT', id);
    reportChange();
  };
  await openDetail('Dolores Whitfield');
  await chooseFromMenu('Edit contact');
  await textbox('Organization').fill('Half a wo');
  deleteElsewhere('abroad');
  await panel().getByText('Contact could not be found').waitFor();
  expect(await textbox('Organization').inputValue()).toBe('Half a wo');
  await button('Cancel').click();

  await openDetail('Quentin Still');
  // The contact is gone before the app asks for its deletion. That is what the user wanted, so it
  // is reported as a success.
  deleteElsewhere('no-number');
  await chooseFromMenu('Delete contact');
  await button('Delete').click();
  await text('Contact successfully deleted.').waitFor();
  await panel().waitFor({ state: 'detached' });
});

test('beside an open contact, the page moves for what has the focus and is back in its place for the next one', async () => {
  const { page } = app;
  await page.setViewportSize({ width: 1024, height: 768 });
  // The page is shared, so the later tests need the wide window back.
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
  const getLeft = async () => (await textbox('Search contact').boundingBox())!.x;
  const open = async () => {
    await row(/Derya Aydin/).click();
    await panel().waitFor();
    // Positions are measured below, so the panel has to stand still. allSettled also accepts
    // animations that were cancelled, and the result is dropped because animations can't be passed
    // to the test.
    await page.evaluate(() =>
      Promise.allSettled(document.getAnimations().map(({ finished }) => finished)).then(() => undefined),
    );
  };
  const left = await getLeft();
  await open();
  await button('Create contact').focus();
  // Beside the panel the button doesn't fit in view, so focusing it shifts the page to the left.
  expect(await getLeft()).toBeLessThan(left);
  await panel().getByRole('button', { name: 'Close', exact: true }).click();
  await open();
  expect(await getLeft()).toBe(left);
});

test('a slow CRM creates a contact once, and then gets what was changed meanwhile', async () => {
  const { page, service } = app;
  await page.clock.install();
  await page.evaluate(() => {
    // The installed clock moves setTimeout but not the browser's own AbortSignal.timeout. Built on
    // setTimeout, the limit runs out when the test turns the clock forward.
    AbortSignal.timeout = (limitMs) => {
      const limit = new AbortController();
      setTimeout(() => limit.abort(), limitMs);
      return limit.signal;
    };
  });
  const release = service.requests.hold('POST /pendrel/contacts.create');
  onTestFinished(release);
  // Makes room for a new one.
  service.documents.delete(`${FAVORITES}/${service.documents.list(FAVORITES)[0]!.id}`);
  await startCreating();
  await textbox('Last Name').fill('Slo');
  await textbox('Organization').fill('Nobody');
  await textbox('Enter phone number').fill('03023125992');
  await page.getByRole('checkbox', { name: 'Add to favorites' }).click();
  // The second click of the pair must not send a second creation.
  await button('Save').dblclick();
  await textbox('Last Name').waitFor({ state: 'detached' });
  // Lets the app give up waiting while the request is still held. The form comes back for changes,
  // though the CRM may yet create the contact.
  await page.clock.fastForward(25_000);
  await text('HubSpot has not answered yet').waitFor();
  await textbox('Last Name').fill('Slow');
  await textbox('Organization').clear();
  await button('Save').click();
  await textbox('Last Name').waitFor({ state: 'detached' });
  release();
  await panel().getByText('Slow').first().waitFor();
  const { contacts } = service.pendrel.bookOf(NORDHAUS.accountId);
  // Looks for the beginning that both last names share, so a contact left over under the first one
  // would be found too.
  const created = contacts.filter(({ lastName }) => lastName?.startsWith('Slo'));
  // One contact with the later name, and the organization removed: the change was applied to the
  // contact from the slow creation.
  expect(created).toMatchObject([{ lastName: 'Slow', organization: '' }]);
  await expect.poll(favoriteIds).toContain(`HUBSPOT_${created[0]!.id}`);
});

test('without a CRM that takes contacts, the form leads to the settings', async () => {
  await startCreating();
  await textbox('Last Name').waitFor();
  // Read before the other integration is added, so the loop below removes the old ones and leaves
  // that one.
  const connected = app.service.documents.list(`${USER}/integrations`);
  // This one can only be read.
  app.service.documents.set(`${USER}/integrations/PAPIERKRAM`, { ...connected[0]?.data, name: 'PAPIERKRAM' });
  for (const { id } of connected) app.service.documents.delete(`${USER}/integrations/${id}`);
  await text('None of your integrations takes new contacts').waitFor();
  // With the last integration gone the message changes, since now there is none at all and not
  // just none that takes contacts. Nothing restores them, so a test placed after this one would
  // start without a CRM.
  app.service.documents.delete(`${USER}/integrations/PAPIERKRAM`);
  await text('No integration connected').waitFor();
  await panel().getByRole('button', { name: 'Connect contacts' }).click();
  await app.page.waitForURL(/dialogs\/settings\/integrations/);
});
