import { afterEach, expect, test } from 'vitest';
import { doubleClick } from './doubleClick';
import { EMILY, LENA, type RunningApp, signInAs, startApp } from './harness';
import { setPermissions } from './settings/setPermissions';
import { meterMoves, openMicrophones, watchMedia } from './settings/watchMedia';
import { measureSound } from './sipCalls/measureSound';

const IDA = 'Ida Lindqvist';

let app: RunningApp;
afterEach(() => app.close());

const button = (name: string | RegExp) => app.page.getByRole('button', { name });
const title = (name: RegExp) => app.page.getByRole('heading', { level: 1, name }).waitFor();
const onboarding = () => app.service.documents.get('users/ida-lindqvist')?.onboarding;

async function signInOnNewComputer(user: string) {
  app = await startApp({ signIn: false, hasPermissions: false, storage: { audioSetupCompleted: '' } });
  await app.context.addInitScript(watchMedia);
  // Ida is new and gets the whole setup, others just the audio part, so different chunks are held.
  // The hold has to come before the sign-in, or the chunk could arrive before anybody has looked
  // for the spinner.
  const release = app.service.requests.hold(user === IDA ? '/assets/Setup-' : '/assets/AudioSetupRoute-');
  await signInAs(app.page, user);
  expect(await app.page.locator('#app-loading-spinner').isVisible()).toBe(true);
  release();
}

