import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { PlatformBridge, type ThemeSetting } from '@/renderer/core/platform';
import { systemPrefersDark, ThemeContext } from './ThemeContext';

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [setting, setSetting] = useState<ThemeSetting>();
  const [isSystemDark, setIsSystemDark] = useState(() => systemPrefersDark().matches);

  useEffect(() => {
    const { theme } = PlatformBridge.settings;
    const events = theme.getListener();
    let isStale = false;
    const follow = (chosen: ThemeSetting) => {
      isStale = true;
      setSetting(chosen);
    };
    events.on('theme-changed', follow);
    // A choice made while the stored one is still being read is the newer one.
    theme.getSetting().then((stored) => !isStale && setSetting(stored));
    return () => {
      isStale = true;
      events.off('theme-changed', follow);
    };
  }, []);

  useEffect(() => {
    if (setting !== 'system') return;
    const system = systemPrefersDark();
    const follow = () => setIsSystemDark(system.matches);
    follow();
    system.addEventListener('change', follow);
    return () => system.removeEventListener('change', follow);
  }, [setting]);

  const theme = setting === 'system' ? (isSystemDark ? 'dark' : 'light') : (setting ?? 'dark');
  const value = useMemo(() => ({ theme }), [theme]);
  return <ThemeContext value={value}>{children}</ThemeContext>;
}
