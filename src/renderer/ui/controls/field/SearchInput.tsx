/*
 * Renders a controlled search field with a clear button that exists only while there is text.
 * Typing goes out through onChange; Escape and the button both go through handleClear, and the
 * owner answers with a new value.
 */
import clsx from 'clsx';
import { useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType } from '../button/buttonTypes';
import { IconButton } from '../button/IconButton';
import styles from './SearchInput.module.css';

type SearchInputProps = {
  value: string;
  onChange: (text: string) => void;
  /**
   * Has to lead to an empty value: as long as text remains, Escape is held back here and never
   * reaches the surroundings.
   */
  handleClear: () => void;
  ariaLabel: string;
  placeholder?: string;
  disabled?: boolean;
  autoFocus?: boolean;
  className?: string;
};

export function SearchInput({
  value,
  onChange,
  handleClear,
  ariaLabel,
  placeholder,
  disabled = false,
  autoFocus,
  className,
}: SearchInputProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <div className={clsx(styles.container, className)}>
      <Icons.Search />
      <input
        ref={input}
        value={value}
        placeholder={placeholder}
        disabled={disabled}
        // biome-ignore lint/a11y/noAutofocus: the caller opens a view whose purpose is the search
        autoFocus={autoFocus}
        aria-label={ariaLabel}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          // Other keys, and Escape in an empty field, bubble on untouched.
          if (event.key !== 'Escape' || !value) return;
          // The first Escape empties the field, only the next one closes what is around it.
          event.stopPropagation();
          handleClear();
        }}
      />
      {value && (
        <IconButton
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          icon={<Icons.ClearContext />}
          ariaLabel={t(k.global_button_deleteSearch_alt)}
          tooltip={false}
          onClick={() => {
            handleClear();
            // The button disappears together with the text, and the focus it got from the click
            // would be lost with it. Moving it to the field lets the user type on at once.
            input.current?.focus();
          }}
        />
      )}
    </div>
  );
}
