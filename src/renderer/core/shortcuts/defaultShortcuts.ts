/*
 * Defines the key combinations that the app starts with. They depend on where it runs: most are
 * built on the modifiers from `getModifiers`, which are fewer in the desktop shell than in a
 * browser. The table is built on the first request and then shared, while `digitShortcut` makes
 * the combinations for numbered places on each call.
 */
import { isDesktopApp, isMac } from '../platform/environment';
import { type KeyCombination, Keys, primaryModifierKey } from './keys';

export type FixedShortcutId =
  | 'general.omnibar'
  | 'general.sidebar'
  | 'general.settings'
  | 'general.reload'
  | 'view.zoomIn'
  | 'view.zoomOut'
  | 'view.zoomReset'
  | 'contact.create'
  | 'contact.addNumber'
  | 'contact.edit'
  | 'call.mic'
  | 'call.keypad'
  | 'call.record'
  | 'call.hold'
  | 'call.addParticipant'
  | 'call.switch'
  | 'call.transfer'
  | 'call.conference'
  | 'call.end'
  | 'call.logging'
  | 'incoming.simple.accept'
  | 'incoming.simple.decline'
  | 'incoming.outside.accept'
  | 'incoming.outside.decline';
export type ShortcutId = FixedShortcutId | `nav.channel.${string}`;

/**
 * Each fixed id must have a combination, so a new one without an entry in the table fails to
 * compile. Those for channels are optional, and the table has none.
 */
type Defaults = Record<FixedShortcutId, KeyCombination> & { [id in ShortcutId]?: KeyCombination };

/** A browser keeps many combinations for itself, so there the app's own take one more key. */
const getModifiers = (): KeyCombination =>
  isDesktopApp() ? [primaryModifierKey] : [primaryModifierKey, isMac() ? Keys.option : Keys.alt];

let defaults: Defaults | undefined;

export function getDefaultShortcuts(): Defaults {
  // The same object goes to every caller, so it must be copied before it is changed.
  defaults ??= createDefaults(getModifiers());
  return defaults;
}

/**
 * With K as the key, `general.omnibar` is primary+K in the shell and primary+Alt+K in a browser on
 * Windows. Zoom and reload leave `mod` out and are the same in both. `call.addParticipant` and
 * `incoming.outside.accept` share one combination, as do `call.end` and
 * `incoming.outside.decline`, so the keys alone don't tell them apart.
 */
function createDefaults(mod: KeyCombination): Defaults {
  const modShift = [...mod, Keys.shift];
  return {
    'general.omnibar': [...mod, Keys.k],
    'general.sidebar': [...mod, Keys.dot],
    'general.settings': [...mod, Keys.comma],
    'contact.create': [...mod, Keys.n],
    'contact.addNumber': [...modShift, Keys.n],
    'contact.edit': [...mod, Keys.e],
    'call.mic': [...modShift, Keys.m],
    'call.keypad': [...modShift, Keys.k],
    'call.record': [...modShift, Keys.p],
    'call.hold': [...modShift, Keys.h],
    'call.addParticipant': [...modShift, Keys.a],
    'call.switch': [...modShift, Keys.s],
    'call.transfer': [...modShift, Keys.t],
    'call.conference': [...modShift, Keys.g],
    'call.end': [...modShift, Keys.d],
    'call.logging': [...modShift, Keys.l],
    'incoming.simple.accept': [Keys.a],
    'incoming.simple.decline': [Keys.d],
    'incoming.outside.accept': [...modShift, Keys.a],
    'incoming.outside.decline': [...modShift, Keys.d],
    'view.zoomIn': [primaryModifierKey, Keys.equal],
    'view.zoomOut': [primaryModifierKey, Keys.minus],
    'view.zoomReset': [primaryModifierKey, Keys.digit0],
    'general.reload': [primaryModifierKey, Keys.r],
  };
}

/** The combination for a place in a list, counted from 0; the tenth and later places have none. */
export function digitShortcut(index: number): KeyCombination | undefined {
  if (index < 0 || index > 8) return undefined;
  // Places count from 0 but keys from 1: index 0 gives `Digit1` and index 8 gives `Digit9`.
  const digit = String(index + 1);
  return [...getModifiers(), { code: `Digit${digit}`, key: digit }];
}
