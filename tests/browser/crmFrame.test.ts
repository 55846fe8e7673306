/*
 * Runs the app as a frame inside a CRM page and checks which messages it obeys, how it signs the
 * user in there, and what it does without storage. The CRM pages are made up here: `context.route`
 * answers their addresses with a few lines of HTML around an iframe of the app. Page scripts post
 * messages to the frame, and the results are read from the service's records of requests,
 * documents and SIP messages. One app serves the whole run; the two tests about sign-in and
 * storage open a profile of their own, so the shared session stays as it was.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { cardOf } from './calls/pbxs';
import { openProfile, type RunningApp, startApp } from './harness';

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test('the frame follows the CRM around it, and nobody else', async () => {
  const { context, service } = app;
  const foreign = service.url.replace('localhost', '127.0.0.1');
  // Passes on what the CRM page sends it, so the app sees a message whose source is the sibling
  // and not its parent.
  const sibling = `<script>onmessage = ({ data }) => parent.frames[0].postMessage(data, '*')</script>`;
  await context.route('**/crm.html', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<script>heard = []; onmessage = ({ data }) => heard.push(data)</script>
        <iframe src="/" width="1200" height="700"></iframe>
        <iframe src="/sibling.html"></iframe><iframe src="${foreign}/sibling.html"></iframe>`,
    }),
  );
  await context.route('**/sibling.html', (route) =>
    route.fulfill({ contentType: 'text/html', body: sibling }),
  );

  const crm = await context.newPage();
  await crm.goto(`${service.url}/crm.html`);
  const frame = crm.frameLocator('iframe').first();
  await frame.getByRole('link', { name: 'Service-Hotline' }).waitFor();
  // Exactly one message, so a second "ready" or anything else sent to the parent fails here.
  await expect.poll(() => crm.evaluate('heard')).toEqual([{ type: 'ready' }]);

  const say = (frameIndex: number, isDnd: boolean) =>
    crm.evaluate(
      ([index, value]) =>
        window.frames[index as number]!.postMessage({ type: 'toggleDnd', payload: { isDnd: value } }, '*'),
      [frameIndex, isDnd],
    );
  const heardByService = () =>
    service.requests.seen.filter(({ path }) => path.endsWith('/activities/dnd')).map(({ body }) => body);

  // Frame 1 is the sibling on the app's own origin, frame 2 the foreign one. Both relay `true` and
  // the CRM itself sends `false`, so the request body tells whose message got through.
  await say(1, true);
  await say(2, true);
  await crm.evaluate(() => window.frames[0]!.postMessage({ type: 'toggleDnd', payload: 'nonsense' }, '*'));
  await say(0, false);
  await expect.poll(heardByService).toEqual(['{"value":false}']);

  // The app knows where she was logged in before it started.
  const channel = 'Accounts/4712300/channels/service-hotline/member-infos/w101';
  const isLoggedIn = () => service.documents.get(channel)?.dialedIn;
  const dialIn = (dialedIn: boolean) =>
    crm.evaluate((payload) => window.frames[0]!.postMessage({ type: 'toggleChannelDialin', payload }, '*'), {
      channelId: 'service-hotline',
      dialedIn,
    });
  await expect
    .poll(async () => {
      // Sent again at each poll, as a message that comes too early may have no effect. A missing
      // document gives undefined, which doesn't pass for false.
      await dialIn(false);
      return isLoggedIn();
    })
    .toBe(false);
  await dialIn(true);
  await expect.poll(isLoggedIn).toBe(true);
  await crm.close();
});

test('in a CRM on another site the user signs in by a window of its own', async () => {
  const { browser, service } = app;
  const context = await openProfile(browser);
  // The address of the build's own CRM page is on the app's site.
  await context.route(`${service.url}/**`, async (route) => {
    if (route.request().resourceType() !== 'document') return route.fallback();
    // Redirects go back to the browser unfollowed, so that the frame's own address changes with
    // them.
    const response = await route.fetch({ maxRedirects: 0 });
    // This header can forbid a page of another site to frame the document, so it is dropped.
    const { 'content-security-policy': _, ...headers } = response.headers();
    return route.fulfill({ response, headers });
  });
  await context.route('**/other-site.html', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<iframe src="${service.url}" width="1200" height="700"></iframe>`.repeat(2),
    }),
  );
  const crm = await context.newPage();
  await crm.goto(`${service.url.replace('localhost', '127.0.0.1')}/other-site.html`);
  const frames = [0, 1].map((index) => crm.frameLocator('iframe').nth(index));
  const popups: Page[] = [];
  for (const frame of frames) {
    const opened = crm.waitForEvent('popup');
    await frame.getByRole('button', { name: 'Login' }).click();
    popups.push(await opened);
  }
  // Listened for before the click, because the window may close before the click returns.
  const closed = popups[0]!.waitForEvent('close');
  await popups[0]!.getByRole('button', { name: 'Emily Carter' }).click();
  await closed;
  // One sign-in has to serve both frames: nobody signs in through the second window.
  for (const frame of frames) await frame.getByRole('link', { name: 'Estimates' }).waitFor();
  await context.close();
});

