/*
 * Checks the AI settings by comparing what the dialog shows with what the service has stored,
 * mostly while a write or read is held back or refused. There is one group for each kind of PBX,
 * and each has its own app and user. Within a group the tests run in order and share the
 * documents, so the flags and words that one leaves are the start of the next unless it sets them
 * itself. Calls are rung through the service to see how the settings behave beside them.
 */
import { describe, expect, test } from 'vitest';
import type { CustomWord, InboxEventDocumentation } from '@/renderer/data';
import { zel } from '../calls/pbxs';
import { EMILY, LENA } from '../harness';
import { AiDriver, FAILURE, UNSAVED } from './AiDriver';

describe('an administrator on the zel PBX', () => {
  // The driver registers its hooks with the group in which it is created, and the app exists only
  // once they have run. Its page and service can therefore be read inside tests and helpers, but
  // not here in the body of the group.
  const ai = new AiDriver(LENA);
  const USER = 'users/lena-brandt';
  const isOn = (name: string) => expect.poll(() => ai.toggle(name).isChecked());

  test('the last feature takes the transcripts with it, but not when cancelled or refused', async () => {
    const { documents, requests } = ai.service;
    // With To-dos and Smart Answers off, Summaries and Subjects are the two features left, and so
    // the second one switched off is the last.
    documents.set('ExperimentalFlags/lena-brandt', {});
    documents.update('FeatureFlags/lena-brandt', { hasSmartAnswers: false });
    await ai.open('ai-features');
    await isOn('Smart Answers').toBe(false);
    await isOn('To-dos').toBe(false);
    expect(await ai.findAccessibilityFaults('#settings-dialog')).toEqual([]);

    // While the first write hangs, the second click must already count Summaries as off. Otherwise
    // Subjects would not pass for the last feature and no question would come.
    const release = requests.hold('WRITE users/lena-brandt');
    await ai.toggle('Summaries').click();
    await ai.toggle('Subjects').click();
    release();
    await ai.confirm('Cancel');
    // Cancelling undoes only the second click: the summaries stay off, together with their
    // automatic transfer, and the transcripts stay on.
    await ai.stored(USER).toMatchObject({
      hasCallSummary: false,
      hasCallTranscription: true,
      integrationConfiguration: { HUBSPOT: { summaryAutoPushEnabled: false } },
    });

    const allow = requests.refuse('WRITE users/lena-brandt');
    await ai.toggle('Subjects').click();
    await ai.confirm('Disable');
    await ai.seeSnackbar(FAILURE);
    // The refused write concerns the user's document, yet the headline flag in another document
    // has to stay on too, so that the two do not contradict each other.
    await ai.stored('FeatureFlags/lena-brandt').toMatchObject({ hasCallHeadline: true });
    await isOn('Subjects').toBe(true);

    allow();
    await ai.toggle('Subjects').click();
    await ai.confirm('Disable');
    await ai.stored(USER).toMatchObject({ hasCallTranscription: false });
    await isOn('Subjects').toBe(false);
  });

  test('the first feature asks for consent, and the next call gets it and no other', async () => {
    const { documents, zelPbx } = ai.service;
    // Nothing is on since the last test, which makes To-dos the first feature and brings up the
    // question of consent.
    await ai.toggle('To-dos').click();
    await ai.confirm('Cancel');
    expect(documents.get('ExperimentalFlags/lena-brandt')).toEqual({});
    await ai.toggle('To-dos').click();
    await ai.confirm('Enable');
    await ai.stored('ExperimentalFlags/lena-brandt').toEqual({ hasCallActionItems: true });

    await ai.go('channels/werkstatt');
    const events = 'Accounts/4712300/channels/werkstatt/inbox-events';
    // Empties the channel's inbox, so that the first event found below is that of the new call.
    for (const { id } of documents.list(events)) documents.delete(`${events}/${id}`);
    // The call has to wait for the phone to be registered, or there would be nobody to ring.
    await expect.poll(() => zelPbx.isRegistered('w101')).toBe(true);
    const leg = await zelPbx.ring({
      to: 'w101',
      from: '+4940555123',
      ownNumber: '+494066969150',
      channelId: 'werkstatt',
    });
    await ai.page.getByRole('button', { name: 'Accept' }).click();
    // An owner shows that the call has been taken over by someone. Hanging up earlier could make
    // it a missed call.
    await expect.poll(() => documents.list(events)[0]?.data.owner).toBeTruthy();
    leg.hangUp();
    const parts = () => documents.list(events)[0]?.data.documentation as InboxEventDocumentation | undefined;
    await expect.poll(() => parts()?.actionItem?.items?.length).toBeGreaterThan(0);
    // Exactly these two parts may exist: the to-dos that were agreed to and the transcript they
    // need. A summary or subject would mean work without consent.
    expect(Object.keys(parts()!).sort()).toEqual(['actionItem', 'transcription']);
    await ai.text(parts()!.actionItem!.items![0]!.text).waitFor();
  });

  test('the provider changes only when that is confirmed and stored', async () => {
    await ai.open('ai-features');
    const select = ai.settings.getByRole('combobox', { name: 'Large Language Model' });
    // Picks and confirms a provider, then waits until the focus is back on the select. It does not
    // check the outcome, as that differs between a refused and a stored change.
    async function choose(provider: string) {
      await select.click();
      await ai.page.getByRole('option', { name: provider }).click();
      await ai.confirm('Confirm');
      await select.and(ai.page.locator(':focus')).waitFor();
    }
    const allow = ai.service.requests.refuse('WRITE AccountFeatureFlags');
    await choose('Mistral AI');
    await ai.seeSnackbar(FAILURE);
    // After the refusal the select has to show the stored provider again, not the one that was
    // picked.
    await expect.poll(() => select.textContent()).toContain('OpenAI');
    allow();
    await choose('Mistral AI');
    await ai.seeSnackbar('The provider has been changed to Mistral and is now active.');
    await expect.poll(() => select.textContent()).toContain('Mistral');

    // Even with this flag set for the user beforehand, choosing OpenAI has to end with OpenAI
    // shown.
    ai.service.documents.update('ExperimentalFlags/lena-brandt', { hasAiProviderPreferenceMistral: true });
    await choose('OpenAI');
    await expect.poll(() => select.textContent()).toContain('OpenAI');
  });

  test('the webhook address is saved on leaving, and neither a failed load nor a failed deletion looks like none', async () => {
    const { requests } = ai.service;
    const field = ai.field('Webhook URL');
    await ai.open('ai-features/hasWebhook');
    await field.fill('no address');
    await field.blur();
    await ai.text('appears to be invalid').waitFor();
    // This time the field is not left by blur: going to another page has to save it. The blanks
    // around the address are cut off on the way.
    await field.fill(' https://example.com/hook ');
    await ai.go('contacts');
    // The list holds one body only, so the invalid address was never sent.
    await expect
      .poll(() => requests.received('PUT /api/v3/ai-webhooks').map(({ body }) => body))
      .toEqual([{ webhookUrl: 'https://example.com/hook' }]);

    // An empty field would tell the user that there is no webhook. A failed load has to offer
    // another try instead.
    const allowLoading = requests.refuse('GET /api/v3/ai-webhooks', 500);
    await ai.open('ai-features/hasWebhook');
    await ai.button('Try again').waitFor();
    allowLoading();
    await ai.button('Try again').click();
    const allowDeleting = requests.refuse('DELETE /api/v3/ai-webhooks', 500);
    await ai.button('Delete').click();
    await ai.seeSnackbar(FAILURE);
    // The field keeps the address because the webhook still exists; it is emptied only after the
    // deletion that succeeds.
    await expect.poll(() => field.inputValue()).toBe('https://example.com/hook');
    allowDeleting();
    await ai.button('Delete').click();
    await expect.poll(() => field.inputValue()).toBe('');
  });

  test("the dictionary keeps a colleague's word, and text that was refused on leaving", async () => {
    const { documents, requests } = ai.service;
    const PATH = 'AccountSettings/4712300';
    const words = () => documents.get(PATH)?.customWords as CustomWord[];
    // Writes each word with its state, such as Elbe:true, so that one comparison covers values,
    // order and switches.
    const listed = () => expect.poll(() => words().map(({ value, enabled }) => `${value}:${enabled}`));
    const fields = ai.field('Dictionary item');
    await ai.open('ai-features/hasCustomWords');
    // Holds back the saving while the new word is typed. The text goes to whatever has the focus,
    // so this also proves that the new field got it, and the late answer must not wipe out the
    // word.
    const release = requests.hold('WRITE AccountSettings');
    await ai.button('Add dictionary item').click();
    await ai.page.keyboard.type('Elbe');
    release();
    await listed().toEqual(['Nordhaus:true', 'Elbe:true']);
    // Stands for a colleague who adds a word meanwhile. The changes that follow must build on this
    // list and not on an older copy.
    documents.set(PATH, { customWords: [...words(), { id: 'theirs', value: 'Lumen', enabled: true }] });
    await listed().toEqual(['Nordhaus:true', 'Elbe:true', 'Lumen:true']);
    await ai.toggle('Lumen').waitFor();
    await ai.toggle('Nordhaus').click();
    // The driver's button takes the last match, here that of Lumen, which leaves Nordhaus and
    // Elbe.
    await ai.button('Delete').click();
    await ai.confirm('Delete');
    await listed().toEqual(['Nordhaus:false', 'Elbe:true']);
    // The button that was pressed has gone with its word, so the focus has to move to the last one
    // that remains.
    await ai.button('Delete').and(ai.page.locator(':focus')).waitFor();

    // The field is gone by the time the write fails. The text then survives only in the notice,
    // whose button stores it once writing is allowed.
    const allow = requests.refuse('WRITE AccountSettings');
    await fields.nth(1).fill('Elbe 60');
    await ai.go('contacts');
    await ai.text(UNSAVED).waitFor();
    allow();
    await ai.button('Try again').click();
    await listed().toEqual(['Nordhaus:false', 'Elbe 60:true']);
    await ai.text(UNSAVED).waitFor({ state: 'detached' });

    // What is typed for a word that a colleague deletes changes no other.
    await ai.open('ai-features/hasCustomWords');
    await fields.first().click();
    const both = words();
    // Removes the first word while its field has the focus. The other word moves up to its place,
    // and an x that followed the position would turn it into Elbe 60x.
    documents.set(PATH, { customWords: both.slice(1) });
    await expect.poll(() => fields.count()).toBe(1);
    await ai.page.keyboard.type('x');
    expect(await fields.first().inputValue()).toBe('Elbe 60');
    // Puts both words back, as the next tests count on two.
    documents.set(PATH, { customWords: both });
  });

  test('a call that is taken above a question stays in reach when that closes by itself', async () => {
    const { service, page } = ai;
    const question = page.getByRole('dialog', { name: 'Confirmation' });
    await ai.open('ai-features/hasCustomWords');
    // Keeps the question open after Delete was pressed, so that the call can be accepted above it
    // and the question closes only after that.
    const release = service.requests.hold('WRITE AccountSettings');
    await ai.button('Delete').last().click();
    await question.getByRole('button', { name: 'Delete' }).click();
    await expect.poll(() => zel.isReady(service)).toBe(true);
    await zel.ring(service);
    await ai.button('Accept').click();
    await ai.button('Hangup call').waitFor();
    release();
    await question.waitFor({ state: 'detached' });
    await ai.button('Close').press('Shift+Tab');
    // A click has to get through here: a closing question that left the call's controls blocked
    // would make it fail.
    await ai.button('Hangup call').click();
    await ai.button('Hangup call').waitFor({ state: 'detached' });
    await ai.button('Add dictionary item').click();
    await page.keyboard.type('Elbe');
    // Of two words the last was deleted and Elbe was added, which makes two again.
    await expect.poll(() => service.documents.get('AccountSettings/4712300')?.customWords).toHaveLength(2);
  });

  test('a notice above the settings is reached and left by keyboard while a call rings', async () => {
    const { keyboard } = ai.page;
    const focused = (name: string) => ai.button(name).and(ai.page.locator(':focus')).waitFor();
    await ai.open('ai-features/hasCustomWords');
    // Filling the field is enough to start a save, which now fails and brings up the notice that
    // stays for the whole test.
    const allow = ai.service.requests.refuse('WRITE AccountSettings');
    await ai.field('Dictionary item').first().fill('Nordhaus AG');
    await ai.text(UNSAVED).waitFor();
    await expect.poll(() => zel.isReady(ai.service)).toBe(true);
    const caller = await zel.ring(ai.service);
    await ai.button('Accept').waitFor();
    // Starts from a known place: from Close, two steps forward lead to the notice's button, both
    // with a call ringing and without.
    await ai.button('Close').focus();
    await keyboard.press('Tab');
    await keyboard.press('Tab');
    await focused('Try again');
    // Escape leaves the notice but must not close the settings below; the focus returns to where
    // it came from.
    await keyboard.press('Escape');
    await focused('Close');
    caller.hangUp();
    await ai.button('Accept').waitFor({ state: 'detached' });
    allow();
    await keyboard.press('Tab');
    await keyboard.press('Tab');
    await focused('Try again');
    await keyboard.press('Enter');
    await ai.text(UNSAVED).waitFor({ state: 'detached' });
    // The notice vanishes together with the focused button, so the focus has to be handed back to
    // the dialog.
    await focused('Close');
  });

  test('a dictionary that failed to load is asked for again, and then stays live', async () => {
    const allow = ai.service.requests.refuse('READ AccountSettings');
    await ai.open('ai-features/hasCustomWords');
    // Opening the settings changes only the hash, and a dictionary loaded earlier would still be
    // there. The reload makes the app ask again while reading is refused.
    await ai.page.reload();
    await ai.button('Try again').waitFor();
    const requests = () => ai.service.requests.received('READ AccountSettings').length;
    const before = requests();
    await ai.button('Try again').click();
    // Counts the requests, because a button that merely showed the same error again would look
    // alike on the page.
    await expect.poll(requests).toBeGreaterThan(before);
    allow();
    await ai.toggle('Nordhaus').waitFor();
    await ai.open('ai-features/hasCustomWords');
    await ai.button('Add dictionary item').click();
    // Two stored words and the new one make three fields, so the third appears only if the page
    // still follows the document.
    await ai.field('Dictionary item').nth(2).waitFor();
  });

  test('flags that come late make no other feature look like the last one', async () => {
    const { documents, requests } = ai.service;
    documents.update(USER, { hasCallTranscription: true, hasCallSummary: true });
    // Summaries and To-dos are on, and the latter is known only from the flags held back below.
    // Without them Summaries would seem to be the last feature.
    documents.update('FeatureFlags/lena-brandt', { hasCallHeadline: false, hasSmartAnswers: false });
    documents.set('ExperimentalFlags/lena-brandt', { hasCallActionItems: true });
    await ai.open('ai-features');
    const release = requests.hold('READ ExperimentalFlags');
    await ai.page.reload();
    await ai.settings.waitFor();
    // No switch may be offered until all flags are there, as a click on it could take the
    // transcripts away by mistake.
    expect(await ai.toggle('Summaries').count()).toBe(0);
    release();
    await ai.toggle('Summaries').click();
    // No question was answered, and the transcripts are still on: with To-dos known, Summaries was
    // not the last.
    await ai.stored(USER).toMatchObject({ hasCallSummary: false, hasCallTranscription: true });
  });
});

