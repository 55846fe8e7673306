/*
 * Runs the provider against fake media queries and a fake platform bridge, and reads the resulting
 * theme as plain text. `setUp` puts the fakes in place before it renders, because the provider
 * asks the media queries in its first render and the bridge in its effects.
 */
import { act, render } from '@testing-library/react';
import EventEmitter from 'eventemitter3';
import { afterEach, expect, test, vi } from 'vitest';
import { PlatformBridge, type ThemeSetting } from '@/renderer/core/platform';
import { useTheme } from './ThemeContext';
import { ThemeProvider } from './ThemeProvider';

const Shown = () => useTheme();

function setUp(getSetting: () => Promise<ThemeSetting>) {
  // Real event targets, so that listeners work as usual. Each query keeps returning the same
  // object, which lets a test change `matches` after the provider has subscribed.
  const system = Object.assign(new EventTarget(), { matches: false }) as unknown as MediaQueryList;
  const forced = Object.assign(new EventTarget(), { matches: false }) as unknown as MediaQueryList;
  vi.spyOn(window, 'matchMedia').mockImplementation((query) => (query.includes('forced') ? forced : system));
  const events = new EventEmitter<{
    'theme-changed': (theme: ThemeSetting) => void;
    restarting: () => void;
  }>();
  vi.spyOn(PlatformBridge.settings.theme, 'getListener').mockReturnValue(events);
  vi.spyOn(PlatformBridge.settings.theme, 'getSetting').mockImplementation(getSetting);
  const { container } = render(
    <ThemeProvider>
      <Shown />
    </ThemeProvider>,
  );
  return {
    shown: () => container.textContent,
    choose: (theme: ThemeSetting) => act(() => void events.emit('theme-changed', theme)),
    systemTurns: (theme: 'light' | 'dark') =>
      act(() => {
        // The value changes before the event goes out, as the provider's listener reads `matches`
        // from the query and not from the event.
        Object.assign(system, { matches: theme === 'dark' });
        system.dispatchEvent(new Event('change'));
      }),
    forceColors: () =>
      act(() => {
        Object.assign(forced, { matches: true });
        forced.dispatchEvent(new Event('change'));
      }),
  };
}

afterEach(() => vi.restoreAllMocks());

test('the theme follows the system for as long as the setting says so', async () => {
  const app = setUp(async () => 'system');
  // The stored setting hasn't arrived yet, so the fallback shows, although the fake system is
  // light.
  expect(app.shown()).toBe('dark');
  // Gives the promise of the stored setting time to resolve and the provider time to render again.
  await act(async () => {});
  expect(app.shown()).toBe('light');
  app.systemTurns('dark');
  expect(app.shown()).toBe('dark');
  app.choose('light');
  // Neither change may show under a fixed theme. The system ends up dark, which the last step
  // relies on.
  app.systemTurns('light');
  app.systemTurns('dark');
  expect(app.shown()).toBe('light');
  // Forced colours overrule the chosen light theme and bring back the system's dark one.
  app.forceColors();
  expect(app.shown()).toBe('dark');
});

test('a theme chosen while the stored one is still being read stays', async () => {
  // Replaced once the provider's effect asks for the setting, which happens within `setUp`. The
  // test can then answer after the choice.
  let answer: (theme: ThemeSetting) => void = () => {};
  const app = setUp(() => new Promise((resolve) => (answer = resolve)));
  app.choose('light');
  await act(async () => answer('dark'));
  expect(app.shown()).toBe('light');
});
