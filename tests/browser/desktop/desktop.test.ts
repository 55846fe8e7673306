/*
 * Runs the desktop shell of the app on a desktop of its own and takes it through sign-in, calls,
 * reloads, restart, sleep and a crash. The tests share the running shell, its stored sign-in and
 * its windows, so they need their order and can't be run singly. `start` launches the shell and
 * connects to its page, `signIn` and `waitForApp` bring it to the main view, and `ring` lets the
 * service's PBX call the user. Results are read from the page and also from outside it: window
 * titles, notifications, opened addresses, the log and the PBX's registrations.
 */
import dbus from 'dbus-native';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { listMissingDesktopPackages } from '../chromium';
import { KNOWN_COMPUTER, type RunningApp, startApp } from '../harness';
import { expectSound } from '../sipCalls/expectSound';
import { type Desktop, type ShellPages, START_LIMIT_MS, startDesktop } from './startDesktop';

const LENA = 'w101';
const MAIN_TITLE = 'Parlona App';
const LOG = '.config/parlona/records.jsonl';
const PREFERENCES = '.config/parlona/preferences.json';

// One day at one desktop: each test goes on where the last one ended.
describe.skipIf(listMissingDesktopPackages().length > 0)('the desktop app', () => {
  let desktop: Desktop;
  /** The service, and the user's web browser, signed in there. */
  let web: RunningApp;
  // Replaced at each start, and its page once more when a lost window is opened anew, so a test
  // has to read it afresh after that.
  let shell: ShellPages;
  // Settles when the shell process ends. `start` must not await it, or it would wait for as long
  // as the app runs.
  let ended: ReturnType<Desktop['runShell']>;

  beforeAll(async () => {
    [desktop, web] = await Promise.all([startDesktop(), startApp()]);
  });
  // If either start fails, neither variable is assigned, hence the optional calls.
  afterAll(() => Promise.all([desktop?.close(), web?.close()]));

  async function start(args: string[] = [], env = {}) {
    ended = desktop.runShell([web.service.url, ...args], env);
    shell = await desktop.connect();
  }
  /** Until then the app is still changing its route and its title bar. */
  async function waitForApp() {
    await shell.page.waitForURL(/#\/main\/channels\//);
    await shell.page.getByRole('button', { name: 'Start call' }).waitFor();
    // The view can be there before the PBX knows the user, and until then no call would reach her.
    await expect.poll(isRegistered).toBe(true);
  }
  /** Ends in the app's main view. */
  async function signIn() {
    const { page } = shell;
    await page.getByRole('button', { name: 'Login' }).click();
    await page.evaluate((values) => Object.assign(localStorage, values), KNOWN_COMPUTER);
    // The web browser's page ends its sign-in by going to a `parlona:` address. The session
    // catches that address, and `xdg-open` then hands it to the shell as the desktop would. The
    // listener has to be in place before the page is opened.
    const session = await web.context.newCDPSession(web.page);
    await session.send('Page.enable');
    const link = new Promise<string>((resolve) =>
      session.on('Page.frameRequestedNavigation', ({ url }) => url.startsWith('parlona:') && resolve(url)),
    );
    await expect.poll(desktop.listOpenedAddresses).toHaveLength(1);
    // As in a new tab.
    await web.page.goto('about:blank');
    // Following its link stops that page's load.
    await web.page.goto(desktop.listOpenedAddresses()[0]!, { waitUntil: 'commit' });
    // Empties the list of opened addresses: the next sign-in expects exactly one again, and a
    // later test compares the whole list.
    desktop.write('opened', '');
    await desktop.run('xdg-open', await link);
    await waitForApp();
    await expect.poll(desktop.countNotifications).toBe(1);
    // Later tests count notifications from zero.
    await desktop.run('dunstctl', 'close-all');
  }
  // `menu` has to match in full, while `entry` may be a part of the name, so 'About' finds 'About
  // Parlona'. Enter doesn't wait for what follows, because an entry may reload the page or end the
  // app.
  async function choose(menu: string, entry: string) {
    const { page } = shell;
    await page.locator('#titlebar [aria-haspopup=menu]').last().click();
    await page.getByRole('menuitem', { name: menu, exact: true }).press('ArrowRight');
    await page.getByRole('menuitem', { name: entry }).press('Enter', { noWaitAfter: true });
  }
  async function expectEnd() {
    expect((await ended).code).toBe(0);
    // A clean exit code isn't enough: no helper process may stay behind either.
    await expect.poll(desktop.listProcesses).toEqual([]);
  }
  const isRegistered = () => web.service.zelPbx.isRegistered(LENA);
  const countCalls = () => web.service.zelPbx.calls.size;
  const findMainWindow = () => desktop.findWindow(MAIN_TITLE);
  // Returns a caller whose call is ringing and not yet answered. The call before must be gone
  // first, or `countCalls` and the Accept button could still belong to that one. The button is
  // looked for in the main page, which lives on while its window is closed.
  async function ring() {
    await expect.poll(countCalls).toBe(0);
    await expect.poll(isRegistered).toBe(true);
    const to = { to: LENA, ownNumber: '+494066969201', channelId: 'own-w101' };
    const caller = await web.service.zelPbx.ring({ ...to, from: '+4940555123' });
    await shell.page.getByRole('button', { name: 'Accept', exact: true }).waitFor();
    return caller;
  }
  // Closes the window by a real key press, as the user would. The app goes on running, and
  // `shell.page` can still be used. The window has to exist first, since its id goes into the
  // command.
  async function closeWindow() {
    await expect.poll(findMainWindow).not.toBe('');
    await desktop.run('xdotool', 'windowactivate', '--sync', await findMainWindow(), 'key', 'alt+F4');
    await expect.poll(findMainWindow).toBe('');
  }

  test.each([
    [{ PARLONA_BROWSER: 'none' }, /needs Chromium/],
    [{ DISPLAY: '' }, /needs a display/],
    [{ DISPLAY: ':4711' }, /can't reach the display/],
  ])('says in one line why it cannot start with %o', async (env, sentence) => {
    const { code, complaint } = await desktop.runShell([web.service.url], env);
    // The complaint is split into lines and compared with a list of one, so a second line, such as
    // a stack trace, fails the test.
    expect([code, complaint.split('\n')]).toEqual([1, [expect.stringMatching(sentence)]]);
  });

  test('waits for its address, and takes the sign-in from the browser by a link', async () => {
    // JSON cut off in the middle of a string: the app has to start in spite of preferences that it
    // can't parse.
    desktop.write(PREFERENCES, '{"theme": "da');
    // The service answers its start page with 503 until the returned function is called.
    const letAnswer = web.service.requests.refuse('/', 503);
    await start([], { PARLONA_DEV_URL: 'http://localhost:9/' });
    const { page } = shell;
    await page.getByText('Parlona can’t be reached').waitFor();
    letAnswer();
    await signIn();
    // Going back must not lead out of the app.
    const history = await (await page.context().newCDPSession(page)).send('Page.getNavigationHistory');
    expect(history.entries.filter(({ url }) => !url.startsWith(web.service.url))).toEqual([]);

    // An entry for `tel` would mean that the app had made itself the handler of phone links
    // without being asked.
    expect(desktop.read('.config/mimeapps.list')).not.toContain('/tel=');
    const { refreshToken } = JSON.parse(await page.evaluate(() => localStorage.loginTokens));
    const log = desktop.read(LOG);
    // Shows that the page's messages do reach the log. Without this, the search for secrets below
    // would also pass on a log that lacks them.
    expect(log).toContain('"process":"renderer"');
    expect(log).not.toMatch(new RegExp(`magicLink/|${refreshToken}`));
  });

  test('speaks one language in page and tray, and still sends its call logs, once its cache has been cleared', async () => {
    const panel = await desktop.openPanel();
    const { page } = shell;
    // The timer lets `evaluate` return before the page may be replaced, and `void` keeps the
    // timer's id out of the result.
    await page.evaluate(
      "localStorage.language = 'DE'; void setTimeout(() => desktopBridge.setPreferredLanguage('DE'))",
    );
    await page.getByRole('button', { name: 'Anruf starten' }).waitFor();
    expect(await panel.readMenu()).toEqual(['Wiederherstellen', 'Über Parlona', 'Parlona beenden']);

    // A call log that the service hasn't received yet. It is put in storage just before the cache
    // is cleared and has to survive that, to be sent after the next sign-in.
    const log = { sessionId: 'last', channelId: 'own-w101', leftAt: 0, changes: { note: '<p>Moss</p>' } };
    await page.evaluate(`localStorage['unsentCallLogs:4712300-w101/last'] = '${JSON.stringify(log)}';
      void setTimeout(() => desktopBridge.runMenuCommand('deleteCache'))`);
    // Clearing the cache has signed the user out and dropped the German setting: the button is
    // called 'Login' again, and the tray is back to English below.
    await signIn();
    const received = () =>
      JSON.stringify(web.service.requests.received('POST /pendrel/call-log-drafts.edit'));
    await expect.poll(received).toContain('<p>Moss</p>');
    expect(await panel.readMenu()).toEqual(['Show', 'About Parlona', 'Quit']);
    await panel.close();
  });

  test('asks before it cuts off a call, and brings its window back for that', async () => {
    const panel = await desktop.openPanel();
    const { page } = shell;
    await ring();
    await page.getByRole('button', { name: 'Accept', exact: true }).click();
    await closeWindow();
    // The third entry is Quit, as the menu read in the test before shows.
    await panel.clickEntry(3);
    await expect.poll(findMainWindow).not.toBe('');
    await page.getByText('Ongoing calls will be terminated').waitFor();
    await page.getByRole('button', { name: 'Cancel' }).click();
    await page.getByText('Ongoing calls will be terminated').waitFor({ state: 'hidden' });
    // Cancel has kept both the app and the call.
    expect(countCalls()).toBe(1);

    // The key goes to the window that has the focus, not through the test's connection to the
    // page. Confirming ends the call, and the user must be registered again afterwards.
    await desktop.run('xdotool', 'key', 'F5');
    await page.getByRole('button', { name: 'Reload' }).click();
    await expect.poll(countCalls).toBe(0);
    await waitForApp();
    await panel.close();
  });

  test('rings with its window closed, and is answered from the notification and by keys', async () => {
    await closeWindow();
    const first = await ring();
    await expect.poll(desktop.countNotifications).toBe(1);
    await desktop.pressNotificationButton('Accept');
    // Sound at the caller's end proves that the call was really taken, not just that the
    // notification went away.
    await expectSound(() => first.hears.level);
    await expect.poll(desktop.countNotifications).toBe(0);
    first.hangUp();

    // A second start with a link hands it to the running app and ends, so this can be awaited,
    // unlike the run in `start`.
    await desktop.runShell(['parlona:open/settings/shortcuts']);
    const outsideTheApp = shell.page.getByRole('listitem').filter({ hasText: 'Accept call' }).last();
    await outsideTheApp.getByRole('button').first().click();
    await shell.page.keyboard.press('Control+Semicolon');
    await outsideTheApp.getByText(';').first().waitFor();
    await shell.page.keyboard.press('Escape');
    const second = await ring();
    await expect.poll(desktop.countNotifications).toBe(1);
    await closeWindow();
    // Num Lock counts as a modifier in X11, and a key grab matches an exact set of modifiers. The
    // shortcut must work with Num Lock on as well, and with the main window closed.
    await desktop.run('xdotool', 'key', 'Num_Lock', 'ctrl+semicolon');
    await expectSound(() => second.hears.level);
    // Answering by key must not bring the window back.
    expect(await findMainWindow()).toBe('');
    second.hangUp();
  });

  test('keeps a call in view in the popout window, which takes no focus', async () => {
    await desktop.runShell(['parlona:open/settings/advanced']);
    await shell.page.getByRole('switch', { name: /Pop Out Call Window/ }).click();
    const popout = await shell.findPage(/page=popout/);
    await shell.page.keyboard.press('Escape');
    const caller = await ring();
    // The anchors matter: without them the pattern would also match the main window, 'Parlona
    // App'.
    await expect.poll(() => desktop.findWindow('^Parlona$')).not.toBe('');
    const window = await desktop.findWindow('^Parlona$');
    expect(await desktop.run('xprop', '-id', window, '_NET_WM_STATE')).toContain('ABOVE');
    expect(await desktop.run('xdotool', 'getactivewindow')).not.toBe(window);

    await popout.getByRole('button', { name: 'Accept' }).click();
    // From here on the popout is the only window, and the call has to go on and be ended from
    // there.
    await closeWindow();
    await expectSound(() => caller.hears.level);
    await popout.getByRole('button', { name: 'Hangup call' }).click();
    await expect.poll(countCalls).toBe(0);
    await expect.poll(() => desktop.findWindow('^Parlona$')).toBe('');
    // A start without a link brings the main window back, and the tests after this one need it.
    await desktop.runShell([]);
    await expect.poll(findMainWindow).not.toBe('');
  });

  test('stays where it is when another address is dead, and opens a lost window anew', async () => {
    // The mark lives in the page's memory and would be lost in a reload. It is checked after the
    // log shows that the app has decided.
    await shell.page.evaluate("globalThis.isSamePage = true; desktopBridge.setApplicationUrl('dev')");
    await expect.poll(() => desktop.read(LOG)).toContain('so the app stays where it is');
    expect(await shell.page.evaluate('isSamePage')).toBe(true);

    // As a window goes whose page is just loading: without being asked.
    await shell.page.close();
    await shell.findPage(/#\/main/);
    await desktop.runShell(['parlona:open/settings/advanced']);
    // The old page is closed for good, so the helpers need the new one.
    shell.page = await shell.findPage(/settings\/advanced/);
    await shell.page.goto(web.service.url);
    await waitForApp();
  });

  test('comes back by itself from a reload that finds no server', async () => {
    const letAnswer = web.service.requests.refuse('/', 503);
    await shell.page.evaluate('void setTimeout(() => location.reload())');
    await shell.page.getByText('Parlona can’t be reached').waitFor();
    // Nothing is clicked after this: the app has to find out by itself that the server answers
    // again.
    letAnswer();
    await waitForApp();
  });

  test('gives its bridge to its own top pages only, and checks what they send', async () => {
    const { page } = shell;
    const { url } = web.service;
    // The frame shares the page's origin, so its window can be searched for a bridge from here.
    const inFrame = await page.evaluate(async () => {
      const frame = document.body.appendChild(
        Object.assign(document.createElement('iframe'), { src: '/icon.svg' }),
      );
      await new Promise((resolve) => frame.addEventListener('load', resolve));
      return Object.getOwnPropertyNames(frame.contentWindow).filter((name) => /parlona|bridge/i.test(name));
    });
    expect(inFrame).toEqual([]);
    await expect(page.evaluate("desktopBridge.changeTheme('pink')")).rejects.toThrow('changeTheme failed');

    await page.evaluate("desktopBridge.openExternal('file:///etc/passwd'); location.href = '/icon.svg'");
    // The exact list shows two things: the `file:` address wasn't opened, and a page outside the
    // app went to the web browser instead of replacing the app.
    await expect.poll(() => desktop.listOpenedAddresses()).toEqual([`${url}/icon.svg`]);
    expect(page.url()).toContain('#/main');

    await page.goto(`${url}/login/auth`);
    // Changes the address without loading anything. A page that came from elsewhere must not get
    // the bridge by taking on the app's address.
    await page.evaluate("history.replaceState(null, '', '/')");
    expect(
      await page.evaluate(
        'Object.getOwnPropertyNames(window).filter((name) => /parlona|bridge/i.test(name))',
      ),
    ).toEqual([]);
    await page.goto(url);
    await waitForApp();
  });

  test('cuts from the field that one has come from, by mouse or by keyboard', async () => {
    const { page } = shell;
    await page.getByRole('navigation').getByText('Contacts').click();
    const search = page.getByRole('textbox', { name: 'Search contact' });
    await search.fill('Moss');
    // Opening the menu takes the focus away from the field, so the command has to go back to the
    // field that had it before.
    await choose('Edit', 'Select all');
    await choose('Edit', 'Cut');
    await expect.poll(() => search.inputValue()).toBe('');

    await search.fill('Fern');
    // Leaves a selection in this field too. If Cut went to the wrong one, 'Fern' would be gone at
    // the end.
    await search.selectText();
    await page.getByRole('button', { name: 'Create contact' }).click();
    // The form takes the focus only a moment after it has come.
    await page.locator('[data-slide-over=open] input:focus').waitFor();
    const name = page.getByRole('textbox', { name: 'Last Name' });
    await name.fill('Moss');
    await name.selectText();
    await page.locator('#titlebar [aria-haspopup=menu]').last().focus();
    await page.keyboard.press('Enter');
    await page.getByRole('menuitem', { name: 'Edit', exact: true }).press('ArrowRight');
    await page.getByRole('menuitem', { name: 'Cut' }).press('Enter');
    await expect.poll(() => name.inputValue()).toBe('');
    expect(await search.inputValue()).toBe('Fern');
    await name.press('Escape');
  });

  test('keeps theme, window size and sign-in over a restart, and dials the link that started it', async () => {
    const isDark = () => shell.page.evaluate("matchMedia('(prefers-color-scheme: dark)').matches");
    await shell.page.evaluate("desktopBridge.changeTheme('dark')");
    await desktop.run('xdotool', 'windowsize', '--sync', await findMainWindow(), '900', '700');
    await choose('Parlona', 'About');
    await (await shell.findPage(/page=about/)).getByText(/Version 1\.0\.0/).waitFor();
    // The page may be gone before it can answer.
    await choose('Parlona', 'Quit').catch(() => {});
    await expectEnd();
    // The old registration must be gone, or the wait after the restart could pass on it.
    await expect.poll(isRegistered).toBe(false);

    await start(['tel:+49401234567']);
    const firstChannel = shell.page.getByRole('dialog').getByRole('option').first();
    await firstChannel.waitFor();
    // The channel is chosen after the user is registered, since the call goes out at once.
    await expect.poll(isRegistered).toBe(true);
    await firstChannel.click();
    await expect
      .poll(() => web.service.zelPbx.partnersOf(LENA).map(({ number }) => number))
      .toEqual(['+49401234567']);
    expect(await isDark()).toBe(true);
    expect(await desktop.run('xdotool', 'getwindowgeometry', await findMainWindow())).toContain('900x700');
    // The tests share one PBX, so an open call would be carried into the next one.
    for (const call of web.service.zelPbx.calls) call.hangUp();
    await shell.page.getByRole('button', { name: 'Start call' }).waitFor();
  });

  // Chromium drops the tests' connection when it hears of sleep, so nothing can be asked of the page afterwards.
  test('tells the engine of sleep and waking, and ends in order at a signal', async () => {
    // Plays the system's login service on the desktop's own bus. The name has to be taken before
    // the signals are sent, so that a listener bound to that sender accepts them.
    const logind = dbus.sessionBus({ busAddress: desktop.busAddress });
    await logind.ownName('org.freedesktop.login1');
    // `true` announces sleep and `false` waking. With `true` both the registration and the push
    // channel have to go, and with `false` both have to come back.
    for (const isAsleep of [true, false]) {
      logind.sendSignal('/org/freedesktop/login1', 'org.freedesktop.login1.Manager', 'PrepareForSleep', 'b', [
        isAsleep,
      ]);
      await expect.poll(isRegistered).toBe(!isAsleep);
      await expect
        .poll(() =>
          web.service.push.members().some(({ channels }) => channels.includes('private-service-hotline')),
        )
        .toBe(!isAsleep);
    }
    await logind.close();
    // The `s` flag lets the dot cross line ends, so the two entries may lie lines apart but must
    // come in this order.
    await expect.poll(() => desktop.read(LOG)).toMatch(/Power monitor suspended.*Power monitor resumed/s);
    // The service's address in the pattern limits this to the shell that was started here. `pkill`
    // sends SIGTERM, and the app still has to end with code 0.
    await desktop.run('pkill', '-f', `desktop.mjs ${web.service.url}`);
    await expectEnd();
  });

  test('runs without D-Bus, and shows the crash page in place of a crashed one', async () => {
    await start([], {
      DBUS_SESSION_BUS_ADDRESS: 'unix:path=/none',
      DBUS_SYSTEM_BUS_ADDRESS: 'unix:path=/none',
    });
    // Nobody signs in here: the sign-in kept from the earlier runs has to do, even without a bus.
    await waitForApp();
    // The command sent through this session isn't awaited, and its failure is ignored, because the
    // page dies under it.
    const session = await shell.page.context().newCDPSession(shell.page);
    // Unlike a real crash, this has no dump to write first.
    session.send('Page.navigate', { url: 'chrome://kill' }).catch(() => {});
    await expect.poll(() => desktop.findWindow('^Parlona$')).not.toBe('');
    // The tests' client has given the page up, so this is done by keys: Restart is the last button.
    await desktop.run('xdotool', 'windowactivate', '--sync', await desktop.findWindow('^Parlona$'));
    // Makes sure that the registration awaited at the end is a new one.
    await expect.poll(isRegistered).toBe(false);
    // Presses Return once a second until the main window's title is back, as the crash page may
    // not take the first key. The key command prints nothing, so each poll goes on to the search
    // for the window.
    await expect
      .poll(async () => (await desktop.run('xdotool', 'key', 'Return')) || findMainWindow(), {
        interval: 1000,
      })
      .not.toBe('');
    // The whole app loads again here, so this gets the time limit of a start.
    await expect.poll(isRegistered, { timeout: START_LIMIT_MS }).toBe(true);
  });
});
