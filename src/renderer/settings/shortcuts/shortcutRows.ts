/*
 * Defines the rows of the shortcut settings and finds out whether a combination is already in use.
 * Most rows are fixed lists, built when the module loads; those for channels are made on demand
 * and passed in by the caller. The same lists serve for display and for findConflict, which works
 * out the keys in force for each row and compares them by key code.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import {
  digitShortcut,
  type FixedShortcutId,
  getDefaultShortcuts,
  type KeyCombination,
  type ShortcutId,
} from '@/renderer/core/shortcuts';
import { type Channel, isPersonalChannel } from '@/renderer/store';

export type ShortcutRowDefinition = {
  id: ShortcutId;
  label: string;
  singleKeyOnly?: boolean;
  /** The combination of a row that can't be changed. */
  fixed?: KeyCombination;
};

const row = (id: FixedShortcutId, label: TranslationEntry): ShortcutRowDefinition => ({
  id,
  label: t(label),
});
/**
 * The presence of `fixed` is what locks a row: the page shows no recorder for it, and findConflict
 * ignores custom keys and guards it inside and outside the app.
 */
const lockedRow = (id: FixedShortcutId, label: TranslationEntry) => ({
  ...row(id, label),
  fixed: getDefaultShortcuts()[id],
});

export const generalShortcutRows = [
  row('general.omnibar', k.settingsShortcuts_open_omnibar),
  row('general.sidebar', k.settingsShortcuts_toggle_sidebar),
  lockedRow('general.settings', k.settingsShortcuts_open_settings),
];

export const contactShortcutRows = [
  row('contact.create', k.settingsShortcuts_create_contact),
  row('contact.addNumber', k.settingsShortcuts_add_number),
  row('contact.edit', k.settingsShortcuts_edit_contact),
];

export const activeCallShortcutRows = [
  row('call.mic', k.settingsShortcuts_toggle_microphone),
  row('call.keypad', k.settingsShortcuts_toggle_keypad),
  row('call.record', k.settingsShortcuts_toggle_recording),
  row('call.hold', k.settingsShortcuts_hold_call),
  row('call.addParticipant', k.settingsShortcuts_add_participant),
  row('call.switch', k.settingsShortcuts_switch_calls),
  row('call.transfer', k.settingsShortcuts_transfer_call),
  row('call.conference', k.settingsShortcuts_start_conference),
  row('call.end', k.settingsShortcuts_end_call),
  row('call.logging', k.settingsShortcuts_toggle_call_logging),
];

/**
 * The recorder leaves out modifiers for these, so Shift with A is recorded as A alone. It doesn't
 * accept Enter or the space bar, which also press buttons.
 */
export const incomingSimpleShortcutRows = [
  { ...row('incoming.simple.accept', k.settingsShortcuts_accept_call), singleKeyOnly: true },
  { ...row('incoming.simple.decline', k.settingsShortcuts_decline_call), singleKeyOnly: true },
];

export const incomingOutsideShortcutRows = [
  row('incoming.outside.accept', k.settingsShortcuts_accept_call),
  row('incoming.outside.decline', k.settingsShortcuts_decline_call),
];

export const viewShortcutRows = [
  lockedRow('view.zoomIn', k.settingsShortcuts_zoom_in),
  lockedRow('view.zoomOut', k.settingsShortcuts_zoom_out),
  lockedRow('view.zoomReset', k.settingsShortcuts_zoom_reset),
  lockedRow('general.reload', k.settingsShortcuts_reload_app),
];

/** The digits that the main window's sidebar gives to its first channels. */
export function navigationShortcutRows(
  channels: readonly Channel[],
  hasZelPbx: boolean,
): ShortcutRowDefinition[] {
  const personalLabel = t(
    hasZelPbx ? k.settingsShortcuts_open_personal_channel : k.settingsShortcuts_open_call_list,
  );
  // A channel's position decides its digit, so the order must be that of the sidebar. Where
  // digitShortcut gives nothing, the empty array drops the channel from the result.
  return channels.flatMap((channel, index) => {
    const fixed = digitShortcut(index);
    const label = isPersonalChannel(channel)
      ? personalLabel
      : t(k.settingsShortcuts_open_channel, channel.name ?? '');
    return fixed ? { id: `nav.channel.${channel.id}`, label, fixed } : [];
  });
}

/**
 * A new group has to be added here too, or its keys could be given away twice. Rows whose switch
 * is off are still included and keep their keys.
 */
const changeableAndLockedRows = [
  ...generalShortcutRows,
  ...contactShortcutRows,
  ...activeCallShortcutRows,
  ...incomingSimpleShortcutRows,
  ...incomingOutsideShortcutRows,
  ...viewShortcutRows,
];

/**
 * The order counts, which works because the recorder lists modifiers in a set order, whichever was
 * pressed first. Labels are ignored, as they change with the keyboard layout. Two empty
 * combinations are equal, so findConflict should be asked only about real keys.
 */
const isSameKeyCombination = (a: KeyCombination, b: KeyCombination) =>
  a.length === b.length && a.every(({ code }, index) => code === b[index]?.code);

/**
 * The prefix of the id alone decides this, so a new shortcut for outside the app must carry it.
 */
const isOutsideAppShortcut = (id: ShortcutId) => id.startsWith('incoming.outside.');

/**
 * The label of the row that already has the combination. Shortcuts for outside the app work only while a call rings,
 * so they may share their keys with those inside, except with the locked ones.
 */
export function findConflict(
  id: ShortcutId,
  combination: KeyCombination,
  customShortcuts: Record<string, KeyCombination>,
  navigationRows: ShortcutRowDefinition[],
): string | null {
  const taken = [...changeableAndLockedRows, ...navigationRows].find((other) => {
    // Without this, recording a shortcut's present keys again would be refused as a conflict with
    // itself.
    if (other.id === id) return false;
    // Skips an unlocked row on the other side: 'call.addParticipant' may take the keys of
    // 'incoming.outside.accept'. For 'general.settings', which is locked, the comparison goes on.
    if (!other.fixed && isOutsideAppShortcut(other.id) !== isOutsideAppShortcut(id)) return false;
    // A deleted shortcut is stored as an empty array, which `??` keeps, so its default doesn't
    // come back. With 'call.hold' set to [], its default keys are free for 'call.end'.
    const keys = other.fixed ?? customShortcuts[other.id] ?? getDefaultShortcuts()[other.id] ?? [];
    return isSameKeyCombination(keys, combination);
  });
  return taken?.label ?? null;
}
