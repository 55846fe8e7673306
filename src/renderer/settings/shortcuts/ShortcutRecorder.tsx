/*
 * Shows one shortcut as a button and lets the user record, replace or delete its keys. Pressing
 * the button starts a recording in useShortcutRecording, which gets the button's key presses and
 * gives back the state that RecorderPopover shows. The focus stays on the button throughout, since
 * losing it ends the recording; the popover is built around that and never takes the focus by
 * mouse or Tab. New keys leave through `onChange` and come back as `combination`, so the parent
 * owns the stored value.
 */
import { autoUpdate, FloatingPortal, flip, offset, shift, useFloating } from '@floating-ui/react';
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { type KeyCombination, keySymbolNames } from '@/renderer/core/shortcuts';
import {
  ButtonSize,
  ButtonType,
  IconButton,
  portalRoot,
  ShortcutHint,
  SpokenAs,
  useTheme,
} from '@/renderer/ui';
import styles from './ShortcutRecorder.module.css';
import { type Recording, type RecordingRules, useShortcutRecording } from './useShortcutRecording';

/**
 * The recording rules are part of the props, so whatever isn't named in the component's parameters
 * is handed on to the hook as a whole.
 */
type ShortcutRecorderProps = RecordingRules & {
  /**
   * Empty when the shortcut has no keys; the field then offers to add one.
   */
  combination: KeyCombination;
  /**
   * Shown in the popover only until the first key is pressed.
   */
  exampleCombination?: KeyCombination;
  disabled?: boolean;
  /** The id of what the shortcut does. */
  describedBy: string;
};

/** Shows a shortcut's keys and, once pressed, records new ones. */
export function ShortcutRecorder({
  combination,
  exampleCombination,
  disabled = false,
  describedBy,
  ...rules
}: ShortcutRecorderProps) {
  const { recording, start, stop, onKeyDown } = useShortcutRecording(rules);
  // Only feeds the live region. It stays true after a deletion until the next recording starts, so
  // that the message has time to be read.
  const [isRemoved, setIsRemoved] = useState(false);
  const field = useRef<HTMLButtonElement>(null);
  const popoverId = useId();
  // The delete button names itself in its own aria-labelledby, followed by `describedBy`. It is
  // thus read as its label plus the shortcut's name, which tells the buttons of many rows apart.
  const removeId = useId();
  const hasKeys = combination.length > 0;

  function open() {
    // Safari doesn't focus a button that is clicked.
    field.current?.focus();
    // Does no harm while a recording is running: the hook then keeps the keys it has.
    start();
    // Clears the old message, so that a later deletion changes the live region again and is
    // announced.
    setIsRemoved(false);
  }

  // Passes an empty combination straight to `onChange`, without asking findConflict, as two
  // deleted shortcuts would count as equal there.
  function remove() {
    rules.onChange([]);
    stop();
    setIsRemoved(true);
    // The delete button goes away once the combination is empty, and the focus would be lost with
    // it.
    field.current?.focus();
  }

  return (
    <div className={styles.recorder}>
      <button
        ref={field}
        type="button"
        className={styles.field}
        disabled={disabled}
        aria-describedby={describedBy}
        aria-haspopup="dialog"
        aria-expanded={recording !== null}
        aria-controls={recording ? popoverId : undefined}
        onClick={open}
        onKeyDown={onKeyDown}
        onBlur={stop}
      >
        {hasKeys ? (
          <SpokenAs text={describeField(combination)}>
            <ShortcutHint combination={combination} interactive={false} disabled={disabled} />
          </SpokenAs>
        ) : (
          <span className={styles.empty}>{t(k.settingsShortcuts_addShortcut)}</span>
        )}
      </button>
      {hasKeys && !disabled && (
        <div className={styles.remove}>
          <IconButton
            icon={<Icons.Delete size={16} />}
            id={removeId}
            ariaLabel={t(k.settingsShortcuts_deleteShortcut)}
            aria-labelledby={`${removeId} ${describedBy}`}
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            critical
            tooltip={false}
            onClick={remove}
          />
        </div>
      )}
      <span className="sr-only" aria-live="assertive">
        {recording && t(k.settingsShortcuts_editButton_ariaDescription)}
        {isRemoved && t(k.settingsShortcuts_shortcutDeleted_voiceOver)}
      </span>
      {recording && field.current && (
        <RecorderPopover
          id={popoverId}
          field={field.current}
          recording={recording}
          example={exampleCombination}
          singleKeyOnly={rules.singleKeyOnly}
          close={stop}
        />
      )}
    </div>
  );
}

