import { type KeyboardEvent, useEffect, useState } from 'react';
import { isMac } from '@/renderer/core/platform';
import { type KeyCombination, Keys, keyLabel, MODIFIER_KEY_CODES } from '@/renderer/core/shortcuts';
import { useTimeout } from '@/renderer/ui';

/** How long a stored combination stays in view. */
const SAVED_DISPLAY_MS = 200;

/** They press whatever has the focus, and often come twice. */
const PRESSING_KEYS = ['Enter', ' '];

export type Recording = {
  keys: KeyCombination;
  conflict?: { keys: KeyCombination; label: string };
  isSaved?: boolean;
};

export type RecordingRules = {
  singleKeyOnly?: boolean;
  /** Gives the label of the shortcut that has the combination already. */
  findConflict: (combination: KeyCombination) => string | null;
  onChange: (combination: KeyCombination) => void;
};

/** Turns the key presses on a field into a combination. `recording` is null while none is being recorded. */
export function useShortcutRecording({ singleKeyOnly, findConflict, onChange }: RecordingRules) {
  const [recording, setRecording] = useState<Recording | null>(null);
  const stop = () => setRecording(null);
  const isRecording = recording !== null;
  useTimeout(stop, recording?.isSaved ? SAVED_DISPLAY_MS : null);

  useEffect(() => {
    if (!isRecording) return;
    // Caught on its way down, before the dialog around the field takes it for itself.
    const catchEscape = (event: globalThis.KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      event.stopPropagation();
      event.preventDefault();
      setRecording(null);
    };
    window.addEventListener('keydown', catchEscape, true);
    return () => window.removeEventListener('keydown', catchEscape, true);
  }, [isRecording]);

  function onKeyDown(event: KeyboardEvent) {
    if (!recording) return;
    if (event.key === 'Tab') return stop();
    event.preventDefault();
    event.stopPropagation();
    // The Enter that began the recording may still be held down.
    if (recording.isSaved || event.repeat) return;

    const modifiers = singleKeyOnly ? [] : heldModifiers(event);
    if (MODIFIER_KEY_CODES.includes(event.code)) return setRecording({ ...recording, keys: modifiers });
    const keys = [...modifiers, { code: event.code, key: keyLabel(event.code, event.key) }];
    const isComplete = singleKeyOnly ? !PRESSING_KEYS.includes(event.key) : modifiers.length > 0;
    if (!isComplete) return setRecording({ ...recording, keys });

    const label = findConflict(keys);
    if (label) return setRecording({ keys, conflict: { keys, label } });
    onChange(keys);
    setRecording({ keys, isSaved: true });
  }

  return { recording, start: () => setRecording(recording ?? { keys: [] }), stop, onKeyDown };
}

const heldModifiers = ({ metaKey, ctrlKey, altKey, shiftKey }: KeyboardEvent): KeyCombination => [
  ...(metaKey ? [Keys.meta] : []),
  ...(ctrlKey ? [Keys.control] : []),
  ...(altKey ? [isMac() ? Keys.option : Keys.alt] : []),
  ...(shiftKey ? [Keys.shift] : []),
];
