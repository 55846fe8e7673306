import { createContext, useContext } from 'react';

export type Theme = 'light' | 'dark';

export const systemPrefersDark = () => window.matchMedia('(prefers-color-scheme: dark)');

export const ThemeContext = createContext<{ theme: Theme }>({
  theme: systemPrefersDark().matches ? 'dark' : 'light',
});

/** The theme the app is drawn in; floating layers repeat it as their `data-theme`. */
export const useTheme = (): Theme => useContext(ThemeContext).theme;
