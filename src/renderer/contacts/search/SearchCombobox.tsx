/*
 * Renders the controlled search input of a combobox, with an optional bar above and a clear
 * button. The parent owns the text, the key handling and the list; this component ties them
 * together through ARIA ids. Since the focus never moves into the list, the highlighted option is
 * announced through `aria-activedescendant`.
 */
import { type FocusEventHandler, type KeyboardEventHandler, type ReactNode, useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType, IconButton } from '@/renderer/ui';
import styles from './SearchCombobox.module.css';
import { SearchElementId } from './searchResults';

type SearchComboboxProps = {
  /**
   * Has to be updated by the parent from `onChange`, or typed text does not stay in the field.
   */
  value: string;
  onChange: (text: string) => void;
  handleClear: () => void;
  placeholder: string;
  onKeyDown?: KeyboardEventHandler;
  onFocus?: FocusEventHandler;
  onBlur?: FocusEventHandler;
  autoFocus?: boolean;
  /** Stands above the field. */
  actionBar?: ReactNode;
  /**
   * Must be the id of the option highlighted at the moment; undefined when there is none.
   */
  activeDescendantId?: string;
  listboxId?: string;
  /** False while a notice stands in the place of the list. */
  hasList?: boolean;
};

/** The text field of a search dialog. It keeps the focus while its keys move through the list below. */
export function SearchCombobox({
  value,
  onChange,
  handleClear,
  placeholder,
  onKeyDown,
  onFocus,
  onBlur,
  autoFocus,
  actionBar,
  activeDescendantId,
  listboxId = SearchElementId.LISTBOX,
  hasList = true,
}: SearchComboboxProps) {
  const input = useRef<HTMLInputElement>(null);
  // Without a list `aria-expanded` turns false and `aria-controls` is dropped, so that it does not
  // refer to an element that is not there.
  return (
    <div className={styles.column}>
      {actionBar}
      <label className={styles.line}>
        <Icons.Search size={20} />
        <input
          ref={input}
          id={SearchElementId.INPUT}
          type="text"
          role="combobox"
          aria-label={placeholder}
          aria-expanded={hasList}
          aria-controls={hasList ? listboxId : undefined}
          aria-activedescendant={activeDescendantId}
          aria-autocomplete="list"
          autoComplete="off"
          spellCheck={false}
          // biome-ignore lint/a11y/noAutofocus: the dialog is there to type into
          autoFocus={autoFocus}
          placeholder={placeholder}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          onKeyDown={onKeyDown}
          onFocus={onFocus}
          onBlur={onBlur}
        />
        {value !== '' && (
          <IconButton
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            icon={<Icons.ClearContext size={16} />}
            ariaLabel={t(k.global_button_deleteSearch_alt)}
            tooltip={false}
            onClick={() => {
              // The clear button disappears once the value is empty, and the focus would be lost
              // with it, so it goes back to the field.
              handleClear();
              input.current?.focus();
            }}
          />
        )}
      </label>
    </div>
  );
}