/**
 * Puts the keys into words for screen readers. A key without an entry in keySymbolNames is read as
 * its own label, and the parts are joined with a plus.
 */
function describeField(combination: KeyCombination): string {
  const spokenKeys = combination.map(({ key }) => keySymbolNames[key] ?? key).join(' + ');
  return t(
    k.settingsShortcuts_editShortcut_withKeys_ariaLabel,
    t(k.settingsShortcuts_editShortcut_ariaLabel),
    spokenKeys,
  );
}

type RecorderPopoverProps = {
  id: string;
  field: HTMLElement;
  recording: Recording;
  example?: KeyCombination;
  singleKeyOnly?: boolean;
  close: () => void;
};

function RecorderPopover({ id, field, recording, example, singleKeyOnly, close }: RecorderPopoverProps) {
  // Must be given the field as an element, which is why the recorder renders the popover only once
  // its ref is filled.
  const { refs, floatingStyles } = usePopoverPlace(field, close);
  const { conflict } = recording;
  // The hook keeps a conflict while modifiers for the next try are held down. The refused keys
  // stay in view next to their message until another combination is complete or the recording
  // ends.
  const keys = conflict?.keys ?? recording.keys;
  const prompt = singleKeyOnly
    ? k.settingsShortcuts_editSingleKeyShortcut_menuTitle
    : k.settingsShortcuts_editShortcut_menuTitle;
  return (
    <FloatingPortal root={portalRoot} preserveTabOrder={false}>
      <div
        ref={refs.setFloating}
        id={id}
        role="dialog"
        aria-label={t(k.settingsShortcuts_editShortcut_ariaLabel)}
        data-theme={useTheme()}
        className={styles.popover}
        style={floatingStyles}
        // The field keeps the focus, as it takes the keys.
        onMouseDown={(event) => event.preventDefault()}
      >
        <div className={styles.title}>
          {t(conflict ? k.settingsShortcuts_editShortcut_conflictTitle : prompt)}
          <IconButton
            icon={<Icons.Close size={16} />}
            ariaLabel={t(k.global_button_close_alt)}
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            tooltip={false}
            tabIndex={-1}
            onClick={close}
          />
        </div>
        <div className={styles.keys}>
          {keys.length === 0 && example && t(k.settingsShortcuts_editShortcut_exampleLabel)}
          <ShortcutHint combination={keys.length > 0 ? keys : (example ?? [])} interactive={false} />
        </div>
        {conflict && (
          <p role="alert" className={styles.conflict}>
            {t(k.settingsShortcuts_editShortcut_error, conflict.label)}
          </p>
        )}
      </div>
    </FloatingPortal>
  );
}

/** Above the field, or below where the page ends there. It closes when it is scrolled out of the page. */
function usePopoverPlace(field: HTMLElement, close: () => void) {
  // Where no such container is found, flip falls back to its own default boundary and the check
  // for closing below does nothing.
  const page = field.closest('[data-scroll-container-testid="scroll-container"]') ?? undefined;
  const place = useFloating({
    placement: 'top-end',
    elements: { reference: field },
    middleware: [offset(6), flip({ boundary: page }), shift({ padding: 8 })],
    whileElementsMounted: autoUpdate,
  });
  // An effect event sees the latest `close` and `page` without making the effect run again for
  // each new `close` function.
  const closeWhenOutside = useEffectEvent(() => {
    const box = place.refs.floating.current?.getBoundingClientRect();
    const bounds = page?.getBoundingClientRect();
    // Only the vertical edges count. With a page from 100 to 700, a popover whose top is at 90 or
    // whose bottom is at 710 closes, even if part of it is still visible.
    if (box && bounds && (box.top < bounds.top || box.bottom > bounds.bottom)) close();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: looks again whenever the popover has moved.
  useEffect(() => {
    // Before the first placement the popover's box says nothing about where it will stand, and it
    // could close at once.
    if (place.isPositioned) closeWhenOutside();
  }, [place.isPositioned, place.y]);
  return place;
}
