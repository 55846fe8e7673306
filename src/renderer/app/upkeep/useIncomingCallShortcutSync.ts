/*
 * Sends the shortcut switch and the formatted accept and decline combinations to the platform, at
 * mount and whenever they change, if it supports global shortcuts.
 */
import { useEffect } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { acceleratorFormat, formatCombination } from '@/renderer/core/shortcuts';
import { useSettingsState, useShortcutCombination } from '@/renderer/store';

/** Hands the desktop shell the shortcuts that answer a call while another program is in front. */
export function useIncomingCallShortcutSync(): void {
  const { shortcutsEnabled } = useSettingsState();
  // An unset combination is formatted as an empty list.
  const accept = formatCombination(
    useShortcutCombination('incoming.outside.accept') ?? [],
    acceleratorFormat,
  );
  const decline = formatCombination(
    useShortcutCombination('incoming.outside.decline') ?? [],
    acceleratorFormat,
  );
  const { globalShortcuts } = PlatformBridge.settings;

  useEffect(() => {
    if (globalShortcuts.supported()) globalShortcuts.setSetting(shortcutsEnabled);
  }, [globalShortcuts, shortcutsEnabled]);
  // Both go together, so changing one sends the other again; the switch has its own effect and
  // isn't resent.
  useEffect(() => {
    if (globalShortcuts.supported()) globalShortcuts.setIncomingCallShortcuts({ accept, decline });
  }, [globalShortcuts, accept, decline]);
}