describe('an administrator on the classic PBX', () => {
  const ai = new AiDriver(EMILY);

  test('the labs webhook needs consent and a whole address, and is called saved only once it is', async () => {
    const { documents, requests } = ai.service;
    const stored = () => documents.list('AccountSettings/4498100/webhooks').map(({ data }) => data);
    const field = ai.field('https://example.com');
    await ai.open('labs');
    await ai.toggle('Callwise Webhooks').click();
    await ai.confirm('Activate');
    await ai.stored('ExperimentalFlags/emily-carter').toMatchObject({ hasWebhook: true, hasTestPool: true });

    await ai.button('Add Webhook (0/1)').click();
    // Without a scheme this is no whole address. The draft is then deleted, and the button still
    // says 0/1 because nothing was stored.
    await field.fill('example.com');
    await ai.button('Save').click();
    await ai.text('appears to be invalid').waitFor();
    await ai.button('Delete').click();
    await ai.button('Add Webhook (0/1)').click();
    await field.fill('https://example.com/calls');
    const allow = requests.refuse('WRITE AccountSettings');
    await ai.button('Save').click();
    await ai.seeSnackbar(FAILURE);
    // The failure notice has been seen by now, so a message of success would already be there if
    // it had been shown along with it.
    expect(await ai.text('Webhook saved').count()).toBe(0);
    allow();
    await ai.button('Save').click();
    await ai.seeSnackbar('Webhook saved successfully');
    expect(stored()).toEqual([
      { url: 'https://example.com/calls', method: 'POST', headers: {}, payload_type: 'JSON' },
    ]);

    await ai.open('labs/hasWebhook');
    await ai.button('Delete').click();
    await ai.confirm('Delete');
    // Read at once and not polled: the dialog may close only after the webhook has really been
    // deleted.
    expect(stored()).toEqual([]);
  });

  test('a labs webhook that alone keeps the transcripts on takes them with it', async () => {
    const { documents } = ai.service;
    // Switches all features off and leaves the transcripts on, so that the webhook is the only
    // thing that needs them.
    documents.update('users/emily-carter', { hasCallTranscription: true, hasCallSummary: false });
    documents.update('FeatureFlags/emily-carter', { hasCallHeadline: false, hasSmartAnswers: false });
    documents.set('ExperimentalFlags/emily-carter', { hasWebhook: true });
    await ai.open('ai-features');
    // No switch on this page may be on, although the transcripts are: they are kept for the
    // webhook alone.
    await expect.poll(() => ai.settings.getByRole('switch', { checked: true }).count()).toBe(0);
    await ai.open('labs');
    await ai.toggle('Callwise Webhooks').click();
    await ai.confirm('Disable');
    // Two documents have to change with one answer: the user's, which holds the transcripts, and
    // the flags, which hold the webhook.
    await ai.stored('users/emily-carter').toMatchObject({ hasCallTranscription: false });
    await ai.stored('ExperimentalFlags/emily-carter').toEqual({ hasWebhook: false });
  });

  test("without the role the account's settings are gone, and without the plan the whole page", async () => {
    const { documents } = ai.service;
    await ai.open('ai-features');
    await ai.text('Large Language Model').waitFor();
    expect(await ai.text('Callwise Webhooks').count()).toBe(0);
    // The role is taken away while the page is open, so the setting has to vanish without a
    // reload.
    documents.update('Accounts/4498100/webusers/w201', { admin: false });
    await ai.text('Large Language Model').waitFor({ state: 'detached' });
    documents.update('users/emily-carter', { plan: 'FREE' });
    await ai.page.waitForURL(/settings\/integrations/);
    // The address of the subpage can still be opened directly. It shows the way back but no
    // webhook addresses.
    await ai.open('labs/hasWebhook');
    await ai.text('Back to Labs Features').waitFor();
    expect(await ai.text('Webhook URLs').count()).toBe(0);
  });
});
