/*
 * Works out the theme and hands it, with the user's setting, to everything below. The setting
 * comes from the platform bridge, first as the stored one and then through change events; the
 * system's preference and its forced colours come from media queries. Three effects keep these
 * inputs current, and the theme is derived from them on each render.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { PlatformBridge, type ThemeSetting } from '@/renderer/core/platform';
import { systemForcesColors, systemPrefersDark, ThemeContext } from './ThemeContext';

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [setting, setSetting] = useState<ThemeSetting>();
  const [isSystemDark, setIsSystemDark] = useState(() => systemPrefersDark().matches);
  const [hasForcedColors, setHasForcedColors] = useState(() => systemForcesColors().matches);
  // The user's own colours replace those of any theme, and pictures such as the CRMs' logos must be seen on them.
  const followsSystem = setting === 'system' || hasForcedColors;

  useEffect(() => {
    const { theme } = PlatformBridge.settings;
    const events = theme.getListener();
    let isStale = false;
    const follow = (chosen: ThemeSetting) => {
      isStale = true;
      setSetting(chosen);
    };
    // Subscribed before the stored setting is requested, so no choice made in between is missed.
    events.on('theme-changed', follow);
    // A choice made while the stored one is still being read is the newer one.
    theme.getSetting().then((stored) => !isStale && setSetting(stored));
    // Also marks a pending answer as stale, so that it can't set the state after the effect has
    // ended.
    return () => {
      isStale = true;
      events.off('theme-changed', follow);
    };
  }, []);

  useEffect(() => {
    const system = systemForcesColors();
    const follow = () => setHasForcedColors(system.matches);
    system.addEventListener('change', follow);
    return () => system.removeEventListener('change', follow);
  }, []);

  useEffect(() => {
    if (!followsSystem) return;
    const system = systemPrefersDark();
    const follow = () => setIsSystemDark(system.matches);
    // Changes go unheard while a fixed theme applies. If the system turned dark during that time,
    // this reads it before the next event.
    follow();
    system.addEventListener('change', follow);
    return () => system.removeEventListener('change', follow);
  }, [followsSystem]);

  // While no setting is known and no colours are forced, the theme is dark.
  const theme = followsSystem ? (isSystemDark ? 'dark' : 'light') : (setting ?? 'dark');
  // Keeps the same object until one of the two changes, so other renders here don't update all
  // consumers.
  const value = useMemo(() => ({ theme, setting }), [theme, setting]);
  return <ThemeContext value={value}>{children}</ThemeContext>;
}
