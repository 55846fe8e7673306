/*
 * Renders the title bar against a faked desktop bridge and checks which buttons each kind of
 * window gets and when the sidebar folds. The bridge has to exist before the modules under test
 * are loaded, so it is set up in a hoisted block. A small wrapper owns the collapsed state and
 * prints it as text for the tests to read.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Provider } from 'react-redux';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { type CurrentUser, CurrentUserContext, createUserStore } from '@/renderer/store';
import { TitleBar, type TitleBarProps } from './TitleBar';

/** A stand-in of the desktop shell on Windows, there before the app looks for one. */
const shell = vi.hoisted(() => {
  const commands = new Set<() => void>();
  const bridge = {
    platform: 'win32',
    openMenu: vi.fn(),
    // Keeps the callback as the real subscription would, and hands back the way to remove it,
    // which the sidebar hook uses as its effect's cleanup.
    onToggleSidebar(callback: () => void) {
      commands.add(callback);
      return () => commands.delete(callback);
    },
  };
  Object.defineProperty(navigator, 'userAgent', { value: 'ParlonaDesktop/1 Windows' });
  Object.assign(globalThis, { desktopBridge: bridge });
  // Plays the menu command by calling whatever is subscribed at that moment.
  return { ...bridge, toggleSidebar: () => commands.forEach((command) => void command()) };
});

beforeEach(() => {
  // Answers every request with a 503, so no test depends on a network.
  vi.stubGlobal('fetch', async () => new Response(null, { status: 503 }));
});

const user = { getLocale: () => 'en-GB' } as CurrentUser;

/**
 * The given props come after the default sidebar options, so a case can pass sidebarOptions as
 * undefined to have none, as the login window does.
 */
function Bar(props: TitleBarProps) {
  const [isCollapsed, setIsCollapsed] = useState(false);
  return (
    <>
      <TitleBar sidebarOptions={{ isCollapsed, setIsCollapsed }} {...props} />
      <p>{isCollapsed ? 'Collapsed' : 'Expanded'}</p>
    </>
  );
}

const show = (props: TitleBarProps) =>
  render(
    <Provider store={createUserStore('titleBar')}>
      <QueryClientProvider client={new QueryClient()}>
        <CurrentUserContext value={user}>
          <MemoryRouter>
            <Bar {...props} />
          </MemoryRouter>
        </CurrentUserContext>
      </QueryClientProvider>
    </Provider>,
  );

test('shortcut and menu command fold the sidebar in wide windows only', () => {
  show({ windowType: 'main' });
  const pressShortcut = () => fireEvent.keyDown(document.body, { code: 'Period', ctrlKey: true });

  vi.stubGlobal('innerWidth', 1098);
  pressShortcut();
  // The command arrives from outside React's events and needs act; fireEvent brings its own.
  act(shell.toggleSidebar);
  screen.getByText('Expanded');

  // 1099 is the first width that counts as wide: at 1098 both ways leave the sidebar expanded,
  // here one folds it and the other unfolds it.
  vi.stubGlobal('innerWidth', 1099);
  pressShortcut();
  screen.getByText('Collapsed');
  act(shell.toggleSidebar);
  screen.getByText('Expanded');
});

test.each([
  [{ windowType: 'main' }, ['Toggle Sidebar', 'Start call', 'Show changelog', 'Open context menu']],
  [
    { windowType: 'main', dialType: 'transfer' },
    ['Toggle Sidebar', 'Start transfer', 'Show changelog', 'Open context menu'],
  ],
  [{ windowType: 'login', sidebarOptions: undefined }, ['Open context menu']],
  [{ windowType: 'about' }, ['Open context menu']],
  [{ windowType: 'main', setup: true }, ['Open context menu']],
] as [TitleBarProps, string[]][])('the bar of %o has its controls', (props, names) => {
  show(props);
  // Comparing the whole list checks the order in the page too, and that there is no further
  // button.
  expect(screen.getAllByRole('button')).toEqual(names.map((name) => screen.getByRole('button', { name })));
  fireEvent.click(screen.getByLabelText('Open context menu'));
  expect(shell.openMenu).toHaveBeenCalled();
});
