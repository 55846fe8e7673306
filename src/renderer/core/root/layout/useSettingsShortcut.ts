import { useEffect, useEffectEvent } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { useHotkey } from '@/renderer/ui';

/** The desktop shell has an entry for the settings in its menu, a browser needs a shortcut of the page's own. */
export function useSettingsShortcut(): void {
  const dispatch = useAppDispatch();
  const openSettings = () => void dispatch(showDialog({ type: 'settings' }));
  const onMenuCommand = useEffectEvent(openSettings);
  useEffect(() => PlatformBridge.onSettingsShortcut(() => onMenuCommand()), []);
  useHotkey('mod+alt+comma', openSettings, { enabled: PlatformBridge.platform() === 'web' });
}
