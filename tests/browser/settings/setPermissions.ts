import type { RunningApp } from '../harness';

/** What the user answers to the browser's questions about microphone and notifications, or changes later. */
export async function setPermissions(
  { browser, context, page }: Pick<RunningApp, 'browser' | 'context' | 'page'>,
  setting: 'prompt' | 'granted' | 'denied',
) {
  const { targetInfo } = await (await context.newCDPSession(page)).send('Target.getTargetInfo');
  const session = await browser.newBrowserCDPSession();
  for (const name of ['microphone', 'notifications']) {
    const { browserContextId } = targetInfo;
    await session.send('Browser.setPermission', { permission: { name }, setting, browserContextId });
  }
}
