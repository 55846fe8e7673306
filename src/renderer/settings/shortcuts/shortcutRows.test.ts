/*
 * Runs findConflict over a table: the shortcut to change, the keys wanted, and the label of the
 * row in the way or null. The cases share one set of custom shortcuts and one channel, and the
 * labels are the English texts.
 */
import { expect, test } from 'vitest';
import {
  digitShortcut,
  getDefaultShortcuts,
  type KeyCombination,
  Keys,
  type ShortcutId,
} from '@/renderer/core/shortcuts';
import { findConflict } from './shortcutRows';

const defaults = getDefaultShortcuts();
const firstChannel = { id: 'nav.channel.sales', label: 'Sales', fixed: digitShortcut(0) } as const;
/**
 * One shortcut is deleted and one moved, which frees both defaults. The last case presses the same
 * J key under a Cyrillic label, as codes are compared and not labels.
 */
const custom = { 'call.hold': [], 'call.mic': [Keys.control, Keys.j] };

test.each<[string, ShortcutId, KeyCombination, string | null]>([
  [
    'inside and outside the app may be the same',
    'call.addParticipant',
    defaults['incoming.outside.accept'],
    null,
  ],
  [
    'two outside the app may not',
    'incoming.outside.decline',
    defaults['incoming.outside.accept'],
    'Accept call',
  ],
  [
    'a locked one is barred outside too',
    'incoming.outside.accept',
    defaults['general.settings'],
    'Open settings',
  ],
  ['a channel’s digit is taken', 'call.end', digitShortcut(0)!, 'Sales'],
  ['the default of a deleted shortcut is free', 'call.end', defaults['call.hold'], null],
  ['the default of a changed shortcut is free', 'call.end', defaults['call.mic'], null],
  [
    'the user’s own is taken, whatever its label',
    'call.end',
    [Keys.control, { code: 'KeyJ', key: 'О' }],
    'Turn the microphone on/off',
  ],
])('%s', (_name, id, combination, label) => {
  expect(findConflict(id, combination, custom, [firstChannel])).toBe(label);
});