test('a new user goes from nothing granted, over a refusal and a restart, to a call with audio', async () => {
  await signInOnNewComputer(IDA);
  const { page, service } = app;
  await button('Start').click();
  await button(/Microphone.*Allow/).waitFor();
  // While the question is open there is no way on; a refusal, just as a grant, brings the "Next"
  // button.
  expect(await button('Next').count()).toBe(0);

  await setPermissions(app, 'denied');
  await button(/Microphone.*Denied/).waitFor();
  await button('Next').click();
  await title(/Connect your/);
  // The step is saved in the background, so the document is polled. Going back must save the
  // earlier path too, as the restart below continues from it.
  await expect.poll(onboarding).toEqual({ path: '/setup/integrations', completed: false });
  await button('Go back').click();
  await expect.poll(onboarding).toEqual({ path: '/setup/audio-settings', completed: false });

  await page.goto(service.url);
  await button(/Microphone.*Denied/).waitFor();
  await setPermissions(app, 'granted');
  await button(/Microphone.*Granted/).waitFor();
  await button('Next').click();
  await meterMoves(page);
  await button('Save Preferences').click();
  await title(/Connect your/);
  // Only live tracks count, so an empty list means that the level meter has let go of the
  // microphone.
  await expect.poll(() => openMicrophones(page)).toEqual([]);

  // The first attempt to finish fails and must leave the button usable. `accept` ends the refusal
  // before the second attempt.
  const accept = service.requests.refuse('WRITE users/ida-lindqvist');
  await button(/^Start App/).click();
  await page.getByText('An error has occurred. Please try again.').first().waitFor();
  accept();
  // With the final write held, "Go back" is clicked while finishing is under way. It must neither
  // keep the user in the setup nor overwrite the finished state, which the last line of the test
  // checks.
  const release = service.requests.hold('WRITE users/ida-lindqvist');
  await button(/^Start App/).click();
  await button('Go back').click();
  release();
  await page.waitForURL(/#\/main\/channels\/(private|own-w107)/);

  await expect.poll(() => service.zelPbx.isRegistered('w107')).toBe(true);
  await button('Start call').click();
  await page.locator('#omnibar-input').fill('600');
  await page.getByRole('option', { name: /600/ }).first().waitFor();
  await page.keyboard.press('Enter');
  await expect
    .poll(async () => {
      // The element can't leave the page, so a handle to it is passed on to `measureSound`. It is
      // looked up again in each round, because the far side's audio may start late.
      const voice = await page.evaluateHandle(
        () => [...playedElements].find(({ srcObject }) => srcObject) ?? null,
      );
      return (await page.evaluate(measureSound, voice as never)).level;
    })
    .toBeGreaterThan(0.01);
  expect(onboarding()).toEqual({ path: '', completed: true });
});

test('a known user on a new computer passes the audio setup only, and only once', async () => {
  await signInOnNewComputer(EMILY);
  const { page, service } = app;
  await button(/Microphone.*Allow/).click();
  await button(/Microphone.*Granted/).waitFor();
  expect(await button(/Go back|Configure later/).count()).toBe(0);
  // The click above settled the microphone; this also answers for notifications.
  await setPermissions(app, 'granted');
  await button('Next').click();
  await button('Save Preferences').click();
  await page.waitForURL(/#\/main/);

  await page.goto(service.url);
  await page.waitForURL(/#\/main/);
  // Searching the serialized writes finds the field at any depth. Someone who was never in the
  // onboarding must not get a record of it.
  expect(JSON.stringify(service.requests.received('WRITE users/emily-carter'))).not.toContain('onboarding');
});

test('in a CRM’s frame there is no welcome and no question about notifications, and its CRM is offered first', async () => {
  await signInOnNewComputer(IDA);
  const { page, context, service } = app;
  // This page plays the CRM: it is served from the service's own origin, holds the app in a frame
  // and answers any message from it with the name of the integration.
  await context.route('**/crm.html', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<script>onmessage = () => frames[0].postMessage({ type: 'init', payload: { integrationName: 'HUBSPOT' } })</script>
        <iframe src="/" width="520" height="640"></iframe>`,
    }),
  );
  await page.goto(`${service.url}/crm.html`);
  const frame = page.frameLocator('iframe');
  await frame.getByRole('button', { name: /Microphone/ }).click();
  await frame.getByRole('button', { name: 'Next' }).waitFor();
  expect(await frame.getByRole('button', { name: /Go back|notifications/ }).count()).toBe(0);

  // "Start App" takes its place.
  await doubleClick(frame.getByRole('button', { name: 'Configure later' }));
  await expect.poll(onboarding).toMatchObject({ path: '/setup/integrations/HUBSPOT/connect' });
});

test.each([
  ['granted', 'Save Preferences'],
  ['not-determined', 'Ask for permission'],
])(
  'on a Mac whose late answer about the microphone is %s, the desktop app offers "%s"',
  async (status, offer) => {
    app = await startApp({ user: LENA });
    const { page } = app;
    await page.addInitScript((answerOfSystem) => {
      Object.defineProperty(navigator, 'userAgent', { value: 'Chrome/140 ParlonaDesktop/1.0' });
      // The status stays pending until the test calls `tell`, so the page is drawn before the
      // system has answered.
      const tell = new Promise((resolve) => Object.assign(window, { tell: () => resolve(answerOfSystem) }));
      const members = { getMicrophoneStatus: () => tell, requestMicrophonePermission: async () => 'granted' };
      Object.assign(window, { desktopBridge: { platform: 'darwin', ...members } });
      localStorage.setItem('audioSetupCompleted', '');
    }, status);
    await page.goto(app.service.url);
    // Waiting for this button first makes sure that the answer really comes late.
    await button(/^Start App/).waitFor();
    await page.evaluate('tell()');
    await button(offer).waitFor();
    // With the permission granted there is nothing to ask; the other case goes on to the request,
    // which is answered with "granted".
    if (status === 'granted') return;
    await button(offer).click();
    await button('Save Preferences').waitFor();
  },
);

test('the desktop app follows the link back from a CRM in the setup, not with the settings over the new app', async () => {
  app = await startApp({ signIn: false });
  const { page, service } = app;
  // Saved before the sign-in, so that the setup opens at the integrations, where the link belongs.
  service.documents.update('users/ida-lindqvist', {
    onboarding: { path: '/setup/integrations', completed: false },
  });
  await signInAs(page, IDA);
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { value: 'Chrome/140 ParlonaDesktop/1.0' });
    // As the shell does, this keeps the link until the page listens.
    const followers = new Set<(link: string) => void>();
    let link = 'parlona:integrationConnected/HUBSPOT';
    const desktopBridge = {
      platform: 'linux',
      onDeepLink(follow: (link: string) => void) {
        followers.add(follow);
        return () => followers.delete(follow);
      },
      notifyPageReady() {
        // The link reaches those who follow at the first call and is then used up; later calls
        // only note the view. The script runs anew for each loaded document, which has its link
        // again.
        for (const follow of followers) if (link) follow(link);
        link = '';
        Object.assign(window, { views: [...((window as { views?: string[] }).views ?? []), location.hash] });
      },
    };
    Object.assign(window, { desktopBridge });
  });
  await page.goto(service.url);
  await button(/^Start App/).click();
  // The views are recorded by the page itself, so the main view is known to have reported ready
  // before the address is checked for dialogs.
  await expect.poll(() => page.evaluate('views.some((view) => view.startsWith("#/main"))')).toBe(true);
  expect(page.url()).not.toContain('dialogs');
});
