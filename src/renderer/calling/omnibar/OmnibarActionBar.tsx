/*
 * Lays out the caller's selection element, an optional checkbox and the close button in one row.
 * It keeps no state: the checked value comes in as a prop and changes go back through the setter.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Checkbox, CloseButton } from '@/renderer/ui';
import styles from './OmnibarActionBar.module.css';
import type { OmnibarSearchType } from './resolveOmnibarParams';

type OmnibarActionBarProps = {
  type: OmnibarSearchType;
  /**
   * Has an effect only with the type 'click2Dial', as the checkbox isn't rendered for others.
   */
  click2DialChecked: boolean;
  setClick2DialChecked: (isChecked: boolean) => void;
  selectComponent: ReactNode;
  closeDialog: () => void;
};

/** The line to call from, above the text field. */
export const OmnibarActionBar = ({
  type,
  click2DialChecked,
  setClick2DialChecked,
  selectComponent,
  closeDialog,
}: OmnibarActionBarProps) => (
  <div className={styles.bar}>
    <div className={styles.choices}>
      {selectComponent}
      {type === 'click2Dial' && (
        <Checkbox
          checked={click2DialChecked}
          onCheckedChange={setClick2DialChecked}
          label={t(k.omnibar_click2Dial_checkbox_label)}
          subline={t(k.omnibar_click2Dial_checkbox_subline)}
          className={styles.checkbox}
        />
      )}
    </div>
    <CloseButton onClick={closeDialog} />
  </div>
);
