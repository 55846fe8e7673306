/*
 * Shows a keypad and a text field that both add to one string of sent characters, which the parent
 * owns. Clicks, typing and pasting all go through `enter`, which hands the parent the old text
 * plus the new. The field takes focus on opening, and Escape or the back button asks the parent to
 * close.
 */
import { type KeyboardEvent, type MouseEvent, useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { DialpadIcons, Icons } from '@/renderer/assets/icons';
import { Button, ButtonSize, ButtonType, returnFocus } from '@/renderer/ui';
import styles from './InCallDialpad.module.css';

type InCallDialpadProps = {
  /** Everything sent so far. */
  dialpadInput: string;
  /** Takes the same text with what was entered at its end. */
  setDialpad: (text: string) => void;
  closeDialpad: () => void;
};

const keys = [
  ['1', DialpadIcons.Dialpad1],
  ['2', DialpadIcons.Dialpad2],
  ['3', DialpadIcons.Dialpad3],
  ['4', DialpadIcons.Dialpad4],
  ['5', DialpadIcons.Dialpad5],
  ['6', DialpadIcons.Dialpad6],
  ['7', DialpadIcons.Dialpad7],
  ['8', DialpadIcons.Dialpad8],
  ['9', DialpadIcons.Dialpad9],
  ['*', DialpadIcons.DialpadAsterisk],
  ['0', DialpadIcons.Dialpad0],
  ['#', DialpadIcons.DialpadHashtag],
] as const;

const SHOWN_CHARACTERS = 14;

/**
 * Keeps the newest characters in sight: 1234567890123456 has 16, so it shows as ...34567890123456.
 */
const formatDtmfDisplay = (text: string): string =>
  text.length > SHOWN_CHARACTERS ? `...${text.slice(-SHOWN_CHARACTERS)}` : text;

/** The keypad that sends tones into the running call. */
export function InCallDialpad({ dialpadInput, setDialpad, closeDialpad }: InCallDialpadProps) {
  const field = useRef<HTMLInputElement>(null);
  // Takes just the added characters, as the field's value may be shortened and can't serve as the
  // full text. Deleting brings null and changes nothing, since a sent tone can't be taken back.
  // Text typed in the middle still goes to the end.
  const enter = (text: string | null | undefined) => {
    if (text) setDialpad(dialpadInput + text);
  };

  // Runs once on opening, so typing works at once; the cleanup gives the focus back on closing.
  useEffect(() => {
    field.current?.focus();
    return () => returnFocus();
  }, []);
  const handleKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // It would also close what is open beside the call.
    event.stopPropagation();
    closeDialpad();
  };
  // Digits can be clicked and typed in turn.
  const keepFocus = (event: MouseEvent) => {
    // Pressing the mouse would otherwise move the focus to the key before the click.
    event.preventDefault();
    field.current?.focus();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape leaves the pad from wherever the focus is
    <div className={styles.dialpad} data-borrows-focus onKeyDown={handleKey}>
      <input
        ref={field}
        className={styles.field}
        type="text"
        inputMode="tel"
        autoComplete="off"
        aria-label={t(k.call_dialpad_input_ariaLabel)}
        value={formatDtmfDisplay(dialpadInput)}
        onChange={({ nativeEvent }) => enter((nativeEvent as InputEvent).data)}
        onPaste={(event) => {
          // Stopping the browser's own paste leaves `enter` as the one way in for this text.
          event.preventDefault();
          enter(event.clipboardData.getData('text/plain'));
        }}
      />
      <div className={styles.keys}>
        {keys.map(([character, Icon]) => (
          <button
            key={character}
            type="button"
            className={styles.key}
            aria-label={`${t(k.call_dialpad_key_label)} ${character}`}
            onMouseDown={keepFocus}
            onClick={() => enter(character)}
          >
            <Icon size={46} color2="transparent" />
          </button>
        ))}
      </div>
      <Button buttonType={ButtonType.QUIET} buttonSize={ButtonSize.MICRO} onClick={closeDialpad}>
        <Icons.NavigateBack />
        {t(k.call_button_back)}
      </Button>
    </div>
  );
}
