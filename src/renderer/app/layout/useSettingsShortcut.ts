import { useEffect } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { showDialog, useAppDispatch } from '@/renderer/store';

/** Follows the settings entry of the desktop shell's menu. */
export function useSettingsShortcut(): void {
  const dispatch = useAppDispatch();
  useEffect(
    () => PlatformBridge.onSettingsShortcut(() => dispatch(showDialog({ type: 'settings' }))),
    [dispatch],
  );
}
