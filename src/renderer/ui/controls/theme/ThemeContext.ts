import { createContext, useContext } from 'react';
import type { ThemeSetting } from '@/renderer/core/platform';

export type Theme = 'light' | 'dark';

export const systemPrefersDark = () => window.matchMedia('(prefers-color-scheme: dark)');
export const systemForcesColors = () => window.matchMedia('(forced-colors: active)');

export const ThemeContext = createContext<{ theme: Theme; setting?: ThemeSetting }>({
  theme: systemPrefersDark().matches ? 'dark' : 'light',
});

/** The theme the app is drawn in; floating layers repeat it as their `data-theme`. */
export const useTheme = (): Theme => useContext(ThemeContext).theme;

/** What the user has chosen. */
export const useThemeSetting = (): ThemeSetting => useContext(ThemeContext).setting ?? 'system';
