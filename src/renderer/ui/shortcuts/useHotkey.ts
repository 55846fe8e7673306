import type { DependencyList } from 'react';
import { type Options, useHotkeys } from 'react-hotkeys-hook';
import { isMac } from '@/renderer/core/platform';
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
  const formTags = options.enableOnFormTags || [];
  useHotkeys(
    keys,
    handler,
    {
      ...options,
      // The library counts them among the form fields, though nobody types there.
      enableOnFormTags: formTags === true || [...formTags, 'slider', ...CHOICE_ROLES],
      enabled: enabled && isScopeActive && keys !== '',
      ignoreEventWhen: (event) => isForNote(event) || (!isCombination(event) && isForTarget(event, formTags)),
    },
    dependencies as unknown[] | undefined,
  );
}

/** Their own keys are single ones: Enter, Escape, arrows and letters. */
const CHOICE_ROLES = ['radio', 'option', 'menuitem', 'menuitemradio', 'menuitemcheckbox'] as const;

const isCombination = ({ ctrlKey, metaKey, altKey }: KeyboardEvent) => ctrlKey || metaKey || altKey;

/** Only on a Mac does Alt, its Option key, type characters. */
const isForNote = ({ target, key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  !ctrlKey &&
  !metaKey &&
  (!altKey || isMac()) &&
  key.length === 1 &&
  target instanceof HTMLElement &&
  target.isContentEditable;

function isForTarget({ target, key }: KeyboardEvent, formTags: true | readonly string[]): boolean {
  if (formTags === true || !(target instanceof Element)) return false;
  const role = CHOICE_ROLES.find((choice) => choice === target.role);
  if (role) return !formTags.includes(role);
  // Lists and closed pickers take letters to jump to an entry.
  const takesLetters = '[role="combobox"], [role="listbox"], [role="menu"]';
  return formTags.length === 0 && key.length === 1 && target.closest(takesLetters) !== null;
}
