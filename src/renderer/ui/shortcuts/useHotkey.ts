import type { DependencyList } from 'react';
import { type Options, useHotkeys } from 'react-hotkeys-hook';
import { type HotkeyScope, useIsScopeActive } from './HotkeyScope';

export interface HotkeyOptions {
  enabled?: boolean;
  /** The hotkey fires only while one of them is active. */
  scopes?: HotkeyScope | HotkeyScope[];
  /** Tag names in which the hotkey fires even though someone may be typing there. */
  enableOnFormTags?: Options['enableOnFormTags'];
  enableOnContentEditable?: boolean;
  preventDefault?: boolean;
}

export type HotkeyHandler = (event: KeyboardEvent) => void;

/** Registers a key text such as `esc` or `mod+enter` while the component is shown. */
export function useHotkey(
  keys: string,
  handler: HotkeyHandler,
  { scopes, enabled = true, ...options }: HotkeyOptions = {},
  dependencies?: DependencyList,
) {
  const isScopeActive = useIsScopeActive(scopes);
  const { enableOnFormTags: formTags } = options;
  useHotkeys(
    keys,
    handler,
    {
      ...options,
      // Nobody types into a slider, though the library counts it among the form fields.
      enableOnFormTags: formTags === true || [...(formTags || []), 'slider'],
      enabled: enabled && isScopeActive && keys !== '',
      ignoreEventWhen: (event) => !formTags && isChoosingByLetter(event),
    },
    dependencies as unknown[] | undefined,
  );
}

/** Lists and closed pickers take letters to jump to an entry. */
const isChoosingByLetter = ({ target, key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 &&
  !(ctrlKey || metaKey || altKey) &&
  target instanceof Element &&
  target.closest('[role="combobox"], [role="listbox"], [role="menu"]') !== null;
