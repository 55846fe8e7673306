import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningApp, startApp } from './harness';

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

test('the frame follows the CRM around it, and nobody else', async () => {
  const { context, service } = app;
  const foreign = service.url.replace('localhost', '127.0.0.1');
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
  expect(await crm.evaluate('heard')).toEqual([{ type: 'ready' }]);

  const say = (frameIndex: number, isDnd: boolean) =>
    crm.evaluate(
      ([index, value]) =>
        window.frames[index as number]!.postMessage({ type: 'toggleDnd', payload: { isDnd: value } }, '*'),
      [frameIndex, isDnd],
    );
  const heardByService = () =>
    service.requests.seen.filter(({ path }) => path.endsWith('/activities/dnd')).map(({ body }) => body);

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
      await dialIn(false);
      return isLoggedIn();
    })
    .toBe(false);
  await dialIn(true);
  await expect.poll(isLoggedIn).toBe(true);
});