test('where the browser denies the frame all storage, the app leads to a window of its own', async () => {
  const { browser, service } = app;
  const context = await openProfile(browser);
  await context.addInitScript(() => {
    // The script runs in every frame and window. A top window is its own parent and keeps its
    // storage, which includes the popup opened below.
    if (window.parent === window) return;
    const get = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get });
  });
  await context.route('**/crm.html', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<iframe src="/" width="1200" height="700"></iframe>' }),
  );
  const crm = await context.newPage();
  await crm.goto(`${service.url}/crm.html`);
  const opened = crm.waitForEvent('popup');
  await crm.frameLocator('iframe').getByRole('button', { name: 'Open Parlona' }).click();
  await (await opened).getByRole('button', { name: 'Login' }).waitFor();
  await context.close();
});

test('a call in answer to "ready" is placed, but only from the user’s own lines and to no service code', async () => {
  const { context, service } = app;
  const invites: string[] = [];
  service.zelPbx.onMessage = (message) => message.startsWith('INVITE') && invites.push(message);
  const own = { phoneNumber: '+493023125601', channelId: 'own-w101', phoneId: '+494066969201' };
  await context.route('**/eager.html', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<script>call = (payload) => frames[0].postMessage({ type: 'call', payload }, '*');
        onmessage = () => call(${JSON.stringify(own)})</script><iframe src="/" width="1200" height="700"></iframe>`,
    }),
  );
  const crm = await context.newPage();
  await crm.goto(`${service.url}/eager.html`);
  const frame = crm.frameLocator('iframe');
  await expect.poll(() => invites).toHaveLength(1);
  // The phone's id loses its plus sign here: `+494066969201` becomes `sip:494066969201@`.
  expect(invites[0]).toContain('P-Preferred-Identity: "own-w101" <sip:494066969201@');
  await frame.getByRole('button', { name: 'Hangup call' }).click();
  await cardOf(frame).waitFor({ state: 'detached' });

  // Changes one field of an otherwise valid call, so that field alone can be the reason for a
  // refusal.
  const call = (changes: object) => crm.evaluate(`call(${JSON.stringify({ ...own, ...changes })})`);
  await call({ phoneNumber: '*21*0900123#' });
  const field = frame.getByRole('combobox', { name: 'Search or start call' });
  // A number that isn't among her lines, then two ids with a line break. CR LF ends a header line
  // in SIP, so such an id must not reach an INVITE.
  for (const foreign of [
    { phoneId: '+4930110' },
    { phoneId: '+494066969201\r\nX-Forged: 1' },
    { channelId: 'own-w101"\r\nX-Forged: 1' },
  ]) {
    await call(foreign);
    // The user gets to choose the line.
    await field.press('Control+Alt+k');
    // Otherwise the next round could press its keys in the field of this one.
    await field.waitFor({ state: 'detached' });
  }
  // Still the call from the start, so neither the service code nor the three foreign lines led to
  // an INVITE.
  expect(invites).toHaveLength(1);
});
