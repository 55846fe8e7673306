import type { DependencyList } from 'react';
import { formatCombination, hotkeyFormat, type ShortcutId } from '@/renderer/core/shortcuts';
import { useShortcutCombination } from '@/renderer/store';
import { type HotkeyHandler, type HotkeyOptions, useHotkey } from './useHotkey';

/**
 * Runs the handler on the combination in force for the shortcut, which the user may change at any time.
 * A list in place of the options is the handler's dependency list.
 */
export function useShortcut(
  id: ShortcutId,
  handler: HotkeyHandler,
  options: HotkeyOptions | DependencyList = {},
) {
  const keys = formatCombination(useShortcutCombination(id) ?? [], hotkeyFormat);
  const isDependencyList = Array.isArray(options);
  // A key that is held down must not switch back and forth.
  const handleOnce: HotkeyHandler = (event) => {
    if (!event.repeat) handler(event);
  };
  useHotkey(
    keys,
    handleOnce,
    isDependencyList ? {} : { preventDefault: true, ...options },
    isDependencyList ? options : undefined,
  );
}
